#pragma once
#include <functional>

#include "core/collections/Pair.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "engine/async/Promise.h"
#include "features/leaderboards/QSchoolUserData.h"
#include "models/GameDataRecords.h"
#include "models/RewardGrants.h"
#include "ui/views/ViewData.h"
#include "ui/views/Window.h"

namespace Game {

struct User;

// Something in the school has changed; a new subscriber hears it once. Views that show a locked feature ask again.
struct QSchoolUpdatedEvent : EventHubEvent {
    bool completeAndClaimed = false;
    std::shared_ptr<const QSchoolUserData> updatedData;  // only when the server has sent it anew
};

// Says how the feature is reached.
struct QSchoolLockedLoadData {
    QSchoolUnlock featureRequired{};
};
inline constexpr Window<QSchoolLockedLoadData> qSchoolLockedPopup{"Blueprints/Modals/QSchool/QSchoolLockedPopup"};

// What a finished step has opened. When the player goes on to the school from there, `hidePromise` waits
// until the school has closed as well.
struct QSchoolUnlockLoadData : AwaitedLoadData {
    std::shared_ptr<QSchoolRewardGrant> rewardGrantTrigger;  // of that step
};
inline constexpr Window<QSchoolUnlockLoadData> qSchoolUnlockModal{"Blueprints/Modals/QSchool/QSchoolUnlockModal"};

// The step whose reward the player has asked for.
struct QSchoolScreenLoadData : AwaitedLoadData {
    std::string stepToCollect;
};
inline constexpr Window<OrNone<QSchoolScreenLoadData>> qSchoolScreen{"Blueprints/Screens/QSchool/QSchoolScreen"};

// The qualifying school: the matches of a new player open one feature of the game after the other. The server counts
// them and keeps a reward for each step.
class QSchoolServiceApi {
public:
    using Hook = std::function<void()>;

    virtual ~QSchoolServiceApi() = default;
    // Also calls one of the two hooks, where it is given. Until the game data has come, everything is unlocked: ask
    // again with each QSchoolUpdatedEvent.
    virtual bool isUnlocked(QSchoolUnlock checkingFeature, const Hook& lockedEvent = {},
                            const Hook& unlockedEvent = {}) = 0;
    virtual bool isQSchoolCompleteAndClaimed() = 0;  // nothing of it is left for the player
    virtual bool isAvailable() const = 0;
    // Skips a step, or all that are left when there is no id. It costs nothing, but the reward is lost.
    virtual Promise<> skipQSchoolItem(const std::optional<std::string>& itemToSkip) = 0;
    // Matches played and matches needed, of the whole school or up to the step that opens a feature.
    virtual Pair<int, int> getProgress(std::optional<QSchoolUnlock> feature = {}) const = 0;
    // The grant of the latest step that the player has finished; null when it was shown before.
    virtual std::shared_ptr<QSchoolRewardGrant> getLatestNotShownQSchoolRewardGrant() const = 0;
    virtual void setQSchoolRewardGrantShown(const std::shared_ptr<QSchoolRewardGrant>& grant) = 0;
    virtual void onQSchoolRewardGrantClaimed() = 0;                    // call it once its content was shown
    virtual std::vector<QSchoolItem> getUserQSchoolItems() const = 0;  // in their order; none without a school
};
std::shared_ptr<QSchoolServiceApi> makeQSchoolService();

// The rewards that wait there for the player.
std::vector<std::shared_ptr<QSchoolRewardGrant>> schoolGrantsOf(const User& user);

// Everything is open where there is no school.
inline bool isUnlockedBySchool(QSchoolUnlock feature) {
    auto* school = serviceIfAny<QSchoolServiceApi>();
    return !school || school->isUnlocked(feature);
}

// For a button that leads to a feature: true when the player may go there. Else a window opens that says how many
// matches are left until then, and leads to the school.
//     if (passesSchool(QSchoolUnlock::Tournaments)) openHub();
bool passesSchool(QSchoolUnlock feature);

// On such a button: how many matches are left until then. Empty when the player may go there.
std::string matchesUntilOpen(QSchoolUnlock feature);

}
