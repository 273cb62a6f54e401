/*
 * Puts a shader or a tone mapper between the course's cameras and the window. By its two switches,
 * lookThrough() sets or clears both on the cameras that show the course. The tone mapper runs from
 * a callback that holds this object, so before the object goes, its switch must be off and
 * lookThrough() called once more.
 */
#include "presentation/rendering/PictureTrial.h"

#include "engine/picture/SceneShader.h"

namespace Game {

namespace {

// Effects follow each other as they stand here: B4 comes first because it reads the texture anew
// and would bring colours back after B0. Its weights, 0.2 and eight times 0.1, make 1, as do those
// in each row of B1 and B2, so white stays white. The amounts of work add up, to 248 looks with
// all five on; the place of each look hangs on the last light, so none can be done ahead.
constexpr std::string_view trialFragment = R"(
in vec2 at;
out vec4 color_;
vec3 seen(vec2 place) { return asLight(texture(_MainTex, place).rgb); }
void main() {
    vec3 light = seen(at);
#ifdef B4
    vec2 apart = 2.5 / vec2(textureSize(_MainTex, 0));
    light *= 0.2;
    for (int i = 0; i < 8; ++i) light += 0.1 * seen(at + apart * vec2(cos(float(i) * 0.785), sin(float(i) * 0.785)));
#endif
#ifdef B0
    light = vec3(bright(light));
#endif
#ifdef B1
    light = vec3(vec2(dot(light.rg, vec2(0.293, 0.707))), light.b + 0.022 * (light.g - light.r));
#endif
#ifdef B2
    light = vec3(dot(light, vec3(1.256, -0.077, -0.179)), dot(light, vec3(-0.078, 0.931, 0.147)), dot(light, vec3(0.005, 0.691, 0.304)));
#endif
#ifdef B3
    light = 0.25 + 0.55 * light;
#endif
    int work = 0;
#ifdef STRESS0
    work += 8;
#endif
#ifdef STRESS1
    work += 16;
#endif
#ifdef STRESS2
    work += 32;
#endif
#ifdef STRESS3
    work += 64;
#endif
#ifdef STRESS4
    work += 128;
#endif
    for (int i = 0; i < work; ++i) light = mix(light, seen(at + 1e-5 * light.xy), 1e-4);  // each waits for the last
    color_ = vec4(asColour(light), 1.0);
})";
const ShaderKind trialShader("trial", pictureVertex, trialFragment);

}

std::string PictureTrial::meaningOf(std::string_view keyword) {
    static constexpr std::pair<std::string_view, std::string_view> all[] = {
        {"B0", "without colours"},
        {"B1", "as seen by those who can't tell red from green"},
        {"B2", "as seen by those who can't tell blue from green"},
        {"B3", "on a screen in the sun"},
        {"B4", "as seen without glasses"},
        {"STRESS0", "8 more looks at each point"},
        {"STRESS1", "16 more looks at each point"},
        {"STRESS2", "32 more looks at each point"},
        {"STRESS3", "64 more looks at each point"},
        {"STRESS4", "128 more looks at each point"}};
    const auto* found = std::ranges::find(all, keyword, &std::pair<std::string_view, std::string_view>::first);
    return found == std::end(all) ? "" : std::string(found->second);
}

void PictureTrial::lookThrough(Scenery& scenery) {
    if (!material) {
        auto made = std::make_shared<Material>();
        made->shader = "trial";
        material = std::move(made);
    }
    for (Camera* camera : scenery.cameras) {
        // Cameras that draw into a target of their own or without the sky are left as they are.
        if (camera->target() || camera->background != Scenery::Background::Sky) continue;
        camera->effect = obeysKeywords ? material : nullptr;
        if (!mapsTones) {
            camera->develop = nullptr;
        } else if (!camera->develop) {
            // Only when a camera gets its callback, not at each picture: what the eyes have got
            // used to must last from one to the next.
            toneMapper.forget();
            camera->develop = [this, &scenery](const TexturePointer& seen, RenderTarget* target, const auto& part) {
                toneMapper.apply(scenery, seen, target, part);
            };
        }
    }
}

}
