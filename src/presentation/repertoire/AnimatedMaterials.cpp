/*
 * Moves materials in two ways. A TextureAnimator either lets its textures glide sideways through
 * tweens that start each other, or shows a row of pictures by the clock in update(). The light
 * group keeps its children's renderers from created() on; each step of updateIntensity() may draw
 * new random targets, brings the lights nearer to them and writes the values to the renderers.
 */
#include "presentation/repertoire/AnimatedMaterials.h"

#include "engine/random/Random.h"
#include "presentation/environment/RandomPoints.h"

namespace Game {

static const ComponentClass<TextureAnimator> textureAnimator("TextureAnimator");
static const ComponentClass<AnimatedLightDecalGroup> animatedLightDecalGroup("AnimatedLightDecalGroup");

void TextureAnimator::created() {
    for (Renderer* renderer : node().findAllBelow<Renderer>()) renderers.push_back(renderer);
    if (animationType != AnimationType::ANIMATE_SCALE) return;
    for (std::size_t i = 0; i < renderers.size(); ++i) setUpTween(i);
}

// Sideways by a little, again and again, each time from where it came to.
void TextureAnimator::setUpTween(std::size_t index) {
    constexpr float furthest = 0.03f;
    auto& random = world().part<Random>();
    // A renderer that is gone ends its chain here, as no new tween is begun.
    if (!renderers[index]) return;
    const Vec4 from = renderers[index]->values.get("_MainTex_ST", Vec4(1, 1, 0, 0));
    // Only the third number changes, the shift across; both scales and the shift in height stay.
    const Vec4 to = from + Vec4(0, 0, random.between(-furthest, furthest), 0);
    tween(this, from, to, Seconds(random.between(0.3f, 0.7f)), [this, index](const Vec4& place) {
        if (renderers[index]) renderers[index]->values.set("_MainTex_ST", place);
    }).onComplete([this, index] { setUpTween(index); });
}

void TextureAnimator::update() {
    if (animationType != AnimationType::ANIMATE_TEXTURES || textures.empty() || frameSeconds <= 0) return;
    // The rest of the time is kept for the next update: with 0.1 seconds a picture, 0.25 move on
    // by two and leave 0.05. Without loop the last picture stays.
    for (deltaTime += world().time.delta; deltaTime >= frameSeconds; deltaTime -= frameSeconds)
        shown = shown + 1 < int(textures.size()) ? shown + 1 : loop ? 0 : shown;
    // The path leads to a material, of which only the texture is taken; the renderers keep their
    // other values.
    const auto material = world().part<Materials>().find(textures[std::size_t(shown)].path);
    for (const auto& renderer : renderers)
        if (renderer) renderer->values.set("_MainTex", material->values.get<TexturePointer>("_MainTex"));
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
    return effectMult / 3 * (a + b + sine(a + 10.8932f * at + b));
}

void AnimatedLightDecalGroup::updateAnimation_FastFire(Light& light, float time) {
    constexpr float changeFreq = 3.6f, rateFadeToLow = 1.4f;
    auto& random = world().part<Random>();
    auto share = [time](float rate) { return glm::clamp(rate * time, 0.0f, 1.0f); };
    if (random.unit() < time * changeFreq) light.targIntensity = random.between(0.5f, 1.0f);
    // The second random factor crowds the targets near the middle.
    if (random.unit() < time * changeFreq) light.targWander = pointInCircle(random) * random.unit();
    // The real clock, without animationRate; nothing of the single light goes in, so the whole
    // group flickers as one.
    const float flicker = getHFO(world().time.real, data.intensityHFORate, data.intensityHFO);
    // Copied before it fades below, so that brightness, scale and colour chase the same value.
    const float target = light.targIntensity;

    light.intensity +=
        (glm::mix(data.minIntensity, data.maxIntensity, glm::clamp(target, 0.0f, 1.0f)) - light.intensity) * share(6);
    light.wander += (light.targWander - light.wander) * share(10);
    light.scale += (target - light.scale) * share(5);
    const Vec4 color = inLight(lerp(data.minColor, data.maxColor, target + flicker));
    light.color += (color - light.color) * share(4);
    light.targIntensity -= target * share(rateFadeToLow);
    light.targWander *= 1 - share(0.5f);

    Properties& values = light.renderer->values;
    values.set("_Intensity", glm::clamp(light.intensity + flicker, 0.0f, 1.0f));
    values.set("_TintColor", light.color);
    // At a scale of 0.5 this is maxMovement times the mean of scaleWhenDim and scaleWhenBright.
    values.set("_UVMovement", data.maxMovement * glm::mix(data.scaleWhenDim, data.scaleWhenBright,
                                                          glm::clamp(light.scale, 0.0f, 1.0f)));
    values.set("_UVWander", Vec4(data.maxMovement * light.wander, 0, 0));
}

}
