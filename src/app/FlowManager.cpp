#include "app/FlowManager.h"

#include "app/FatalMessageManager.h"
#include "app/GameStartupManager.h"
#include "app/SplashController.h"
#include "app/TeeView.h"
#include "assets/GameAssetManager.h"
#include "engine/blueprint/Blueprint.h"
#include "physics/course/CourseManager.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "presentation/course/HoleRehearsal.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<FlowManager> flowManagerClass("FlowManager");

static constexpr const char* firstCourse = "heron";
static constexpr int firstHole = 4;

void FlowManager::started() {
    if (auto* startup = StartupManager::instance())  // none in a preview of the scene
        startup->onLoadingComplete.subscribe(this, [this] { handleLoadingComplete(); });
}

// Without a manifest the player has been told, and nothing follows.
void FlowManager::handleLoadingComplete() {
    if (!GameAssetManager::throwFailIfNoManifest()) startRoutine(showFirstHole());
}

Routine FlowManager::showFirstHole() {
    auto& settings = *GolfGameSettings::instance();
    settings.currentCourseAssetName = firstCourse;
    settings.currentHoleNumber = firstHole;

    isDownloading = true;
    const std::vector<std::string> wanted{LoadHoleManager::constructHolePath(false, firstCourse, firstHole)};
    Failure failure;
    try {
        auto download = GameAssetManager::instance()->downloads().downloadBundlesForAssets(wanted);
        co_await download;
    } catch (...) {
        failure = Failure::current();
    }
    isDownloading = false;
    if (failure) {
        GameAssetManager::downloadBundlesFailed(failure);
        co_return;
    }
    percent = 50;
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
    percent = 100;
    removeSplash();
    GameStartupManager::instance()->mainMenuDidShow();
}

// What is on the device has been damaged since it came.
void FlowManager::fetchContentAnew() {
    GameAssetManager::instance()->deleteAssetBundles();
    FatalMessageManager::instance()->showFatalDLCMessage(std::runtime_error("The first hole does not load"));
}

void FlowManager::removeSplash() {
    Node* canvas = GameStartupManager::instance()->tempCanvas.get();
    if (auto* splash = canvas ? canvas->get<SplashController>() : nullptr) splash->remove();
}

}
