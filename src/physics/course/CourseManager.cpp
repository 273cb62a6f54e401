/*
 * Brings the hole named in the settings onto the screen and takes it away again. loadHole() is the
 * main path: it clears away the old hole, has LoadHoleManager load the new one, sets up its light,
 * makes the flag, cursors and lines, and then reports. Other classes don't read the manager's hole
 * but the world's shared record, so publishCurrentHole() must run after each change of
 * CurrentHole. Loading and unloading are routines spread over several frames, so the hole or the
 * manager may be gone after a wait, and isLoading keeps a second load out.
 */
#include "physics/course/CourseManager.h"

#include "core/CrashManager.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/text/PlainText.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

static const ComponentClass<CourseManager> courseManagerClass("CourseManager");

// The pointer must not be empty; CourseParts begins with a plain CourseAssets, so there is one
// even before another is put in its place.
static CourseAssets& courseAssets() { return *CourseParts::current().assets; }

void CourseManager::created() {
    SceneBehaviourSingleton::created();
    // With no hole set, the unloadHole() that cleanup() starts takes its short way: it clears
    // shadows and simulations and ends without waiting a frame.
    CurrentHole = nullptr;
    cleanup();
}

// Each mode has its own course manager. When the next mode has already begun in the same frame, hole and simulations
// belong to that mode's manager.
void CourseManager::destroyed() {
    if (instanceValid() && instance() != this) return;
    if (auto* simulations = SimulationManager::instance()) simulations->cleanup();
    SceneBehaviourSingleton::destroyed();
}

// Blueprints are read only once, and a release may have another hole by that name than the game's own files.
static void readBuiltInHoleAnew(World& world, bool isFromOwnFiles) {
    struct Known {
        bool isFromOwnFiles = false;
    };
    // exchange() stores the new value and returns the former one, so the blueprints are forgotten
    // only on the step from true to false, when a release follows the game's own files. Only
    // built-in holes get here, so the value remembered is that of the last built-in hole.
    if (std::exchange(world.part<Known>().isFromOwnFiles, isFromOwnFiles) && !isFromOwnFiles)
        world.part<Blueprints>().forget();
}

Routine CourseManager::loadHole(std::function<void(bool)> callback) {
    const auto& settings = *GolfGameSettings::instance();
    // Course and number are copies, so this load keeps to the same hole even if the settings
    // change during one of its waits.
    const std::string course = settings.currentCourseAssetName;
    const int number = settings.currentHoleNumber;
    if (isLoading) {
        CrashManager::leaveBreadcrumb("Attempted to load hole " + course + " " + std::to_string(number) +
                                      " while another hole was being loaded! Aborting the new hole load.");
        callback(false);
        co_return;
    }
    courseAssets().cleanupAssets("Loading a Hole", true, false);
    // Started, not awaited: the new load doesn't wait for the extra frame and the asset cleanup at
    // the end of unloadHole().
    if (CurrentHole) startRoutine(unloadHole());

    // The game's own files may be newer than the release on which this is played and judged.
    const bool isBuiltIn = bypassAssetBundlesForCourseHole(course, number);
    // With a manifestId above zero even a built-in hole is looked up as part of that release, and
    // bypassAssetBundles stays false.
    bypassAssetBundles = isBuiltIn && world().part<HoleRelease>().manifestId <= 0;
    if (isBuiltIn) readBuiltInHoleAnew(world(), bypassAssetBundles);
    // However this routine ends, the next load may begin.
    struct Loading {
        Ref<CourseManager> manager;
        explicit Loading(CourseManager* manager) : manager(manager) { manager->isLoading = true; }
        ~Loading() { end(); }
        // Letting go of the manager makes a second call do nothing. Otherwise, if the callback
        // began another load, the destructor at the end of this routine would clear the flag which
        // that load had just set.
        void end() {
            if (manager) manager->isLoading = false;
            manager = nullptr;
        }
    } loading(this);
    // When the player leaves a mode while its hole loads, this manager goes with the mode.
    LoadHoleManager::Callback loaded = [manager = Ref<CourseManager>(this)](bool success, Hole* hole) {
        if (manager)
            manager->HoleLoadComplete(success, hole);
        else if (hole)
            hole->node().destroy();
    };
    if (auto* loader = LoadHoleManager::instance())
        co_await loader->load(bypassAssetBundles, course, number, std::move(loaded));
    // The loader's result arrives through HoleLoadComplete(), not as a return value. A failed load
    // and a missing loader therefore look the same here: there is no hole.
    if (!CurrentHole) {
        CrashManager::leaveBreadcrumb("Error trying to load hole via LoadHoleManager.instance.load");
        // Ended before the callback, so that a new attempt made from inside it is not refused.
        loading.end();
        callback(false);
        co_return;
    }
    co_await SetupCurrentHoleLightSky();
    loading.end();

    // Accepts null, which matters because the hole may have been unloaded while its light was
    // loading.
    compileShaderVariantsForHole(CurrentHole.get());
    createHoleObjects();
    if (auto& shadows = CourseParts::current().shadows) shadows->initializeForHole();
    publishCurrentHole();
    // Asks for the hole once more, for the same reason: the answer is whether there is a hole now,
    // not whether the loader succeeded.
    callback(bool(CurrentHole));
    courseAssets().cleanupAssets("Post load hole.", true, false);
    if (EventBusRef::instance()) eventBus().Publish(HoleLoadedEvent());
}

