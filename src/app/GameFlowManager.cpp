#include "app/GameFlowManager.h"

#include "analytics/AnalyticsUtils.h"
#include "app/FatalMessageManager.h"
#include "app/GameStartupManager.h"
#include "app/SplashController.h"
#include "app/TeeView.h"
#include "assets/BallContent.h"
#include "assets/GameAssetManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "models/GameDataServiceApi.h"
#include "physics/course/CourseManager.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "presentation/course/HoleRehearsal.h"
#include "presentation/course/HoleScenery.h"
#include "ui/views/ViewExample.h"

namespace Game {

static const ComponentClass<GameFlowManager> flowManagerClass("FlowManager");

static constexpr const char* firstCourse = "heron";
static constexpr int firstHole = 4;

void GameFlowManager::started() {
    if (auto* startup = StartupManager::instance())  // none in a preview of the scene
        startup->onLoadingComplete.subscribe(this, [this] { handleLoadingComplete(); });
}

// Without a manifest the player has been told, and nothing follows.
void GameFlowManager::handleLoadingComplete() {
    if (auto loadTimes = TimingManager::stop("stop")) AnalyticsUtils::sendAnalyticsForLoadTimes(*loadTimes);
    if (GameAssetManager::throwFailIfNoManifest()) return;
    if (world().part<FirstView>().path.empty())
        startRoutine(showFirstHole());
    else
        showFirstView();
}

void GameFlowManager::showFirstView() {
    auto& first = world().part<FirstView>();
    first.opened = ViewExample::open(first.path);
    first.opened->finally(this, [this] { isReady(); });
}

void GameFlowManager::isReady() {
    percent = 100;
    removeSplash();
    GameStartupManager::instance()->mainMenuDidShow();
}

Promise<> GameFlowManager::downloadInitialAssets() {
    if (GameAssetManager::throwFailIfNoManifest()) return Promise<>("initial assets");
    auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();  // none before the login
    return download(gameData ? ballAssets(*gameData) : std::vector<std::string>());
}

// Stays pending when it fails: then the player has been told, and the game starts anew.
Promise<> GameFlowManager::download(const std::vector<std::string>& assetPaths) {
    Promise<> done("download");
    isDownloading = true;
    GameAssetManager::instance()
        ->downloads()
        .downloadBundlesForAssets(assetPaths)
        .finally(this, [this] { isDownloading = false; })
        .then(this,
              [this, done](const std::string&) {
                  percent = std::max(percent, 50.0f);
                  done.resolve();
              })
        .catchError(this, [](const Failure& failure) { GameAssetManager::downloadBundlesFailed(failure); });
    return done;
}

Routine GameFlowManager::showFirstHole() {
    auto& settings = *GolfGameSettings::instance();
    settings.currentCourseAssetName = firstCourse;
    settings.currentHoleNumber = firstHole;

    const std::vector<std::string> wanted{LoadHoleManager::constructHolePath(false, firstCourse, firstHole)};
    auto downloaded = download(wanted);
    co_await downloaded;
    if (world().part<Graphics>().hasDevice()) rehearseHole(world().part<Scenery>());  // while the splash is still

    auto& courses = GameStartupManager::instance()->addSceneBehaviour<CourseManager>();
    auto isLoaded = std::make_shared<std::optional<bool>>();  // the load is the courses' and may outlive this routine
    auto loading = courses.loadHole([isLoaded](bool success) { *isLoaded = success; });
    courses.startRoutine(std::move(loading));
    while (!*isLoaded) co_await nextFrame();
    if (!**isLoaded) {
        fetchContentAnew();
        co_return;
    }
    percent = 75;

    auto* scenery = courses.CurrentHole->node().findBelow<HoleScenery>();
    if (scenery && world().part<Graphics>().hasDevice()) {
        while (!scenery->picture() && !scenery->hasFailed()) co_await nextFrame();
        if (scenery->hasFailed()) {
            fetchContentAnew();
            co_return;
        }
        auto& view = Blueprint::load(world(), "Scenes/TeeView")->instantiate();
        view.get<TeeView>()->show(*courses.CurrentHole, *scenery->picture());
    }
    isReady();
}

// What is on the device has been damaged since it came.
void GameFlowManager::fetchContentAnew() {
    GameAssetManager::instance()->deleteAssetBundles();
    FatalMessageManager::instance()->showFatalDLCMessage(std::runtime_error("The first hole does not load"));
}

void GameFlowManager::removeSplash() {
    Node* canvas = GameStartupManager::instance()->tempCanvas.get();
    if (auto* splash = canvas ? canvas->get<SplashController>() : nullptr) splash->remove();
}

}
