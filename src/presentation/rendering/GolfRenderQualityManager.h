#pragma once
#include <array>
#include <optional>
#include <set>

#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

class HolePicture;

// The switches of the picture: how many points of the screen the world is drawn with, and what rests while a hand on
// the ball needs the time more.
class GolfRenderQualityManager : public SceneBehaviourSingleton<GolfRenderQualityManager> {
public:
    static constexpr int cNUM_AB_FEATURES = 5, cNUM_STRESS_TESTS = 5;

    // Limits how many points are drawn, as a device's screen has more of them than its games can fill. Works once in
    // the life of the process. Window, interface and touches keep theirs.
    void applyScreenResolutionLimits();
    static int limitedWidth(int width, float inches, const std::string& model);
    float getScreenInch() const;  // across
    // Of the screen, before the limit.
    int originalWidth() const;
    int originalHeight() const;

    void setEnableLiteShaders(bool isOn);  // the lowest quality, while it is on
    bool enableLiteShaders() const { return qualityBefore.has_value(); }

    // Water mirrors the course anew as the camera moves; not while the player drags the ball.
    void setEnableReflectionUpdate(bool isOn);
    bool EnableReflectionUpdate() const { return updatesReflections; }
    void setBallDragState(bool isInDrag);
    void onEnterFrontEnd() { setBallDragState(false); }

    // Balls whose shaders have been made ready.
    bool wereBallVariantsPreloadAttempted(const std::string& ballId) const { return preloadedBalls.contains(ballId); }
    void setBallVariantsPreloadAttempted(const std::string& ballId) { preloadedBalls.insert(ballId); }
    void clearBallVariantsAttempts() { preloadedBalls.clear(); }

    // --- for developers: keywords of all shaders, and parts of the hole that are left out. None for an unknown number.
    std::optional<bool> toggleShaderFeatureAB(int index) { return toggle(shaderFeatureAB, "B", index); }
    std::optional<bool> toggleShaderStressTest(int index) { return toggle(shaderStressTest, "STRESS", index); }
    bool toggleShaderLITE(const std::string& feature);
    void turnOffDebugSettings();
    void setHideTrees(bool isHidden);
    void setHideMirror(bool isHidden);

    void created() override;
    void destroyed() override;

private:
    std::optional<bool> toggle(std::array<bool, 5>& switches, const char* name, int index);
    static HolePicture* picture();  // of the present hole, or none

    std::optional<int> qualityBefore;
    bool updatesReflections = true, isInDragState = false;
    std::set<std::string> preloadedBalls, shaderLiteSet;
    std::array<bool, 5> shaderFeatureAB{}, shaderStressTest{};
};

}
