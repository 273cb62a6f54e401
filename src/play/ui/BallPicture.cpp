/*
 * Sizes the interface's picture of the ball to match the real one and renders the ball alone, on a
 * transparent ground, into a texture for it. The size is set before the graphics device is asked
 * for, so a finger finds the picture at the right size even where nothing can be drawn.
 */
#include "play/ui/BallPicture.h"

#include "engine/math/Functions.h"
#include "physics/ball/Ball.h"
#include "play/ui/ScreenPlaces.h"

namespace Game {

static const ComponentClass<BallPicture> ballPictureClass("BallPicture");

static constexpr float margin = 1.06f;  // of the picture around the ball, for its soft edge

void BallPicture::show(const Ball& ball, const Camera& camera) {
    const auto* mesh = ball.node().findBelow<MeshRenderer>();
    const Canvas* canvas = element().canvas();
    if (!mesh || !canvas) return;
    const Vec3 middle = mesh->node().position(), eye = camera.node().position();
    const float radius = mesh->node().localScale().x / 2 * margin, distance = glm::distance(eye, middle);
    // Closer than this the view would open too wide. At the limit radius / distance is 0.5, whose
    // arcsine is 30 degrees, so the angle stays below 60.
    if (distance <= radius * 2) return;
    const float side = std::max(2 * radius * unitsPerFoot(*canvas, camera, middle), least);
    element().setSize({Extent::fixed(side), Extent::fixed(side)});

    auto& graphics = world().part<Graphics>();
    if (!graphics.hasDevice()) return;
    GraphicsDevice& device = graphics.device();
    // Rounded to the nearest pixel: 50.3 units at 2 pixels each are 100.6, so 101. A tiny ball
    // still gets 8.
    const int pixels = std::max(8, int(side * canvas->pixelsPerUnit() + 0.5f));
    const auto target = device.smoothTarget(pixels, pixels);
    View view = View::perspective(eye, lookRotation(middle - eye, up), 2 * arcSine(radius / distance) * toDegrees,
                                  pixels, pixels, distance / 2);
    view.root = &ball.node();
    // The drawing changes the device's target, so the former one is put back for whatever is drawn
    // next.
    RenderTarget* before = device.target();
    world().part<Scenery>().draw(view, target.get(), Scenery::Background::Color, Color{0, 0, 0, 0});
    device.drawTo(before);
    setSprite(world().part<Pictures>().fromTexture(target->color(), true));
}

}
