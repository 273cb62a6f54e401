#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/math/Curve.h"

namespace Game {

// The only class that darkens the whole picture of the world. A value that nobody renews for ten seconds is forgotten,
// so that no lost effect leaves the player in the dark.
class GlobalRenderEffectsManager : public SceneBehaviourSingleton<GlobalRenderEffectsManager> {
public:
    void setDimValue(float value);  // 0: not at all, 1: black

    void created() override;
    void fixedUpdate() override;

private:
    static constexpr float cTIME_TO_RESET_DIM = 10;  // seconds
    float currentDim = 0, sinceSetDim = 0;
};

// Darkens the picture for a while, as its curve says.
class ScreenDimmer : public Component {
public:
    float EffectTimeLength = 5;  // seconds
    float MaxDimFactor = 0.5f;
    Curve Animation;  // over its whole time, 0 to 1

    void play();
    void stop();  // light at once

    void update() override;
    void destroyed() override { stop(); }
    static void describe(auto& f) {
        f.optional("EffectTimeLength", &ScreenDimmer::EffectTimeLength);
        f.optional("MaxDimFactor", &ScreenDimmer::MaxDimFactor);
        f.optional("Animation", &ScreenDimmer::Animation);
    }

private:
    void setDimValue(float value);
    bool effectIsActive = false;
    float effectTime = 0;  // share of the whole
};

}
