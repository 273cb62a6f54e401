/*
 * Keeps the badge of a button in step with what the player can take for free. The count is made
 * once on creation and again at each periodic ping, so it can lag behind the player's data until
 * the next ping. A press opens the free rewards screen if the school check lets the player
 * through.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/rewards/FreeRewardsScreenController.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

// Leads to the free rewards, and says how many of them can be taken now.
class FreeRewardsButtonController final : public Component {
public:
    void onFreeRewardsButton() {
        if (passesSchool(QSchoolUnlock::FreeRewards)) openWindow(freeRewardsScreen);
    }
    void created() override {
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateFreeRewardData(); });
        updateFreeRewardData();
    }
    static void describe(Fields<FreeRewardsButtonController>& f) {
        f("badge", &FreeRewardsButtonController::badge);
        f.method("onFreeRewardsButton", &FreeRewardsButtonController::onFreeRewardsButton);
    }

private:
    // After the first lessons there may also be a film to watch.
    static bool isFilmWaiting() {
        const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        const auto* films = player().watchAndEarnUserData->currentTrack();
        // Both the cached game data and the player's track can be absent. The result is then null,
        // and the test below ends before it reads films.
        const auto* track = gameData && films ? gameData->progressiveRewardTracks.get(films->id) : nullptr;
        return track && films->nextToClaimIndex < int(track->rewardIds.size()) && GolfFTUEManager::knowsAll();
    }
    void updateFreeRewardData() {
        if (!serviceIfAny<UserServiceApi>()) return;  // in a preview
        const auto& freeBag = player().mysteryBoxUserData->bronzeBag;
        const bool isBagReady = freeBag && freeBag->canBeOpened();
        const bool isChestFull = player().numberOfPinsEarned >= getService<UserServiceApi>().getPinsRequired();
        // Each source adds 0 or 1, so the count runs from 0 to 3, however many films are left.
        const int count = isBagReady + isChestFull + isFilmWaiting();
        badge->setActive(count > 0 && isUnlockedBySchool(QSchoolUnlock::FreeRewards));
        // The search includes inactive nodes, because the line above may just have hidden the
        // badge.
        if (auto* label = badge->findBelow<Label>(Inactive::Include)) label->setText(std::to_string(count));
    }
    Ref<Node> badge;
};
const ComponentClass<FreeRewardsButtonController> freeRewardsButtonClass("FreeRewardsButtonController");

}

}