void CourseManager::createHoleObjects() {
    // Makes only what is not there yet, so these objects stay from hole to hole until cleanup()
    // destroys them. One that could not be made leaves its reference empty and is tried again with
    // the next hole. The active state is set only on making, so a later load doesn't hide a cursor
    // in use.
    auto make = [](Ref<Node>& object, const char* path, bool isActive) {
        if (object) return;
        object = courseAssets().instantiateBlueprint(path);
        if (object && !isActive) object->setActive(false);
    };
    make(targetAimingCursor, "Blueprints/GolfAssets/Projectors/Aimer/TargetAimer", false);
    make(targetRedLine, "Blueprints/GolfAssets/Projectors/Aimer/TargetRedLine", false);
    if (!FDCAimerRoot) {
        make(FDCAimerRoot, "Blueprints/GolfAssets/Projectors/Aimer/FDCAimer", true);
        // The aimer itself stands inside, on the node of its name.
        fdcAimingCursor = FDCAimerRoot ? FDCAimerRoot->child("FDCAimer") : nullptr;
        // Without such a child the root itself serves as the aimer, and then it is the root that
        // is switched off.
        if (!fdcAimingCursor) fdcAimingCursor = FDCAimerRoot;
        if (fdcAimingCursor) fdcAimingCursor->setActive(false);
    }
    make(flag, "Blueprints/GolfAssets/Courses/Common/Flag", true);
    make(shotPreviewLine, "Blueprints/GolfAssets/Courses/Common/ShotPreviewLineController", true);
    make(PuttPreviewLine, "Blueprints/GolfAssets/Courses/Common/PuttLine", true);
    make(effectsController, "Blueprints/GolfAssets/Effects/Effects", true);
}

// Called by the loader's callback in loadHole(), before that routine goes on. On failure
// CurrentHole stays as it was, and that is what loadHole() then tests.
void CourseManager::HoleLoadComplete(bool success, Hole* hole) {
    if (success) CurrentHole = hole;
    if (auto& cameras = CourseParts::current().cameras) cameras->resetPreviousCamera();
    publishCurrentHole();
}

// What balls and searches ask about.
void CourseManager::publishCurrentHole() {
    // The qualifier is needed: inside this class, plain CurrentHole means the member and not the
    // type of the shared record.
    auto& shared = world().part<Game::CurrentHole>();
    // Emptied first, so that without a hole nothing of the former one remains, neither its
    // boundaries nor its pins.
    shared = {};
    if (!CurrentHole) return;
    shared.hole = CurrentHole.get();
    shared.boundaryManager = CurrentHole->HoleBoundaryManager;
    shared.pinPositions = CurrentHole->pinPositions();
    shared.pinsCenter = CurrentHole->pinsCenter;
}

Routine CourseManager::unloadHole() {
    if (auto& shadows = CourseParts::current().shadows) shadows->cleanupForHole();
    // Remembered here because CurrentHole is already empty when the later steps need to know.
    const bool hadHole = bool(CurrentHole);
    if (hadHole) {
        CurrentHole->node().destroy();
        CurrentHole = nullptr;
        publishCurrentHole();
        world().part<SceneSurroundings>() = {};
    }
    // The searches on the old hole end with it. A frame later, the running ones might already belong to the next hole.
    if (auto* simulations = SimulationManager::instance()) simulations->cleanup();
    // Without a hole there is nothing to free, so the wait and the asset cleanup are left out.
    if (!hadHole) co_return;
    co_await nextFrame();
    courseAssets().cleanupAssets("Unloading hole", true, true);
    courseAssets().unloadUnusedStreamedAssetCache();
}

void CourseManager::cleanup() {
    for (Ref<Node>* object : {&flag, &targetAimingCursor, &targetRedLine, &FDCAimerRoot, &PuttPreviewLine,
                              &shotPreviewLine, &effectsController}) {
        if (*object) (*object)->destroy();
        *object = nullptr;
    }
    // Not in the list above: this is either a child of FDCAimerRoot or that node itself, so it
    // went with the root and only the reference is left to clear.
    fdcAimingCursor = nullptr;
    for (auto& [key, controller] : flyByAnimControllers)
        if (controller) controller->destroy();
    flyByAnimControllers.clear();
    if (auto& shadows = CourseParts::current().shadows) shadows->Reset();
    startRoutine(unloadHole());
}

