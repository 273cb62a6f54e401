/*
 * Holds one darkness for the whole picture, set as "_GlobalDim" for the shaders, and plays curves
 * into it. A playing dimmer passes a value on in each update, and every value sets the manager's
 * clock back to zero. When values cease to come, fixedUpdate() brings the light back.
 */
#include "presentation/rendering/GlobalRenderEffectsManager.h"

#include "engine/picture/Scenery.h"

namespace Game {

static const ComponentClass<GlobalRenderEffectsManager> globalRenderEffectsManager("GlobalRenderEffectsManager");
static const ComponentClass<ScreenDimmer> screenDimmer("ScreenDimmer");

void GlobalRenderEffectsManager::created() {
    SceneBehaviourSingleton::created();
    setDimValue(0);
}

void GlobalRenderEffectsManager::setDimValue(float value) {
    currentDim = glm::clamp(value, 0.0f, 1.0f);
    sinceSetDim = 0;
    world().part<Scenery>().shared.set("_GlobalDim", currentDim);
}

void GlobalRenderEffectsManager::fixedUpdate() {
    sinceSetDim += FrameTime::fixedStep;
    if (sinceSetDim > cTIME_TO_RESET_DIM && currentDim != 0) setDimValue(0);
}

void ScreenDimmer::play() {
    effectIsActive = true;
    effectTime = 0;
}

void ScreenDimmer::stop() {
    // Clears the flag first and acts only if it was set, so that a dimmer which isn't playing
    // never wipes out another's darkness.
    if (std::exchange(effectIsActive, false)) setDimValue(0);
}

void ScreenDimmer::update() {
    if (!effectIsActive) return;
    // A length of 0 or less counts as one second.
    effectTime += world().time.delta / (EffectTimeLength > 0 ? EffectTimeLength : 1);
    if (effectTime > 1)
        stop();
    else
        setDimValue(Animation.at(effectTime));
}

void ScreenDimmer::setDimValue(float value) {
    if (auto* manager = GlobalRenderEffectsManager::instance()) manager->setDimValue(MaxDimFactor * value);
}

}
