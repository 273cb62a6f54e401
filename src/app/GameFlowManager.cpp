#include "app/GameFlowManager.h"

#include "account/LoginManager.h"
#include "analytics/AnalyticsUtils.h"
#include "app/ApplicationExt.h"
#include "app/FatalMessageManager.h"
#include "app/GameStartupManager.h"
#include "app/InAppLinks.h"
#include "app/SplashController.h"
#include "assets/GameAssetManager.h"
#include "core/Log.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/progression/FtueServiceApi.h"
#include "menu/HolesToPlay.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "net/services/DivoServiceApi.h"
#include "play/modes/GameModeManager.h"
#include "presentation/audio/SoundComponents.h"
#include "ui/views/ViewExample.h"

namespace Game {

static const ComponentClass<GameFlowManager> flowManagerClass("FlowManager");

void GameFlowManager::created() {
    SceneBehaviourSingleton::created();
    screens = node().add<ScreenFlow>();
    backKey = node().add<BackKey>();
    deepLinks = node().add<DeepLinkGuide>();
    screens->leavesGameMode.subscribe(this, [this] {
        const auto* assets = GameAssetManager::instance();
        if (assets && assets->isNewerAnnounced()) ensureCorrectDLCManifest();
    });
    screens->hasCovered.subscribe(this, [this] { removeSplash(true); });
    screens->hasArrived.subscribe(this, [this] { arrived(); });
}

static Node* splashNode() {
    auto* startup = GameStartupManager::instance();
    return startup ? startup->tempCanvas.get() : nullptr;
}

void GameFlowManager::started() {
    // The splash already shows the progress of the start, so the lock's dots are switched off meanwhile.
    if (auto* locks = InputLockManager::instance())
        lockVisualWait = std::exchange(locks->showVisualWaitTime, std::numeric_limits<float>::infinity());
    if (auto* startup = StartupManager::instance())  // there is none in a preview of the scene
        startup->onLoadingComplete.subscribe(this, [this] { handleLoadingComplete(); });
    if (auto* interface = UIManager::instance()) {
        UILayer& menus = *interface->getUILayer(LayerType::Screen);
        menus.onViewBeginLoad.subscribe(this, [](UIView* view) { ScreenFlow::noteEntering(*view); });
        menus.onViewDidShow.subscribe(this, [this](UIView*) {
            if (isReady) arrived();
        });
        // The loading screen appears over the splash, which has the same picture. The splash hides its text, because
        // two texts in one place could not be read.
        interface->getUILayer(LayerType::Notification)->onViewShow.subscribe(this, [](UIView* view) {
            if (Node* splash = splashNode(); splash && view->path.ends_with("LoadingScreen"))
                setState(*splash, "giveWay");
        });
    }
}

// --- the start

void GameFlowManager::handleLoadingComplete() {
    isReady = true;
    ScreenMusic::play(SoundClipTypes::music);
    InputLockManager::instance()->removeLock(LoginManager::loginLockKey);
    auto& hub = *EventHub::instance();
    hub.subscribe<DLCManifestUpdatedEvent>(this, [this](const DLCManifestUpdatedEvent&) {
        if (!GameModeManager::getCurrentGameMode()) ensureCorrectDLCManifest();
    });
    hub.subscribe<DivoUpdatedEvent>(this, [this](const DivoUpdatedEvent& event) {
        const DivoConfig* quits = event.configs ? event.configs->get("allowBackQuit") : nullptr;
        backKey->allowQuit = !quits || quits->boolVal;
    });
    startRoutine(boot());
}

static void endLoadTimes() {
    const auto loadTimes = TimingManager::stop("stop");
    if (!loadTimes) return;
    AnalyticsUtils::sendAnalyticsForLoadTimes(*loadTimes);
    for (auto& step : loadTimes->results)
        LOG_INFO("LoadTime results - step '" + step.what + "' " + std::to_string(step.split) + " ms.  total ms " +
                 std::to_string(step.miliseconds));
}

Routine GameFlowManager::boot() {
    BootSteps::GameMode match;
    co_await findActiveMatch(match);
    percent = 100;
    endLoadTimes();
    if (match) {
        loadGameMode(*match);
        deepLinks->isReady = true;
    } else {
        if (GameAssetManager::throwFailIfNoManifest()) co_return;  // the player has been told, and the game restarts
        co_await openMenu();
        downloadInitialAssets();
    }
    for (auto& begin : world().part<BootSteps>().behindTheMenu) begin();
}

// A failed step of the start is reported, and the player goes on without it.
Routine GameFlowManager::findActiveMatch(BootSteps::GameMode& match) {
    for (auto& find : world().part<BootSteps>().activeMatches) {
        try {
            const auto found = find();
            if (found.isPending()) percent = 75;
            co_await found;
            if (found.value()) match = found.value();
        } catch (...) {
            CrashManager::logNonFatalHandledException(Failure::current());
        }
    }
}

Routine GameFlowManager::openMenu() {
    const bool hasFirstView = !world().part<FirstView>().path.empty();
    bool isElsewhere = false;
    for (auto& step : world().part<BootSteps>().beforeTheMenu) {
        if (hasFirstView && step.maySendElsewhere) break;  // these come last
        try {
            const Promise<> done = step.run();
            co_await done;
        } catch (...) {
            const Failure failure = Failure::current();
            // The store is a popup, so it needs a menu behind it.
            isElsewhere = step.maySendElsewhere && failure.as<NonFatalException>() && screens->isSomewhere();
            if (isElsewhere) break;
            CrashManager::leaveBreadcrumb("The start goes on without " + step.name);
            CrashManager::logNonFatalHandledException(failure);
        }
    }
    deepLinks->isReady = true;
    if (hasFirstView)
        showFirstView();
    else if (!isElsewhere)
        gotoTutorialOrMainMenu();
}

void GameFlowManager::showFirstView() {
    auto& first = world().part<FirstView>();
    const bool isMainMenu = std::string_view(mainMenuScreen).ends_with(first.path);
    first.opened = isMainMenu ? openMainMenu() : ViewExample::open(first.path);
    first.opened->catchError(this, [](const Failure&) { ApplicationExt::Quit(); }).finally(this, [this] { arrived(); });
}

// Sets the hole early, so that the loading screen shows the right name from the beginning.
static void chooseTutorialHole() try {
    const CourseHoleInfo hole = getService<FtueServiceApi>().getTutorialCourseInfo();
    HoleToPlay{.courseAsset = hole.asset, .courseName = "", .hole = hole.hole, .par = hole.par}.choose();
} catch (const std::exception&) {  // then the mode fails too and leads to the menu
}

void GameFlowManager::gotoTutorialOrMainMenu() {
    if (getService<FtueServiceApi>().hasStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE)) return tutorialStageComplete();
    chooseTutorialHole();
    FlowManager::loadGameMode(tutorialGameMode);
}