// A flare inside the hole's own nodes wins and needs no waiting. Otherwise the flare of the course
// is loaded by its path. The lighting is applied last in both cases, after the hole has been given
// its flare.
Routine CourseManager::SetupCurrentHoleLightSky() {
    if (auto* own = CurrentHole->node().findBelow<LensFlare>()) {
        holeLensFlare = own;
        CurrentHole->HoleLensFlare = own;
        CurrentHole->applyLighting();
        co_return;
    }
    // Shared with the callback, which may come after this routine has ended; a plain local
    // variable would be gone by then. If the callback comes at once, the loop below doesn't wait
    // at all.
    auto isDone = std::make_shared<bool>(false);
    courseAssets().loadAsync(constructLensFlarePath(GolfGameSettings::instance()->currentCourseAssetName),
                             [isDone, manager = Ref<CourseManager>(this)](Node* instance) {
                                 if (instance && manager) manager->holeLensFlare = instance->get<LensFlare>();
                                 *isDone = true;
                             });
    while (!*isDone) co_await nextFrame();
    // cleanup() or unloadHole() may have taken the hole away during the wait.
    if (!CurrentHole) co_return;
    CurrentHole->SetupLensFlare(holeLensFlare.get());
    CurrentHole->applyLighting();
}

// Goes from what is shared, through the course, to the single hole. Shared data, hole data and
// single collections may each be missing.
void CourseManager::compileShaderVariantsForHole(const Hole* hole) {
    if (!hole) return;
    auto warmUp = [](const std::shared_ptr<ShaderVariantCollection>& variants) {
        if (variants) variants->WarmUp();
    };
    if (hole->CourseData.sharedData) std::ranges::for_each(hole->CourseData.sharedData->shaderVariants, warmUp);
    std::ranges::for_each(hole->CourseData.shaderVariants, warmUp);
    if (hole->HoleData) warmUp(hole->HoleData->shaderVariants);
}

bool CourseManager::bypassAssetBundlesForCourseHole(const std::string& courseAssetName, int holeNumber) {
    // The number has two digits, as in the entries: course "whisper" and hole 3 give "whisper/03",
    // which is found, while "whisper/3" would not be.
    const std::string text = courseAssetName + "/" + formatted("%02d", holeNumber);
    return std::ranges::any_of(bundleExclusions,
                               [&](const std::string& entry) { return entry.find(text) != std::string::npos; });
}

bool CourseManager::playingMiniGameCourse() const {
    return GolfGameSettings::instance()->currentCourseAssetName == MINI_GAME_COURSE_NAME;
}

// Pins count from 0 but the names from 1: course "whisper", hole 3 and startingPin 0 give
// "Blueprints/Courses/whisper/FlyByAnimations/Hole03_01". Being static, it asks the current
// manager about bundles, and no manager counts as no bypass.
std::string CourseManager::constructCameraAnimatorPath(const std::string& course, int hole, int startingPin) {
    const auto* manager = instance();
    return courseAssets().constructAssetPath(manager && manager->bypassAssetBundles,
                                             "Blueprints/Courses/" + course + "/FlyByAnimations/Hole" +
                                                 formatted("%02d", hole) + "_" + formatted("%02d", startingPin + 1),
                                             "");
}
std::string CourseManager::constructLensFlarePath(const std::string& courseName) {
    const auto* manager = instance();
    return courseAssets().constructAssetPath(manager && manager->bypassAssetBundles,
                                             "Blueprints/Courses/" + courseName + "/LensFlare", ".blueprint");
}

// The hole's own ClipPlayer comes first. Otherwise one controller is made for each course, hole
// and starting pin, under a key such as "whisper_3_0", and kept until cleanup().
Node* CourseManager::getCurrentHoleFlybyAnimationController() {
    if (auto* own = dynamic_cast<ClipPlayer*>(CurrentHole ? CurrentHole->flyByAnimator.get() : nullptr))
        return &own->node();
    const auto& settings = *GolfGameSettings::instance();
    const std::string key = settings.currentCourseAssetName + "_" + std::to_string(settings.currentHoleNumber) + "_" +
                            std::to_string(settings.startingPin);
    if (auto found = flyByAnimControllers.find(key); found != flyByAnimControllers.end()) return found->second.get();
    Node* made = courseAssets().instantiateBlueprint(
        constructCameraAnimatorPath(settings.currentCourseAssetName, settings.currentHoleNumber, settings.startingPin));
    // A failure is not kept, so the next call tries the path again.
    if (made) flyByAnimControllers[key] = made;
    return made;
}

}
