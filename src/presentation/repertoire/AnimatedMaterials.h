#pragma once
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Moves the "_MainTex" of all renderers from its node down: a little sideways at random, or one picture after the
// other.
class TextureAnimator : public Component {
public:
    enum class AnimationType { ANIMATE_SCALE, ANIMATE_TEXTURES };
    AnimationType animationType = AnimationType::ANIMATE_SCALE;
    bool loop = false;
    float frameSeconds = 1;              // for each picture; 0 stands still
    std::vector<MaterialName> textures;  // whose pictures are shown

    int frame() const { return shown; }
    void created() override;
    void update() override;
    static void describe(auto& f) {
        f("animationType", &TextureAnimator::animationType);
        f.optional("loop", &TextureAnimator::loop);
        f.optional("frameSeconds", &TextureAnimator::frameSeconds);
        f.optional("textures", &TextureAnimator::textures);
    }

private:
    void setUpTween(std::size_t index);
    std::vector<Ref<Renderer>> renderers;
    int shown = 0;
    float deltaTime = 0;
};

// How light of a fire moves on the ground.
struct AnimatedProjectedLightData {
    float animationRate = 1;
    float intensityHFO = 0.05f, intensityHFORate = 1;  // of a quick flicker over it
    Color minColor, maxColor;
    float minIntensity = 0.85f, maxIntensity = 1.15f;
    float scaleWhenDim = 1.1f, scaleWhenBright = 0.9f;
    float maxMovement = 0.001f;
    static void describe(auto& f) {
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
};

// Pools of light that flicker: the renderers of its node's children. Their materials read "_Intensity", "_TintColor",
// "_UVMovement" and "_UVWander".
class AnimatedLightDecalGroup : public Component {
public:
    AnimatedProjectedLightData data;

    static float getHFO(double time, float rateMult, float effectMult);
    void created() override;
    void update() override { updateIntensity(world().time.delta); }
    void updateIntensity(float deltaTime);
    static void describe(auto& f) { f.optional("data", &AnimatedLightDecalGroup::data); }

private:
    struct Light {
        Ref<Renderer> renderer;
        float targIntensity = 0, intensity = 0, scale = 0.5f;
        Vec2 targWander{0}, wander{0};
        Vec4 color{1};
    };
    void updateAnimation_FastFire(Light& light, float time);
    std::vector<Light> lights;
};

}
