#pragma once
#include "engine/picture/Material.h"
#include "engine/picture/Scenery.h"
#include "engine/world/Component.h"

namespace engine {

// Looks along its node's z axis. While it is active it draws in each frame: into its texture when it has one, else onto
// the screen, the lowest `depth` first. A camera that is not active still draws when it is told to.
class Camera : public Component {
public:
    ~Camera() override { withdraw(); }

    float field = 60;  // upright angle of view, degrees
    float near = 0.3f, far = 9000;
    bool isFlat = false;  // parallel lines stay parallel
    float flatSize = 10;  // half the height of a flat view, feet
    int depth = 0;
    LayerMask layers = allLayers;
    Scenery::Background background = Scenery::Background::Sky;
    Color color{0, 0, 0, 1};
    // The part of the screen or texture that it draws to, from the bottom left, in shares of it.
    Vec2 viewFrom{0, 0}, viewSize{1, 1};

    // Everything is drawn with this material instead of its own: the shape of a flag for its shade.
    MaterialPointer replacement;
    // What the camera saw goes through this material's shader, as "_MainTex", before it is shown. See ShaderKind
    // "picture".
    MaterialPointer effect;
    // Or through this, which lays it over that part of the target itself, in as many steps as it takes.
    std::function<void(const TexturePointer& seen, RenderTarget* target, const std::optional<ScissorBox>& part)>
        develop;

    const RenderTargetPointer& target() const { return texture; }
    void setTarget(RenderTargetPointer target) { texture = std::move(target); }

    View view() const;  // as it looks now
    void render();      // now
    // The lowest camera of the screen, in most worlds the only one.
    static Camera* main();

    // Pixels of the screen or texture, from the bottom left; z is the distance ahead.
    Vec3 toScreen(const Vec3& worldPoint) const;
    Vec3 toWorld(const Vec3& screenPoint) const;
    Ray ray(const Vec2& screenPoint) const;

    static void describe(Fields<Camera>& f);

protected:
    void enabled() override;
    void disabled() override { withdraw(); }

private:
    void withdraw();
    Vec2 pixels() const;  // of the whole screen or texture
    RenderTargetPointer texture;
    Scenery* scenery = nullptr;
};

// The sun: it shines along its node's z axis, on everything. The last one that became active counts.
class Light final : public Component {
public:
    static void describe(Fields<Light>&) {}

private:
    void enabled() override { lateUpdate(); }
    void lateUpdate() override;
};

}
