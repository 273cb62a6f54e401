#pragma once
#include <functional>

#include "core/collections/Pair.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "engine/async/Promise.h"
#include "features/leaderboards/QSchoolUserData.h"
#include "models/RewardGrants.h"
#include "ui/views/AwaitedLoadData.h"

namespace Game {

// Something of the school has changed; a new subscriber hears it once. Whoever shows a feature as locked asks again.
struct QSchoolUpdatedEvent : EventHubEvent {
    bool completeAndClaimed = false;
    std::shared_ptr<const QSchoolUserData> updatedData;  // only when the server has sent it anew
};

// What the window at BlueprintPaths::QSchoolLockedPopup opens with: it says how the feature is reached.
struct QSchoolLockedLoadData {
    QSchoolUnlock featureRequired{};
};
// BlueprintPaths::QSchoolUnlockModal: what a finished step has opened.
// It is over with the school that is opened from there.
struct QSchoolUnlockLoadData : AwaitedLoadData {
    std::shared_ptr<QSchoolRewardGrant> rewardGrantTrigger;  // of that step
};

// The qualifying school: a new player's matches open one feature of the game after the other. The server counts them and
// keeps a reward for each step.
class QSchoolServiceApi {
public:
    using Hook = std::function<void()>;

    virtual ~QSchoolServiceApi() = default;
    // Calls one of the two as well, where it is given. Until the game data has come, everything is unlocked: ask again
    // with each QSchoolUpdatedEvent.
    virtual bool isUnlocked(QSchoolUnlock checkingFeature, const Hook& lockedEvent = {},
                            const Hook& unlockedEvent = {}) = 0;
    virtual bool isQSchoolCompleteAndClaimed() = 0;  // nothing of it is left for the player
    virtual bool isAvailable() const = 0;
    // Without an id, all that is left. What it would have paid is lost; it costs nothing.
    virtual Promise<> skipQSchoolItem(const std::optional<std::string>& itemToSkip) = 0;
    // Matches played and matches needed, of the whole school or up to the step that opens a feature.
    virtual Pair<int, int> getProgress(std::optional<QSchoolUnlock> feature = {}) const = 0;
    // Of the latest step that he has finished, unless that was shown before. None otherwise.
    virtual std::shared_ptr<QSchoolRewardGrant> getLatestNotShownQSchoolRewardGrant() const = 0;
    virtual void setQSchoolRewardGrantShown(const std::shared_ptr<QSchoolRewardGrant>& grant) = 0;
    virtual void onQSchoolRewardGrantClaimed() = 0;                    // by who has shown what was in it
    virtual std::vector<QSchoolItem> getUserQSchoolItems() const = 0;  // in their order; none without a school
};

// Everything is open where there is no school.
inline bool isUnlockedBySchool(QSchoolUnlock feature) {
    auto* services = ServiceLocator::instance();
    return !services || !services->hasService<QSchoolServiceApi>() ||
           services->getService<QSchoolServiceApi>().isUnlocked(feature);
}

}
