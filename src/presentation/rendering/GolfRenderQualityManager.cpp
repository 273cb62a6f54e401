/*
 * Decides how finely the course is drawn and passes that on to the scenery. Each update hands the
 * switches to the present hole, if there is one, then looks for a changed window, and then gives
 * the frame's time to the pace. When the step changes, apply() turns step, player's choice and way
 * of drawing into resolution, edges and quality. The switches for developers set keywords in the
 * scenery and steer the trial, which goes over the cameras before each drawing.
 */
#include "presentation/rendering/GolfRenderQualityManager.h"

#include <cmath>

#include "engine/describe/Enumeration.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Scenery.h"
#include "engine/picture/WindowLoop.h"
#include "engine/text/PlainText.h"
#include "physics/course/CourseManager.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<GolfRenderQualityManager> golfRenderQualityManager("GolfRenderQualityManager");

namespace {

constexpr float smallScreen = 6;                    // inches
constexpr int smallWidth = 720, largeWidth = 1080;  // pixels
constexpr std::string_view oldLargePhone = "iphone7,1";
constexpr float withoutCard = 0.6f;  // share of the window's points, each way
const std::string choiceKey = "picture.choice";

}

void GolfRenderQualityManager::created() {
    SceneBehaviourSingleton::created();
    applyScreenResolutionLimits();
    turnOffDebugSettings();
    world().beforeDrawing.subscribe(this, [this] { trial.lookThrough(world().part<Scenery>()); });
}

void GolfRenderQualityManager::destroyed() {
    // The trial is a member and its callbacks point to it, so with all switches off it goes over
    // the cameras once more and takes effect and callback from them.
    turnOffDebugSettings();
    trial.lookThrough(world().part<Scenery>());
    SceneBehaviourSingleton::destroyed();
}

float GolfRenderQualityManager::getScreenInch() const {
    const auto screen = Device::current().screen();
    // The diagonal: 1080 by 2340 pixels at 460 dots per inch give 2577 / 460 = 5.6 inches. The
    // lower limit of 1 keeps a density of 0 from dividing.
    return std::hypot(float(screen.width), float(screen.height)) / std::max(screen.dotsPerInch, 1.0f);
}

int GolfRenderQualityManager::limitedWidth(int width, float inches, const std::string& model) {
    // The order matters: 1080 pixels on 5.6 inches become 720, 1440 on 6.5 inches become 1080, and
    // what is within its limit still loses a quarter, so 828 on 6.1 inches become 621.
    if ((inches <= smallScreen && width > smallWidth) || inLowerCase(model) == oldLargePhone) return smallWidth;
    if (inches > smallScreen && width > largeWidth) return largeWidth;
    return int(std::nearbyint(float(width) * 0.75f));
}

void GolfRenderQualityManager::applyScreenResolutionLimits() {
    window = world().part<Scenery>().screenSize();
    pace = {};
    apply();
}

void GolfRenderQualityManager::apply() {
    auto& scenery = world().part<Scenery>();
    PictureStep wanted = pictureSteps()[std::size_t(pace.step())];
    // A fixed choice overrules the pace, which may go on counting all the same.
    if (choice() == Choice::finest) wanted = pictureSteps().front();
    if (choice() == Choice::lightest) wanted = pictureSteps().back();
    if (choice() == Choice::automatic && windowDrawnBy() != WindowDrawnBy::card) {
        const auto screen = Device::current().screen();
        const int width = limitedWidth(screen.width, getScreenInch(), Device::current().model());
        // Width becomes a share: 720 of 1080 is 0.67, and 0.6 at most where the processor draws.
        wanted = {std::min(float(width) / float(std::max(screen.width, 1)), 1.0f), PictureEdges::softened};
        if (isWindowDrawnByProcessor()) wanted.points = std::min(wanted.points, withoutCard);
    }
    scenery.resolution = wanted.points;
    scenery.edges = wanted.edges;
    scenery.quality = isLite ? PictureQuality::low : wanted.quality;
}

GolfRenderQualityManager::Choice GolfRenderQualityManager::choice() const {
    return enumValue<Choice>(world().part<Preferences>().text(choiceKey)).value_or(Choice::automatic);
}

