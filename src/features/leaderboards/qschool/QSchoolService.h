/*
 * Declares a service that answers questions about the player's progress in the school and tells
 * subscribers when it changes. isAvailable() and getUserQSchoolItems() both rest on track(), so an
 * empty list of steps means that the school is not available. State goes out through updated,
 * whose callback asks isQSchoolCompleteAndClaimed() anew.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class QSchoolService final : public Object, public QSchoolServiceApi {
public:
    QSchoolService();
    bool isUnlocked(QSchoolUnlock checkingFeature, const Hook& lockedEvent, const Hook& unlockedEvent) override;
    bool isQSchoolCompleteAndClaimed() override;
    bool isAvailable() const override { return !track().empty(); }
    Promise<> skipQSchoolItem(const std::optional<std::string>& itemToSkip) override;
    Pair<int, int> getProgress(std::optional<QSchoolUnlock> feature) const override;
    std::shared_ptr<QSchoolRewardGrant> getLatestNotShownQSchoolRewardGrant() const override;
    void setQSchoolRewardGrantShown(const std::shared_ptr<QSchoolRewardGrant>& grant) override;
    void onQSchoolRewardGrantClaimed() override { updated.publishState(); }
    std::vector<QSchoolItem> getUserQSchoolItems() const override { return track(); }

private:
    // The player's state in the school, and its steps. Without a school both are empty.
    const QSchoolUserData* school() const;
    const std::vector<QSchoolItem>& track() const;
    std::string shownKey() const;

    UserServiceApi& users;
    ConnectionServiceApi& connection;
    GameData gameData;
    bool isOver = false;  // and stays so, whatever comes
    // Declared last, so it is built after the members above and destroyed before them. Its
    // callback captures this and may read them.
    Published<QSchoolUpdatedEvent> updated{
        [this](auto& tell) { tell({.completeAndClaimed = isQSchoolCompleteAndClaimed()}); }};
};

}
