/*
 * Shows a hole as seen from behind its tee. The mode has the course manager load the hole, waits
 * for the scenery to have its picture, then creates a scene in which TeeView places tee, flag and
 * camera. Only then does it report that it is ready to show, the signal for which ScreenFlow keeps
 * its loading screen up. If the hole or its scenery fails, the stored content is deleted and a
 * fatal message appears.
 */
#include "app/TeeView.h"

#include "app/FatalMessageManager.h"
#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "assets/GameAssetManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/picture/Scenery.h"
#include "physics/course/CourseManager.h"
#include "presentation/course/CourseCamera.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<TeeView> teeViewClass("TeeView");
static const ComponentClass<TeeViewMode> teeViewModeClass("TeeViewMode");

void TeeView::describe(Fields<TeeView>& f) {
    f("view", &TeeView::view);
    f("tee", &TeeView::tee);
    f("ball", &TeeView::ball);
    f("flag", &TeeView::flag);
    f("cloth", &TeeView::cloth);
}

void TeeView::show(const Hole& hole, HolePicture& picture) {
    constexpr float behind = 58, above = 28, far = 400, overTarget = 12, ballRadius = 0.07f;  // feet
    // The hole needs at least one tee and one pin, because back() and front() require an element.
    const Vec3 start = hole.Tees.back()->position(), cup = hole.Pins.front()->position();
    auto isFar = [&](const Vec3& point) { return glm::length(point - start) > far; };
    // Aims at the first locator point more than 400 feet from the tee: of points at 250 and 610
    // feet it takes the second. If none is that far, as on a short hole, it aims at the cup.
    auto found = std::ranges::find_if(hole.AimerLocatorPoints, isFar);
    const Vec3 target = found == hole.AimerLocatorPoints.end() ? cup : *found;
    const Vec2 way = teeDirection(picture, start, cup, target);
    const Vec3 ahead(way.x, 0, way.y);

    tee->setPosition(start);
    tee->setRotation(lookRotation({target.x - start.x, 0, target.z - start.z}));
    flag->setPosition(cup);
    Vec3 eye = start - ahead * behind;
    // The height is measured from the ground below the camera, 58 feet behind the tee, so rising
    // ground there does not swallow it.
    eye.y = picture.heights().at({eye.x, eye.z}) + above;
    view->node().setPosition(eye);
    const Vec3 seen(start.x + ahead.x * far, target.y + overTarget, start.z + ahead.z * far);
    view->node().setRotation(lookOver(ball->position(), eye, seen, view->field));
    cloth->setRotation(lookRotation({cup.x - eye.x, 0, cup.z - eye.z}));  // the wind blows across

    picture.marks.balls = {{ball->position(), ballRadius}};
    picture.marks.cup = cup;
}

// --- the mode

void TeeViewMode::describe(Fields<TeeViewMode>& f) {
    f.inherit<UIScreen>();
    f.method("onBack", &TeeViewMode::onBack);
}

void TeeViewMode::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    Promise<> isLoaded("hole");
    auto& courses = *CourseManager::instance();
    // The mode may be gone when the answer comes, so the Ref is checked before this is used. The
    // promise is resolved after a failure too: the load ends, and the fatal message tells the
    // player.
    courses.startRoutine(courses.loadHole([this, mode = Ref<TeeViewMode>(this), isLoaded](bool success) {
        if (!mode) return;
        if (!success) fetchContentAnew();
        isLoaded.resolve();
    }));
    addLoadDependency(isLoaded);
    GameModeBaseDriver::beginLoad(loadPromise, data, restoreState);
}

void TeeViewMode::afterLoad() {
    GameModeBaseDriver::afterLoad();
    startRoutine(showHole());
}

Routine TeeViewMode::showHole() {
    const Hole* hole = CourseManager::instance()->CurrentHole.get();
    if (!hole) co_return;
    auto* scenery = hole->node().findBelow<HoleScenery>();
    // Without a graphics device there is no wait for a picture, and the mode reports ready at
    // once.
    if (scenery && world().part<Graphics>().hasDevice()) {
        while (!scenery->picture() && !scenery->hasFailed()) co_await nextFrame();
        if (scenery->hasFailed()) {
            fetchContentAnew();
            co_return;
        }
        scene = Blueprint::load(world(), "Scenes/TeeView")->instantiate();
        scene->get<TeeView>()->show(*hole, *scenery->picture());
    }
    raiseReadyToShow();
}

// What is on the device has been damaged since it came.
void TeeViewMode::fetchContentAnew() {
    GameAssetManager::instance()->deleteAssetBundles();
    FatalMessageManager::instance()->showFatalDLCMessage(std::runtime_error("The hole does not load"));
}

void TeeViewMode::beginUnload(const ViewPromise& unloadPromise) {
    // Empty if the mode ends before the hole was shown.
    if (scene) scene->destroy();
    CourseManager::instance()->cleanup();
    GameModeBaseDriver::beginUnload(unloadPromise);
}

void TeeViewMode::onBack() {
    // The empty handler only marks the failure as handled here. Where the player goes after it is
    // decided in ScreenFlow::goOnAfter().
    FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::MainMenuScreen).catchError([](const Failure&) {});
}
Promise<> TeeViewMode::onBackButton() {
    onBack();
    // Done at once, without waiting for the menu to arrive.
    return Promise<>::resolved();
}
}
