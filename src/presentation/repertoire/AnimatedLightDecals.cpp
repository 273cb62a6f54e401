/*
 * Lets a group of projected lights flicker like fire. created() gathers the renderers of the
 * direct children, and updateIntensity() moves each light on by a step. In a step the targets jump
 * now and then and otherwise fade, the shown values run after them at speeds of their own, and the
 * result goes into the renderer's properties.
 */
#include "presentation/repertoire/AnimatedLightDecals.h"

#include "presentation/environment/RandomPoints.h"

namespace Game {

static const ComponentClass<AnimatedLightDecalGroup> animatedLightDecalGroup("AnimatedLightDecalGroup");

void AnimatedProjectedLightData::describe(Fields<AnimatedProjectedLightData>& f) {
    f("animationRate", &AnimatedProjectedLightData::animationRate);
    f("intensityHFO", &AnimatedProjectedLightData::intensityHFO);
    f("intensityHFORate", &AnimatedProjectedLightData::intensityHFORate);
    f("minColor", &AnimatedProjectedLightData::minColor);
    f("maxColor", &AnimatedProjectedLightData::maxColor);
    f("minIntensity", &AnimatedProjectedLightData::minIntensity);
    f("maxIntensity", &AnimatedProjectedLightData::maxIntensity);
    f("scaleWhenDim", &AnimatedProjectedLightData::scaleWhenDim);
    f("scaleWhenBright", &AnimatedProjectedLightData::scaleWhenBright);
    f("maxMovement", &AnimatedProjectedLightData::maxMovement);
}

void AnimatedLightDecalGroup::created() {
    for (Node* child : node().children())
        if (auto* renderer = child->get<Renderer>()) lights.push_back({.renderer = renderer});
}

void AnimatedLightDecalGroup::updateIntensity(float deltaTime) {
    for (Light& light : lights)
        if (light.renderer) updateAnimation_FastFire(light, data.animationRate * deltaTime);
}

float AnimatedLightDecalGroup::getHFO(double time, float rateMult, float effectMult) {
    const float at = rateMult * float(time);
    const float a = sine(17.34893f * at), b = sine(13.2893f * at + a);
    // Each sine shifts the next, which hides the repetition. The three together reach 3 at most,
    // so a third of them stays within effectMult.
    return effectMult / 3 * (a + b + sine(a + 10.8932f * at + b));
}

void AnimatedLightDecalGroup::updateAnimation_FastFire(Light& light, float time) {
    constexpr float changeFreq = 3.6f, rateFadeToLow = 1.4f;
    auto& random = world().part<Random>();
    // The part of the way to go in this step: rate 6 and 0.02 seconds give 0.12. With 0.2 seconds
    // it would be 1.2, past the target, so it stops at 1.
    auto share = [time](float rate) { return glm::clamp(rate * time, 0.0f, 1.0f); };
    // A chance that fits the length of the step: 0.02 seconds give 0.072, about 3.6 jumps a
    // second.
    if (random.unit() < time * changeFreq) light.targIntensity = random.between(0.5f, 1.0f);
    if (random.unit() < time * changeFreq) light.targWander = pointInCircle(random) * random.unit();
    const float flicker = getHFO(world().time.real, data.intensityHFORate, data.intensityHFO);
    const float target = light.targIntensity;

    light.intensity +=
        (glm::mix(data.minIntensity, data.maxIntensity, glm::clamp(target, 0.0f, 1.0f)) - light.intensity) * share(6);
    light.wander += (light.targWander - light.wander) * share(10);
    light.scale += (target - light.scale) * share(5);
    const Vec4 color = inLight(lerp(data.minColor, data.maxColor, target + flicker));
    light.color += (color - light.color) * share(4);
    // Without a new jump the target sinks towards 0, by 2.8 percent in 0.02 seconds.
    light.targIntensity -= target * share(rateFadeToLow);
    light.targWander *= 1 - share(0.5f);

    Properties& values = light.renderer->values;
    // Flicker is added only to the value sent, not to the intensity that is kept, or it would
    // carry over into the next step.
    values.set("_Intensity", glm::clamp(light.intensity + flicker, 0.0f, 1.0f));
    values.set("_TintColor", light.color);
    values.set("_UVMovement", data.maxMovement * glm::mix(data.scaleWhenDim, data.scaleWhenBright,
                                                          glm::clamp(light.scale, 0.0f, 1.0f)));
    values.set("_UVWander", Vec4(data.maxMovement * light.wander, 0, 0));
}

}
