#include "camera/flight/MiniGolfTransparency.h"

#include "engine/physics/PhysicsScene.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

static const ComponentClass<MiniGolfTransparentObject> miniGolfTransparentObject("MiniGolfTransparentObject");

void MiniGolfTransparentObject::update() {
    constexpr float seeThrough = 0.3f, patience = 0.1f, perSecond = 10;  // opacity; seconds; of opacity
    const float wanted = sinceAsked <= patience ? seeThrough : 1, most = perSecond * world().time.delta;
    sinceAsked += world().time.delta;  // only now: a single slow frame may be longer than the patience
    if (opacity != wanted) showWith(opacity + glm::clamp(wanted - opacity, -most, most));
}

// The hole names the form of their shader that things have while one sees through them. They keep it: what is opaque
// looks the same in it.
static void takeShaders(Renderer& renderer, const Ref<MiniGameHoleManager>& hole) {
    for (std::size_t part = 0; hole && part < renderer.materialCount(); ++part) {
        Material& material = renderer.ownMaterial(part);
        const bool isGround = material.shader.find("terrain") != std::string::npos;
        const std::string& form = isGround ? hole->transparentShaderTerrain : hole->transparentShaderObject;
        if (!form.empty()) material.enable(form);
    }
}

// Once an object is opaque again, it is drawn as before: what is see-through costs more and is sorted by distance.
void MiniGolfTransparentObject::showWith(float newOpacity) {
    auto* renderer = node().get<Renderer>();
    if (renderer && opacity >= 1) takeShaders(*renderer, world().part<CurrentMiniGame>().holeManager);
    opacity = newOpacity;
    for (std::size_t part = 0; renderer && part < renderer->materialCount(); ++part) {
        Material& material = renderer->ownMaterial(part);
        Color color = material.color();
        color.a = opacity;
        material.setColor("color", color);
        const bool isWhole = opacity >= 1;
        material.blend = isWhole ? Blend::None : Blend::Normal;
        material.queue = isWhole ? engine::Queue::solid : engine::Queue::transparent;
        material.writesDepth = isWhole;
    }
}

void MiniGolfCameraTransparencyChecker::lateUpdate() {
    constexpr float radius = 1;  // feet around the line of sight
    if (!ball) return;
    const Vec3 eye = node().position(), way = ball->position() - eye;
    const int steps = std::max(int(glm::length(way) / radius), 1);
    const LayerMask layer = layerMask({GolfGameLayers::LAYER_TRANSPARENT_OBJECT});
    auto& scene = world().part<PhysicsScene>();
    for (int i = 0; i < steps; ++i)
        for (const Collider* found : scene.overlapping(eye + way * (float(i) / float(steps)), radius, layer))
            if (auto* collider = dynamic_cast<Component*>(found->owner.get()))
                if (auto* object = collider->node().get<MiniGolfTransparentObject>()) object->hide();
}

}
