#pragma once
#include "engine/math/Curve.h"
#include "engine/picture/Scenery.h"

namespace engine {

// Brings dark and bright pictures nearer to each other, slowly, as eyes get used to the light. For a camera:
//     camera.develop = [&](auto& seen, auto* target, auto& part) { toneMapper.apply(scenery, seen, target, part); };
class ToneMapper {
public:
    int size = 64;       // points of the picture that is measured, each way
    float speed = 1.5f;  // share of the difference made up for in a second, at first
    // Factor for all light, over the mean brightness that the eye is used to, both in linear light.
    Curve curve = Curve::through({{0, 1.4f}, {0.18f, 1.1f}, {0.35f, 1}, {1, 0.8f}});

    // Where the device can't measure, the picture stays as it is.
    void apply(Scenery& scenery, const TexturePointer& seen, RenderTarget* to,
               const std::optional<ScissorBox>& part = {});
    void forget() { used = nullptr; }  // after a cut: the next picture is what the eye is used to

private:
    RenderTargetPointer measured, used;
    double lastTime = 0;
    std::optional<bool> isAble;
};

}