void GameFlowManager::tutorialStageComplete() {
    if (!getService<FtueServiceApi>().hasStage(FtueServiceApi::H2H_STAGE_COMPLETE)) return playFirstMatch();
    gotoMainMenu();
    downloadInitialAssets();
}

void GameFlowManager::gotoMainMenu() { openMainMenu().orTold(); }

// Loads the menu together with its bar and its background.
ViewPromise GameFlowManager::openMainMenu() {
    return loadFrontEndScreen(mainMenuScreen).then(this, [] {
        return Ref<UIView>(UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView());
    });
}

void GameFlowManager::playFirstMatch() {
    const auto& join = world().part<BootSteps>().firstMatch;
    if (!join) return gotoMainMenu();
    join()
        .then(this, [this](const GameModeLaunchData& match) { loadGameMode(match); })
        .catchError(this, [this](const Failure&) {
            UIManager::instance()
                ->openGenericPopup(translate("common", "sorry"), translate("game", "alert.unable-create"))
                .then(this, [this](const std::optional<std::string>&) { gotoMainMenu(); });
        });
}

// --- the splash

void GameFlowManager::arrived() {
    removeSplash(false);
    if (auto* startup = GameStartupManager::instance()) startup->mainMenuDidShow();
}

void GameFlowManager::removeSplash(bool force) {
    if (auto* locks = InputLockManager::instance(); locks && lockVisualWait)
        locks->showVisualWaitTime = *std::exchange(lockVisualWait, {});
    Node* canvas = splashNode();
    if (!canvas) return;
    auto* splash = canvas->get<SplashController>();
    if (force || !splash)
        canvas->destroy();
    else
        splash->remove();
}

// --- content

// The assets of the balls that do not come with the game, in the order in which players get to know them.
static std::vector<std::string> ballAssets(const GlobalGameData& gameData) {
    constexpr std::string_view firstBall = "basic";  // every player has it
    constexpr std::string_view unpacked = "ball_7";  // in the list, but in no bundle
    std::vector<const BallProgressionItem*> balls;
    for (auto& [key, ball] : gameData.ballProgressionConfig)
        if (ball && key != unpacked && (ball->foundInBundles() || key == firstBall)) balls.push_back(ball.get());
    std::ranges::stable_sort(balls, {}, [](auto* ball) { return ball->metadata.orderId; });
    const std::string folder = std::string(AssetSettings::rootSrcDlcAssetPath) + "blueprints/GolfBalls/";
    std::vector<std::string> assets;
    for (auto* ball : balls) assets.push_back(folder + ball->ballId + "/ball.blueprint");
    return assets;
}

// Stays pending if the download fails: then the player has been told, and the game starts anew.
Promise<> GameFlowManager::downloadInitialAssets() {
    Promise<> done("initial assets");
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (GameAssetManager::throwFailIfNoManifest() || !gameData) return done;
    isDownloading = true;
    GameAssetManager::instance()
        ->downloads()
        .downloadBundlesForAssets(ballAssets(*gameData))
        .finally(this, [this] { isDownloading = false; })
        .then(this,
              [this, done](const std::string&) {
                  percent = std::max(percent, 50.0f);
                  done.resolve();
              })
        .catchError(this, [](const Failure& failure) { GameAssetManager::downloadBundlesFailed(failure); });
    return done;
}

void GameFlowManager::ensureCorrectDLCManifest() {
    if (GameAssetManager::throwFailIfNoManifest()) return;
    GameAssetManager::instance()->ensureCorrectManifest().then(this, [this](bool isOther) {
        if (isOther) downloadInitialAssets();
    });
}

// --- links and keys

Promise<> GameFlowManager::loadHyperlink(const std::string& link) { return world().part<InAppLinks>().open(link); }
Promise<> GameFlowManager::loadInternalHyperlink(const std::string& link) {
    return world().part<InAppLinks>().openInside(link);
}

void GameFlowManager::update() {
    const auto* messages = FatalMessageManager::instance();
    const auto* locks = InputLockManager::instance();
    if (!isReady || !UIManager::instance() || !locks || (messages && messages->busy())) return;
    if (locks->isLocked() && !backKey->endsLongWait()) return;
    if (!backKey->handle() && !screens->isOnTheWay()) deepLinks->follow();
}

}
