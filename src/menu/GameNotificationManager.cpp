#include "menu/GameNotificationManager.h"

#include "core/events/Hear.h"
#include "features/progression/GolfFTUEManager.h"
#include "net/PeriodicPing.h"
#include "play/states/AimSwingState.h"
#include "play/states/GolfGameState.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

static const ComponentClass<GameNotificationManager> gameNotificationsClass("Game.GameNotificationManager");

// No notice appears on screens that lead on by themselves. Nor does it on those that somebody waits for: they show
// results, of which the notice may speak, too.
static bool isQuiet(const UIView* screen) {
    static const std::set<std::string> leadOn{"BattleEventEndFlowController", "BattleStagingScreenController",
                                              "HoleResultsScreenController",  "LoadingVipRoyaleMatchController",
                                              "LoadingVsMatchController",     "SplashController"};
    return dynamic_cast<const AwaitedScreen*>(screen) || leadOn.contains(classOf(screen));
}

// Also while the player putts, or the camera is on its way to the swing.
static bool isSwinging() {
    const auto* states = GameStateManager::instance();
    const GameState* state = states ? states->getCurrentState() : nullptr;
    const auto* shot = dynamic_cast<const AimSwingState*>(state);
    return dynamic_cast<const PulledBallState*>(state) ||
           (shot && shot->getAimSwingSubState() != AimSwingSubState::AIM);
}

bool GameNotificationManager::isSafeToProcessNotification() {
    const auto* place = dynamic_cast<const UIView*>(UIManager::placeOfPlayer());
    return place && isFreeForWindow(*place) && !UIManager::viewOn(LayerType::Notification) &&
           !isQuiet(UIManager::viewOn(LayerType::Screen)) && !isSwinging() && GolfFTUEManager::knowsAll();
}

static bool isScreenThere() {
    const UIView* view = UIManager::viewOn(LayerType::Screen);
    if (!view) view = UIManager::viewOn(LayerType::Gameplay);
    return view && view->isShowing;
}

void GameNotificationManager::startup() {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { handlePing(); });
}

// Among the notices that need calm, only the one with the lowest rank gets its turn, even if it has to wait for its
// moment.
void GameNotificationManager::handlePing() {
    const auto& notices = world().part<MenuEntries>().notices;
    const Notice* first = nullptr;
    for (const Notice& notice : notices) {
        if (!asks(notice, notice.isWaiting)) continue;
        if (notice.needs == Notice::Needs::Calm) {
            if (!first || notice.rank < first->rank) first = &notice;
        } else if (!shown.contains(notice.needs) && isScreenThere() && asks(notice, notice.suits)) {
            show(notice);
        }
    }
    if (!first || shown.contains(first->needs)) return;
    if (isSafeToProcessNotification() && asks(*first, first->suits))
        show(*first);
    else if (first->wrongMoment == Notice::WrongMoment::IsLost && first->loseNext)
        first->loseNext();
}

bool GameNotificationManager::asks(const Notice& notice, const std::function<bool()>& question) const {
    try {
        return !question || question();
    } catch (...) {
        world().report(Failure::current(), "the notices of " + notice.name);
        return false;
    }
}

// A notice that cannot be shown counts as gone.
void GameNotificationManager::show(const Notice& notice) {
    shown.insert(notice.needs);
    Promise<> gone = Promise<>::resolved();
    try {
        gone = notice.showNext();
    } catch (...) {
        gone = Promise<>::rejected(Failure::current());
    }
    gone.ifPossible().then(this, [this, needs = notice.needs] { shown.erase(needs); });
}

}
