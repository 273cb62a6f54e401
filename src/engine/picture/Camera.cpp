/*
 * Enters active cameras in their world's Scenery, turns their settings into a View for drawing and
 * for converting points, and lets a light set the direction of the sun. A View knows just its own
 * rectangle, so points are shifted by the rectangle's corner on their way in and out.
 */
#include "engine/picture/Camera.h"

#include "engine/device/Device.h"
#include "engine/world/World.h"

namespace engine {

static const ComponentClass<Camera> camera("Camera");
static const ComponentClass<Light> light("Light");

void Camera::enabled() {
    scenery = &world().part<Scenery>();
    scenery->cameras.push_back(this);
}

void Camera::withdraw() {
    // Runs when the camera is disabled and again when it is destroyed. The exchange leaves null
    // behind, so the second call does nothing.
    if (scenery) std::erase(std::exchange(scenery, nullptr)->cameras, this);
}

Camera* Camera::main() {
    Camera* lowest = nullptr;
    // Of equal depths the first in the list wins. The result is null when no active camera draws
    // to the screen.
    for (Camera* camera : World::current().part<Scenery>().cameras)
        if (!camera->texture && (!lowest || camera->depth < lowest->depth)) lowest = camera;
    return lowest;
}

Vec2 Camera::pixels() const {
    if (texture) return {texture->width(), texture->height()};
    return world().part<Scenery>().screenSize();
}

View Camera::view() const {
    // At least one pixel each way, so that a tiny or empty rectangle still has a usable aspect.
    const Vec2 size = glm::max(pixels() * viewSize, Vec2(1));
    View view =
        isFlat ? View::flat(node().position(), node().rotation(), flatSize, int(size.x), int(size.y), near, far)
               : View::perspective(node().position(), node().rotation(), field, int(size.x), int(size.y), near, far);
    view.layers = layers;
    view.replacement = replacement.get();
    return view;
}

void Camera::render() { world().part<Scenery>().drawCamera(*this); }

Vec3 Camera::toScreen(const Vec3& worldPoint) const {
    // With viewFrom.x 0.5 on a screen 1920 wide, x 100 in the view becomes 1060.
    return view().toScreen(worldPoint) + Vec3(pixels() * viewFrom, 0);
}
Vec3 Camera::toWorld(const Vec3& screenPoint) const {
    return view().toWorld(screenPoint - Vec3(pixels() * viewFrom, 0));
}
Ray Camera::ray(const Vec2& screenPoint) const { return view().ray(screenPoint - pixels() * viewFrom); }

void Camera::describe(Fields<Camera>& f) {
    f.optional("field", &Camera::field);
    f.optional("near", &Camera::near);
    f.optional("far", &Camera::far);
    f.optional("isFlat", &Camera::isFlat);
    f.optional("flatSize", &Camera::flatSize);
    f.optional("depth", &Camera::depth);
    f.optional("layers", &Camera::layers);
    f.optional("background", &Camera::background);
    f.optional("color", &Camera::color);
}

void Light::lateUpdate() { world().part<Scenery>().atmosphere.sun = -node().forward(); }

}
