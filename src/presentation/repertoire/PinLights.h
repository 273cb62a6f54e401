#pragma once
#include "engine/async/Promise.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/tween/Tween.h"

// What lights up the cup of the present pin. Blueprints and clips drive them.
namespace Game {

using namespace engine;

// A beam that stands in the cup.
class PuttBeam : public Component {
public:
    std::string propertyName = "_Opacity", colorPropertyName = "_Color0";

    void onCompletingPuttSim(bool isSunk, const Color& color);
    void enableBeam(const Color& color);
    void disableBeam(float duration);
    void setPosition();

    void created() override;
    static void describe(Fields<PuttBeam>& f);

private:
    void fadeTo(float opacity, Seconds duration);
    Ref<Renderer> beam;
    Tween tweener, colorTweener;
};

// Meshes around the cup that glow.
class PuttSankGlowController : public Component {
public:
    std::vector<Ref<Renderer>> renderers;
    std::string propertyName = "_Opacity";

    void activate(bool enable);  // a glow that was never shown is left alone
    void glow();
    void removeGlow();
    void setPosition();

    void created() override;
    static void describe(Fields<PuttSankGlowController>& f);

private:
    void fadeTo(float opacity);
    Tween sequence;
    bool isShown = false;
};

class BirdieEffect : public Component {
public:
    using Callback = std::function<void()>;
    Ref<ParticleSystem> birdieLightBeam, beam;  // the second one begins after its own delay

    void activate(bool enable, Callback onEnablingBeam, Callback onStop);
    void setPosition();

    void destroyed() override { onStoppingPS(); }
    static void describe(Fields<BirdieEffect>& f);

private:
    void onStoppingPS();
    Callback onStopCallback;
    Tween enabling, ending;
};

}
