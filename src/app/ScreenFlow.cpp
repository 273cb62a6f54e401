/*
 * Runs one change of screen at a time. A request goes into next; change() moves it into place,
 * runs enterMenu() or enterGameMode(), and loops until next is empty, so a request made during a
 * change waits its turn and a newer one replaces it. The loading screen in cover can outlast a
 * change: enterMenu() drops it, or uncover() does once the loop has ended and the game mode is
 * ready. Failures of both ways go to goOnAfter(), which may put the main menu into next for the
 * same loop. Showing several views together runs in a routine of its own, beside that loop.
 */
#include "app/ScreenFlow.h"

#include "account/LoginManager.h"
#include "app/FatalMessageManager.h"
#include "assets/AssetManager.h"
#include "core/AssetUtil.h"
#include "core/CrashManager.h"
#include "core/Failures.h"
#include "engine/picture/Scenery.h"
#include "features/battles/BattleStageLoadingUI.h"
#include "features/equipment/BallTemplates.h"
#include "menu/HudController.h"
#include "menu/MenuEntries.h"
#include "net/commands/RequestException.h"
#include "play/modes/GameModeBaseDriver.h"
#include "presentation/course/HolePicture.h"
#include "presentation/rendering/GolfRenderQualityManager.h"

namespace Game {

static UILayer& layer(LayerType type) { return *UIManager::instance()->getUILayer(type); }

// Ignores failures, because nobody could do anything about them.
static void close(LayerType type) { layer(type).unloadAndHideAllViews().ifPossible(); }
// Reads blueprints before they are built, because reading takes up more of a frame than building.
static Promise<> readAhead(std::vector<std::string> blueprints) {
    return World::current().part<Blueprints>().readAhead(std::move(blueprints));
}
static void leave(UIView* view) {
    if (view) view->layer->hideAndDestroyView(view).ifPossible();
}

void ScreenFlow::loadGameMode(GameMode mode) { go({std::move(mode)}); }

Promise<> ScreenFlow::loadFrontEndScreen(GameMode screen) {
    Promise<> arrival("way to " + screen.blueprintPath);
    InputLockManager::instance()->addLock(LOAD_MAIN_MENU_LOCK, false);
    go({std::move(screen), arrival});
    return arrival;
}

void ScreenFlow::go(Place wanted) {
    // Drops a repeated request for the game mode that is already loading, as from two quick taps.
    // A request with data still goes through, because its data may differ from the first one's,
    // and so does any request to or from a menu, since a menu's caller waits for an answer.
    const bool isSecondTap = isUnderWay && !next && !wanted.arrival && !place.arrival && !wanted.target.data &&
                             wanted.target.blueprintPath == place.target.blueprintPath;
    if (isSecondTap) return;
    // Whoever waits for the replaced menu has to hear of it here, because the next line discards
    // its promise. StartupManager's filter for unhandled rejections returns false for a
    // NonFatalException.
    if (next && next->arrival) next->arrival->reject(NonFatalException("Another screen was asked for"));
    next = std::move(wanted);
    // Only the request that finds the flag unset starts the routine. Later ones are picked up by
    // its loop.
    if (!std::exchange(isUnderWay, true)) startRoutine(change());
}

Routine ScreenFlow::change() {
    while (next) {
        place = std::move(*next);
        // A moved-from optional still has a value, so without this the loop would not end and a
        // request made during the change could not be told from the old one.
        next.reset();
        Failure failure;
        try {
            if (place.arrival)
                co_await enterMenu();
            else
                co_await enterGameMode();
        } catch (...) {
            failure = Failure::current();
        }
        // Has to come before next is read below, because it may put the main menu there. It also
        // rejects the arrival, which is why only a change without failure resolves it.
        if (failure) goOnAfter(failure);
        const bool wasMenu = place.arrival.has_value(), isMenuNext = next && next->arrival;
        if (wasMenu && !failure) place.arrival->resolve();
        auto* locks = InputLockManager::instance();
        // The locks stay while another menu follows, so that input does not come free between the
        // two.
        if (!wasMenu || isMenuNext || !locks) continue;
        locks->removeLock(LoginManager::loginLockKey);  // the login ends when a menu is there
        locks->removeLock(LOAD_MAIN_MENU_LOCK);
    }
    // Has to be false before showWhenReady(), because a mode that is ready may call uncover() at
    // once, and uncover() does nothing during a change.
    isUnderWay = false;
    // Also of a menu that a game mode has replaced while it waited for its turn.
    if (auto* locks = InputLockManager::instance()) locks->removeLock(LOAD_MAIN_MENU_LOCK);
    showWhenReady();
}

static bool hasScreen() {
    return layer(LayerType::Screen).getCurrentView() || layer(LayerType::Gameplay).getCurrentView();
}
bool ScreenFlow::isSomewhere() const { return isUnderWay || hasScreen(); }

// If the player was on the way to a menu and the old screen is still there, they stay on it. Otherwise they go to the
// main menu. If that fails too, the game has to start anew.
void ScreenFlow::goOnAfter(const Failure& failure) {
    CrashManager::logNonFatalHandledException(failure);
    if (place.arrival) place.arrival->reject(failure);
    // Nothing to do if another place is waiting, or if a menu failed and the old screen can still
    // be used. With the loading screen up the player could not reach that screen, so the way to
    // the main menu follows.
    if (next || (place.arrival && hasScreen() && !cover)) return;
    // The main menu is the last resort. Asking for it again after it has failed could loop without
    // end, so the fatal message comes instead.
    if (place.arrival && place.target.blueprintPath == mainMenuScreen) {
        auto* messages = FatalMessageManager::instance();
        const bool isForConnection = failure.as<RequestFailure>() || failure.as<NonFatalException>();  // or a long wait
        return isForConnection ? messages->showDefaultFatalPopup()
                               : messages->showFatalGameServerMessage(RequestErrorCode::SERVICE_ERROR);
    }
    next = Place{{mainMenuScreen}, Promise<>("way out")};
    // Nobody waits for this promise, so its rejection must not count as a failure that nobody
    // handled.
    next->arrival->ifPossible();
}

// --- into a game mode

// Done behind the loading screen, where nobody sees that it takes longer than a frame.
void ScreenFlow::rehearseOnce() {
    // Kept as a part of the world and not as a field, so it is the world that remembers the
    // rehearsal.
    struct Rehearsal {
        bool isDone = false;
    };
    // The order of the two tests matters: without a graphics device the flag stays unset, and a
    // later call can still rehearse. It is set before the attempt, so a failed rehearsal is not
    // repeated.
    if (!world().part<Graphics>().hasDevice() || std::exchange(world().part<Rehearsal>().isDone, true)) return;
    try {
        rehearseHole(world().part<Scenery>());
    } catch (...) {  // then the hole itself is the first to be loaded
        CrashManager::logNonFatalHandledException(Failure::current());
    }
}

Routine ScreenFlow::enterGameMode() {
    close(LayerType::Popups);
    co_await coverScreen();
    rehearseOnce();
    const auto isRead = readAhead({place.target.blueprintPath});
    co_await isRead;

    std::vector<Ref<UIView>> left;  // stay visible until the mode has come
    std::vector<ViewPromise> unloads;
    for (LayerType type : {LayerType::Background, LayerType::Screen, LayerType::Gameplay}) {
        UIView* view = layer(type).getCurrentView();
        if (!view) continue;
        unloads.push_back(layer(type).unloadView(view));
        // The old game mode is not kept with the others, because it is hidden and destroyed below
        // before the new one loads.
        if (type != LayerType::Gameplay) left.emplace_back(view);
    }
    Failure failure;
    try {
        UILayer& gameplay = layer(LayerType::Gameplay);
        const Ref<UIView> previous = gameplay.getCurrentView(true);
        const auto unloaded = allOf(unloads);
        co_await unloaded;
        if (previous) {
            const Promise<> hidden = gameplay.hideAndDestroyView(previous.get());
            co_await hidden;
        }
        gameplay.resetLayerHistory();  // the player cannot go back into a game that they left
        // Stands between the end of the old mode and the load of the new one, when the old view no
        // longer needs its assets and the new ones have not been asked for.
        const auto cleaned = AssetUtil::cleanupAssets("Going from front end into game.",
                                                      AssetUtil::Unload::UnusedAssets, AssetUtil::Collect::Nothing);
        co_await cleaned;
        const ViewPromise loaded = UIManager::instance()->loadViewIntoLayer(place.target.blueprintPath,
                                                                            LayerType::Gameplay, place.target.data);
        co_await loaded;
        const Ref<UIView> mode = loaded.value();
        if (mode && !mode->autoShowHide) gameplay.showView(mode.get());
    } catch (...) {
        failure = Failure::current();
    }
    // Runs after success and failure alike, which is why the failure is stored first and thrown on
    // to change() only afterwards.
    for (auto& view : left) leave(view.get());
    if (failure) failure.rethrow();
}

// Ends when the loading screen hides everything behind it.
Routine ScreenFlow::coverScreen() {
    if (cover && !isLeaving(*cover)) co_return;  // still there from a change that led elsewhere
    const std::string path = constructTemplatePath(place.target.loadingScreenPath);
    const auto isRead = readAhead({path});
    co_await isRead;
    // Two separate waits: loaded settles when the view exists, isUp when the view reports through
    // its data that it covers the screen. The cover is set between them, so if the second wait
    // fails, goOnAfter() knows that a loading screen is there.
    const Promise<> isUp("loading screen");
    auto data = std::make_shared<BattleStageLoadingUI::LoadData>();
    data->showPromise = isUp;
    data->leadsToHole = !place.arrival;
    const ViewPromise loaded = UIManager::instance()->loadViewIntoLayer(path, LayerType::Notification, data);
    co_await loaded;
    cover = loaded.value();
    co_await isUp;
    if (cover) hasCovered();
}

// The mode says when there is something to see. It may already be ready.
void ScreenFlow::showWhenReady() {
    GameModeBaseDriver* mode = GameModeManager::getCurrentGameMode();
    // After a way to a menu there is no cover any more, and nothing is left to do.
    if (!cover || !layer(LayerType::Gameplay).getCurrentView()) return;
    if (!mode) return uncover();
    // Taken out first, so that a second call for the same mode does not leave two callbacks.
    mode->unregisterReadyToShowCB(this);
    mode->registerReadyToShowCB(this, [this] { uncover(); });
}

// May come too early, when a new change has already begun. It then leaves the cover alone, and the
// end of change() calls showWhenReady() again.
void ScreenFlow::uncover() {
    if (isUnderWay || !cover) return;  // the next change still needs the loading screen
    if (auto* mode = GameModeManager::getCurrentGameMode()) mode->unregisterReadyToShowCB(this);
    // Emptied before the layer is told, so that a further call stops at the check above.
    const Ref<UIView> screen = std::exchange(cover, {});
    if (!isLeaving(*screen)) screen->layer->unloadAndHideView(screen.get()).ifPossible();
    noteEntering(*layer(LayerType::Gameplay).getCurrentView());
    hasArrived();
}

void ScreenFlow::noteEntering(const UIView& screen) {
    // Keeps what follows the last slash: "Blueprints/Menu/Shop" gives "Shop". Without a slash,
    // rfind returns npos, and adding 1 wraps round to 0, which keeps the whole path.
    CrashManager::leaveBreadcrumb("Entering screen " + screen.path.substr(screen.path.rfind('/') + 1));
}

// --- to a menu

Routine ScreenFlow::enterMenu() {
    UIManager& ui = *UIManager::instance();
    UILayer &screens = layer(LayerType::Screen), &hud = layer(LayerType::HUD), &gameplay = layer(LayerType::Gameplay);
    const UIView* current = screens.getCurrentView();
    // Being there already counts as success: change() resolves the promise and lifts the locks,
    // but hasArrived is not fired.
    if (current && current->path == place.target.blueprintPath) co_return;
    if (gameplay.getCurrentView()) {
        leavesGameMode();
        close(LayerType::Popups);
        co_await coverScreen();
    }

    std::vector<std::string> blueprints{place.target.blueprintPath, menuHud};
    if (place.target.blueprintPath == mainMenuScreen)
        std::ranges::move(widgetBlueprints(world()), std::back_inserter(blueprints));
    const auto isRead = readAhead(std::move(blueprints));
    co_await isRead;
    screens.resetLayerHistory();  // not sooner: the game opens screens until the loading screen is over it
    const ViewPromise loaded = ui.loadViewIntoLayer(place.target.blueprintPath, LayerType::Screen, place.target.data);
    std::optional<ViewPromise> bar;
    if (!hud.getCurrentView()) bar = loadWindow(menuHud);
    // A failed bar is kept until the end, so that it does not stop the screen from being shown.
    Failure barFailure;
    loaded.orTold();  // awaited below
    if (bar) {
        const ViewPromise& barLoaded = *bar;
        try {
            co_await barLoaded;
        } catch (...) {
            barFailure = Failure::current();  // the screen comes without the bar
        }
    }
    co_await loaded;

    const Ref<UIView> screen = loaded.value();
    // A screen without the marker gets the bar. Only a marker with displayHud false keeps it
    // hidden.
    const auto* marker = screen ? screen->node().get<HudProfileShouldShow>() : nullptr;
    if (screen && !screen->autoShowHide) screens.showView(screen.get());
    if (bar && !barFailure && !(marker && !marker->displayHud) && !bar->value()->autoShowHide)
        hud.showView(bar->value().get());
    // The game goes only now that the menu has loaded, and the clean-up waits until its views are
    // unloaded.
    gameplay.unloadAndHideAllViews().ifPossible().then(this, [this] { cleanUpAfterGame(); });
    close(LayerType::Notification);
    // The loading screen was on the layer closed above, so the reference is dropped without going
    // through uncover().
    cover = {};
    ui.loadViewIntoLayer(constructTemplatePath("Blueprints/ThemeAssets/BackgroundMain"), LayerType::Background)
        .catchError(reportFailure);
    if (auto* quality = GolfRenderQualityManager::instance()) quality->onEnterFrontEnd();
    hasArrived();
    // The menu is in place and there is no cover, so goOnAfter() logs this, rejects the arrival
    // and leaves the player on the menu.
    if (barFailure) barFailure.rethrow();
}

void ScreenFlow::cleanUpAfterGame() {
    if (auto* balls = BallTemplates::instance()) balls->clearCachedData();
    AssetUtil::cleanupAssets("Game to Menu", AssetUtil::Unload::UnusedAssets, AssetUtil::Collect::Nothing);
}

// --- several views at once

ViewPromise ScreenFlow::processInitialViewLoads(const Promise<std::vector<Ref<UIView>>>& views,
                                                const std::type_info* returnViewType,
                                                std::vector<Ref<UIView>> unloadedViews) {
    ViewPromise shown("initial views");
    startRoutine(showTogether(views, returnViewType, std::move(unloadedViews), shown));
    return shown;
}

// The parameters are taken by value because the routine goes on after its caller has returned,
// when references could dangle. The pointer to the type_info may stay, since such objects last
// until the program ends.
Routine ScreenFlow::showTogether(Promise<std::vector<Ref<UIView>>> loads, const std::type_info* returnViewType,
                                 std::vector<Ref<UIView>> replaced, ViewPromise shown) {
    InputLock lock(LOAD_INITIAL_VIEW_LOCK);
    Ref<UIView> wanted;
    try {
        co_await loads;
        std::vector<ViewPromise> shows;
        for (auto& view : loads.value())
            if (view) view->show(shows.emplace_back(), false);
        const auto all = allOf(shows);
        co_await all;
        for (auto& view : loads.value()) {
            if (!view) continue;
            try {
                view->layer->completeShowView(view.get());
            } catch (...) {  // the player can see it all the same
                CrashManager::logNonFatalHandledException(Failure::current());
            }
            // typeid on the object gives its dynamic class. Only an exact match counts, not a
            // derived class, and of several matches the last one is returned.
            const UIView& each = *view;
            if (returnViewType && typeid(each) == *returnViewType) wanted = view;
        }
    } catch (...) {
        // The replaced views stay where they are. The lock goes before the rejection, so that
        // whoever handles it finds the input free.
        lock.release();
        shown.reject(Failure::current());
        co_return;
    }
    for (auto& view : replaced) leave(view.get());
    close(LayerType::Screen);
    close(LayerType::Background);
    lock.release();
    shown.resolve(wanted);
}

}
