/*
 * Declares the service through which screens reach course mastery and mastery pins. The questions
 * and claims that need the server return promises, while the rest answer at once and so can go
 * only by data already at hand. Listeners hear of changes through three published events.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class CourseMasteryService final : public Object, public CourseMasteryServiceApi {
public:
    CourseMasteryService();

    Promise<Map<std::string, CourseMasteryInfo>> getCourseMasteryInfo() override;
    Promise<int> claimCourseMasteryChallengePoints(const std::string& course, const std::string& challengeId,
                                                   CourseMasteryTier tierCompleted) override;
    Promise<RewardedItem> claimCourseMasteryTierCompletionReward(const std::string& course,
                                                                 CourseMasteryTier tier) override;
    /* This and the const methods below leave the service's own members unchanged, so they can be
       called as often as a screen is drawn. */
    CourseMasteryTier getMasteryTierByPercentComplete(float percentageCompleted) const override;
    Pair<int, int> getCourseMissionCompletion(const CourseMasteryInfo& course) const override;
    Pair<int, int> getCoursePointsCompletion(const CourseMasteryInfo& course) const override;
    bool getTierCompleteForCourse(const CourseMasteryInfo& course, CourseMasteryTier tier) const override;
    std::vector<std::string> getLocalizedPinStatFilterOptions() const override;
    std::vector<std::string> getLocalizedPinPropFilterOptions() const override;
    /* An empty tier is allowed, so a caller needn't know which one applies. It goes through pinOf,
       as does the coin boost. */
    int getMasteryPinGuildPointsBoost(std::optional<CourseMasteryTier> userTier) const override;
    int getMasteryPinVCBoost(std::optional<CourseMasteryTier> userTier) const override;
    int getTournamentPinCost(const TournamentConfigItem::DivisionConfig& division) const override;
    int getBattlePinCost(int stageCount) const override;
    int getH2HPinCost() const override;
    void displayMasteryPinConsumed(const MasteryPinConsumeNotificationEntry& entry) override;
    void setUseMasteryPinPreference(bool usingMasteryPin) override;

private:
    CourseMasteryPin pinOf(std::optional<CourseMasteryTier> userTier) const;

    /* References can't be set later, so all three must be bound in the constructor's initialiser
       list, and what they refer to must outlive this object. */
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameDataServiceApi& gameData;
    /* Holds the promise itself, so a request under way can be shared as well as a finished one.
       The optional tells "never asked" from "asked". */
    std::optional<Promise<Map<std::string, CourseMasteryInfo>>> courseMasteryInfoCache;
    Published<CourseMasteryUserDataUpdatedEvent> userDataUpdated;
    Published<MasteryPinConsumedDisplayEvent> pinConsumed;
    Published<UseMasteryPinPreferenceUpdatedEvent> preferenceUpdated;
};

}
