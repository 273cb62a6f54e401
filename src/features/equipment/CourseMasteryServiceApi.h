#pragma once
#include "core/collections/Pair.h"
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/equipment/CourseMasteryInfo.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "models/TournamentConfig.h"

namespace Game {

// Sent with each change of the player's progress, and to each new subscriber.
struct CourseMasteryUserDataUpdatedEvent : EventHubEvent {
    std::shared_ptr<const CourseMasteryUserData> courseMasteryUserData;  // none before the player has played a course
};

struct MasteryPinConsumeNotificationEntry {
    CourseMasteryTier tier{};
    bool boostedClubPoints = false, boostedVC = false;  // what it has really raised by now
};
// A mastery pin was used up, or has paid off. The notifications tell the player.
struct MasteryPinConsumedDisplayEvent : EventHubEvent {
    MasteryPinConsumeNotificationEntry notificationEntry;
};

struct UseMasteryPinPreferenceUpdatedEvent : EventHubEvent {
    bool useByDefault = false;
};

// What can be mastered on each course, how far the player is, and what the player's mastery pin is worth. The progress
// is `User::courseMastery`, and comes with CourseMasteryUserDataUpdatedEvent.
class CourseMasteryServiceApi {
public:
    enum class StatFilterOption {
        All,
        Power,
        Accuracy,
        TopSpin,
        BackSpin,
        Curl,
        Driver,
        Wood,
        LongIron,
        ShortIron,
        Wedge,
        RoughIron,
        SandWedge
    };
    enum class PropFilterOption {
        All,
        ClubPoints,
        Coins,
        SeasonPoints,
        Trophies,
        DriveDistance,
        HoleScore,
        MatchResult,
        PuttLength
    };
    static constexpr const char* masteryPinStoreItemId = "store.masteryPin";

    virtual ~CourseMasteryServiceApi() = default;

    // By the course's id. Asked for once, and again after a failure.
    virtual Promise<Map<std::string, CourseMasteryInfo>> getCourseMasteryInfo() = 0;
    // The points earned. For this and the next: the new progress is there by then, and a failure changes nothing.
    virtual Promise<int> claimCourseMasteryChallengePoints(const std::string& course, const std::string& challengeId,
                                                           CourseMasteryTier tierCompleted) = 0;
    virtual Promise<RewardedItem> claimCourseMasteryTierCompletionReward(const std::string& course,
                                                                         CourseMasteryTier tier) = 0;

    virtual CourseMasteryTier getMasteryTierByPercentComplete(float percentageCompleted) const = 0;
    // What the player has claimed on a course, and all that there is: tiers of challenges, and points.
    virtual Pair<int, int> getCourseMissionCompletion(const CourseMasteryInfo& course) const = 0;
    virtual Pair<int, int> getCoursePointsCompletion(const CourseMasteryInfo& course) const = 0;
    virtual bool getTierCompleteForCourse(const CourseMasteryInfo& course, CourseMasteryTier tier) const = 0;

    virtual std::vector<std::string> getLocalizedPinStatFilterOptions() const = 0;  // in the order of the enumerations
    virtual std::vector<std::string> getLocalizedPinPropFilterOptions() const = 0;

    // How many per cent a mastery pin adds. Without a tier it is the player's own pin.
    virtual int getMasteryPinGuildPointsBoost(std::optional<CourseMasteryTier> userTier = {}) const = 0;
    virtual int getMasteryPinVCBoost(std::optional<CourseMasteryTier> userTier = {}) const = 0;
    // Mastery pins that an entry uses up.
    virtual int getTournamentPinCost(const TournamentConfigItem::DivisionConfig& division) const = 0;
    virtual int getBattlePinCost(int stageCount) const = 0;
    virtual int getH2HPinCost() const = 0;

    virtual void displayMasteryPinConsumed(const MasteryPinConsumeNotificationEntry& entry) = 0;
    // Tells which of the things paid the pin has raised. Says nothing when there are none.
    void displayMasteryPinPaid(CourseMasteryTier tier, const std::vector<RewardedItem>& paid);
    // Whether the player usually wants to use mastery pins. Kept with the player's settings on the server.
    virtual void setUseMasteryPinPreference(bool usingMasteryPin) = 0;

    // --- pictures and names
    static std::string getMasteryPinPath(CourseMasteryTier division);
    static std::string getMasteryPinBackgroundPath(CourseMasteryTier division);
    static std::string getLocalizedMasteryPinLevel(CourseMasteryTier pinLevel);
};
std::shared_ptr<CourseMasteryServiceApi> makeCourseMasteryService();

}
