#pragma once
#include <array>
#include <optional>
#include <set>

#include "core/services/SceneBehaviourSingleton.h"
#include "presentation/rendering/PicturePace.h"
#include "presentation/rendering/PictureTrial.h"

namespace Game {

class HolePicture;

// The switches of the picture: how finely the world is drawn, and what rests while a hand on the ball needs the time more.
//
// With a graphics card all points of the window are drawn, with smooth edges. When frames come late, less is: see
// PicturePace. Where the processor draws, it has a fixed share of them. `GOLF_CARD=1 ./play` takes the road of a card on
// a machine that has none.
class GolfRenderQualityManager : public SceneBehaviourSingleton<GolfRenderQualityManager> {
public:
    static constexpr int cNUM_AB_FEATURES = 5, cNUM_STRESS_TESTS = 5;

    // Decides anew how many points are drawn of the world; by itself when the window has changed. Window, interface and
    // touches keep theirs.
    void applyScreenResolutionLimits();
    // Without a graphics card: a screen has more points than a processor can fill.
    static int limitedWidth(int width, float inches, const std::string& model);
    float getScreenInch() const;  // across

    // What the player has decided, on this device: leave it to the game, always all of it, or as little as there is.
    enum class Choice { automatic, finest, lightest };
    Choice choice() const;
    void choose(Choice choice);

    void setEnableLiteShaders(bool isOn);  // the lowest quality, while it is on
    bool enableLiteShaders() const { return isLite; }

    // Water mirrors the course anew as the camera moves; not while the player drags the ball.
    void setEnableReflectionUpdate(bool isOn) { updatesReflections = isOn; }
    bool EnableReflectionUpdate() const { return updatesReflections; }
    void setBallDragState(bool isInDrag);
    void onEnterFrontEnd() { setBallDragState(false); }

    // Balls whose shaders have been made ready.
    bool wereBallVariantsPreloadAttempted(const std::string& ballId) const { return preloadedBalls.contains(ballId); }
    void setBallVariantsPreloadAttempted(const std::string& ballId) { preloadedBalls.insert(ballId); }
    void clearBallVariantsAttempts() { preloadedBalls.clear(); }

    // --- for developers: keywords of all shaders, of which PictureTrial has ten, and parts of the hole that are left
    // out. None for an unknown number.
    std::optional<bool> toggleShaderFeatureAB(int index) { return toggle(shaderFeatureAB, "B", index); }
    std::optional<bool> toggleShaderStressTest(int index) { return toggle(shaderStressTest, "STRESS", index); }
    bool toggleShaderLITE(const std::string& feature);
    void turnOffDebugSettings();
    void setEnableToneMapping(bool isOn) { trial.mapsTones = isOn; }
    bool EnableToneMapping() const { return trial.mapsTones; }
    void setHideTrees(bool isHidden) { hidesTrees = isHidden; }
    bool hideTrees() const { return hidesTrees; }
    void setHideMirror(bool isHidden) { hidesMirror = isHidden; }
    bool hideMirror() const { return hidesMirror; }
    void setEnableTrailHardLimit(bool isOn) { hasEvenTrails = isOn; }  // the lines behind balls have one even width
    bool enableTrailHardLimit() const { return hasEvenTrails; }

    void created() override;
    void update() override;
    void destroyed() override;

private:
    std::optional<bool> toggle(std::array<bool, 5>& switches, const char* name, int index);
    static HolePicture* picture();  // of the present hole, or none

    void apply();
    bool isCourseSeen() const;

    PicturePace pace;
    PictureTrial trial;
    Vec2 window{0};  // pixels, as the last decision found it
    bool isLite = false;
    bool updatesReflections = true, isInDragState = false;
    std::set<std::string> preloadedBalls, shaderLiteSet;
    std::array<bool, 5> shaderFeatureAB{}, shaderStressTest{};
    bool hidesTrees = false, hidesMirror = false, hasEvenTrails = false;
};

}