void GolfRenderQualityManager::choose(Choice choice) {
    auto& preferences = world().part<Preferences>();
    preferences.set(choiceKey, std::string(enumText(choice)));
    preferences.save();
    applyScreenResolutionLimits();
}

// Menus are light: only frames with the course tell what it costs.
bool GolfRenderQualityManager::isCourseSeen() const {
    return picture() && std::ranges::any_of(world().part<Scenery>().cameras, [](const Camera* camera) {
               return !camera->target() && camera->background == Scenery::Background::Sky;
           });
}

void GolfRenderQualityManager::update() {
    if (auto* hole = picture()) {  // holes come and go, the switches stay
        hole->showsPlants = !hidesTrees;
        hole->showsMirror = !hidesMirror;
        hole->renewsMirror = updatesReflections;
    }
    // A new window starts the pace again at step 0, since the old times were for another number of
    // points.
    if (world().part<Scenery>().screenSize() != window) return applyScreenResolutionLimits();
    const auto& frame = world().part<WindowFrame>();
    if (windowDrawnBy() != WindowDrawnBy::card || frame.took <= 0 || !isCourseSeen()) return;
    const int before = pace.step();
    pace.frame(frame.took, frame.period);
    if (pace.step() == before) return;
    logInfo("The course is drawn at step " + std::to_string(pace.step()) + " of " +
            std::to_string(pictureSteps().size() - 1));
    apply();
}

void GolfRenderQualityManager::setEnableLiteShaders(bool isOn) {
    isLite = isOn;
    apply();
}

HolePicture* GolfRenderQualityManager::picture() {
    auto* courses = CourseManager::instance();
    auto* scenery = courses && courses->CurrentHole ? courses->CurrentHole->node().get<HoleScenery>() : nullptr;
    return scenery ? scenery->picture() : nullptr;
}

void GolfRenderQualityManager::setBallDragState(bool isInDrag) {
    // Only a change gets through, so repeated calls don't undo what setEnableReflectionUpdate()
    // has set meanwhile.
    if (isInDrag == isInDragState) return;
    isInDragState = isInDrag;
    setEnableReflectionUpdate(!isInDrag);
}

std::optional<bool> GolfRenderQualityManager::toggle(std::array<bool, 5>& switches, const char* name, int index) {
    if (index < 0 || index >= int(switches.size())) return {};
    bool& isOn = switches[std::size_t(index)];
    isOn = !isOn;
    auto& scenery = world().part<Scenery>();
    const std::string keyword = name + std::to_string(index);
    isOn ? scenery.enable(keyword) : scenery.disable(keyword);
    // The trial's shader stays in while at least one of these ten is on; keywords of
    // toggleShaderLITE() don't count.
    trial.obeysKeywords = std::ranges::count(shaderFeatureAB, true) + std::ranges::count(shaderStressTest, true) > 0;
    return isOn;
}

bool GolfRenderQualityManager::toggleShaderLITE(const std::string& feature) {
    auto& scenery = world().part<Scenery>();
    // erase() gives the number removed: 1 means that it was on and is now off.
    const bool isOn = !shaderLiteSet.erase(feature);
    if (isOn) shaderLiteSet.insert(feature);
    isOn ? scenery.enable(feature) : scenery.disable(feature);
    return isOn;
}

// Only what is on gets toggled, since toggling an idle switch would turn it on. The set shrinks
// with each call, which ends the loop; the name is copied because its element is erased on the
// way.
void GolfRenderQualityManager::turnOffDebugSettings() {
    for (int i = 0; i < cNUM_AB_FEATURES; ++i)
        if (shaderFeatureAB[std::size_t(i)]) toggleShaderFeatureAB(i);
    for (int i = 0; i < cNUM_STRESS_TESTS; ++i)
        if (shaderStressTest[std::size_t(i)]) toggleShaderStressTest(i);
    while (!shaderLiteSet.empty()) toggleShaderLITE(std::string(*shaderLiteSet.begin()));
    setEnableToneMapping(false);
}

}
