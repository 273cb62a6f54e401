#include "presentation/rendering/GolfRenderQualityManager.h"

#include <cmath>

#include "engine/device/Device.h"
#include "engine/picture/Scenery.h"
#include "engine/picture/WindowLoop.h"
#include "engine/text/PlainText.h"
#include "physics/course/CourseManager.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<GolfRenderQualityManager> golfRenderQualityManager("GolfRenderQualityManager");

namespace {

// Managers come anew with each soft restart, the screen does not.
struct LimitedScreen {
    bool isSet = false;
    int width = 0, height = 0;
};

constexpr float smallScreen = 6;                    // inches
constexpr int smallWidth = 720, largeWidth = 1080;  // pixels
constexpr std::string_view oldLargePhone = "iphone7,1";
constexpr float withoutCard = 0.6f;  // share of the window's points, each way

}

void GolfRenderQualityManager::created() {
    SceneBehaviourSingleton::created();
    applyScreenResolutionLimits();
    turnOffDebugSettings();
}

void GolfRenderQualityManager::destroyed() {
    turnOffDebugSettings();
    SceneBehaviourSingleton::destroyed();
}

float GolfRenderQualityManager::getScreenInch() const {
    const auto screen = Device::current().screen();
    return std::hypot(float(screen.width), float(screen.height)) / std::max(screen.dotsPerInch, 1.0f);
}

int GolfRenderQualityManager::limitedWidth(int width, float inches, const std::string& model) {
    if ((inches <= smallScreen && width > smallWidth) || inLowerCase(model) == oldLargePhone) return smallWidth;
    if (inches > smallScreen && width > largeWidth) return largeWidth;
    return int(std::nearbyint(float(width) * 0.75f));
}

void GolfRenderQualityManager::applyScreenResolutionLimits() {
    auto& limited = world().part<LimitedScreen>();
    if (limited.isSet) return;
    const auto screen = Device::current().screen();
    limited = {true, screen.width, screen.height};
    auto& scenery = world().part<Scenery>();
    scenery.resolution = std::min(float(limitedWidth(screen.width, getScreenInch(), Device::current().model())) /
                                      float(std::max(screen.width, 1)),
                                  1.0f);
    if (isWindowDrawnByProcessor()) scenery.resolution = std::min(scenery.resolution, withoutCard);
    scenery.hasSmoothEdges = true;  // what is drawn with fewer points frays at every edge
}

int GolfRenderQualityManager::originalWidth() const { return world().part<LimitedScreen>().width; }
int GolfRenderQualityManager::originalHeight() const { return world().part<LimitedScreen>().height; }

void GolfRenderQualityManager::setEnableLiteShaders(bool isOn) {
    if (isOn == enableLiteShaders()) return;
    auto& quality = world().part<Scenery>().quality;
    if (isOn) {
        qualityBefore = int(quality);
        quality = PictureQuality::low;
    } else {
        quality = PictureQuality(*qualityBefore);
        qualityBefore.reset();
    }
}

HolePicture* GolfRenderQualityManager::picture() {
    auto* courses = CourseManager::instance();
    auto* scenery = courses && courses->CurrentHole ? courses->CurrentHole->node().get<HoleScenery>() : nullptr;
    return scenery ? scenery->picture() : nullptr;
}

void GolfRenderQualityManager::setEnableReflectionUpdate(bool isOn) {
    updatesReflections = isOn;
    if (auto* hole = picture()) hole->renewsMirror = isOn;
}

void GolfRenderQualityManager::setBallDragState(bool isInDrag) {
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
    return isOn;
}

bool GolfRenderQualityManager::toggleShaderLITE(const std::string& feature) {
    auto& scenery = world().part<Scenery>();
    const bool isOn = !shaderLiteSet.erase(feature);
    if (isOn) shaderLiteSet.insert(feature);
    isOn ? scenery.enable(feature) : scenery.disable(feature);
    return isOn;
}

void GolfRenderQualityManager::turnOffDebugSettings() {
    for (int i = 0; i < cNUM_AB_FEATURES; ++i)
        if (shaderFeatureAB[std::size_t(i)]) toggleShaderFeatureAB(i);
    for (int i = 0; i < cNUM_STRESS_TESTS; ++i)
        if (shaderStressTest[std::size_t(i)]) toggleShaderStressTest(i);
    while (!shaderLiteSet.empty()) toggleShaderLITE(std::string(*shaderLiteSet.begin()));
}

void GolfRenderQualityManager::setHideTrees(bool isHidden) {
    if (auto* hole = picture()) hole->showsPlants = !isHidden;
}

void GolfRenderQualityManager::setHideMirror(bool isHidden) {
    if (auto* hole = picture()) hole->showsMirror = !isHidden;
}

}
