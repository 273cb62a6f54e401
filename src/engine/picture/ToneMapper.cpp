/*
 * Adjusts the brightness of a finished picture to what the eye has got used to. The picture is
 * shrunk into a small one of brightnesses, whose mipmaps bring it down to one mean; this mean is
 * blended into a single stored point, which then chooses the factor for all light. That point
 * lives on from one call to the next, so the result depends on the calls before.
 */
#include "engine/picture/ToneMapper.h"

#include "engine/math/Functions.h"
#include "engine/picture/Material.h"
#include "engine/picture/SceneShader.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// In three passes: brightness of each point; its mean, mixed into what the eye is used to; the picture in that light.
constexpr std::string_view toneFragment = R"(
in vec2 at;
out vec4 color_;
uniform float share;
uniform sampler2D used;
uniform vec4 factors[16];  // over the brightness
void main() {
#if defined(MEASURE)
    color_ = vec4(bright(asLight(texture(_MainTex, at).rgb)));
#elif defined(GET_USED)
    color_ = vec4(textureLod(_MainTex, vec2(0.5), 20.0).rgb, share);
#else
    float place = clamp(texture(used, vec2(0.5)).r, 0.0, 1.0) * 14.999;
    float factor = mix(factors[int(place)].x, factors[int(place) + 1].x, fract(place));
    color_ = vec4(asColour(asLight(texture(_MainTex, at).rgb) * factor), 1.0);
#endif
})";

const ShaderKind toneShader("toneMapper", pictureVertex, toneFragment);

}

void ToneMapper::apply(Scenery& scenery, const TexturePointer& seen, RenderTarget* to,
                       const std::optional<ScissorBox>& part) {
    GraphicsDevice& device = scenery.device();
    if (!isAble) isAble = device.canDrawTo(PixelFormat::Rgba16F);
    if (!*isAble) return scenery.copy(seen, to, part);
    if (!measured)
        measured = device.target(device.texture(Texture::Settings{size, size, PixelFormat::Rgba16F, Filter::Mipmaps}));
    Material step;
    step.shader = "toneMapper";
    scenery.copy(seen, measured.get(), {}, &step, "MEASURE");
    measured->color()->buildMipmaps();

    const double now = scenery.world.time.game;
    const float passed = float(now - std::exchange(lastTime, now));
    // At speed 1.5 and 1/60 second this is about 0.025 of the way to the new mean. With nothing
    // stored yet it takes the mean whole.
    step.values.set("share", used ? 1 - exponential(-speed * passed) : 1.0f);
    // The share is written as alpha, so blending does the mixing in the texture itself.
    step.blend = used ? Blend::Normal : Blend::None;
    if (!used) used = device.target(device.texture(Texture::Settings{.format = PixelFormat::Rgba16F}));
    scenery.copy(measured->color(), used.get(), {}, &step, "GET_USED");

    step.blend = Blend::None;
    step.values.set("used", used->color());
    auto& factors = step.values.array("factors");
    // Samples at 0, 1/15 up to 1. The shader multiplies by 14.999, so the second of its two
    // neighbours is 15 at most.
    for (int i = 0; i < 16; ++i) factors.push_back(Vec4(curve.at(float(i) / 15)));
    scenery.copy(seen, to, part, &step);
}
}
