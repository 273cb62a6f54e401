#include "engine/interface/Canvas.h"
#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"
#include "engine/world/World.h"

// Shows a small scene as a picture in the interface, seen by a camera in the scene. The scene is written inside the
// picture and moves out into the world, to the place that it names.
namespace Game {

using namespace engine;

namespace {

class ScenePicture final : public Picture {
public:
    Ref<Node> scene;
    Ref<Camera> eye;

    static void describe(Fields<ScenePicture>& f) {
        f.inherit<Picture>();
        f("scene", &ScenePicture::scene);
        f("eye", &ScenePicture::eye);
    }

private:
    void created() override {
        Picture::created();
        eye->setEnabled(false);  // without a picture of its own it would draw to the screen
        scene->setParent(nullptr);
    }
    void enabled() override {
        Picture::enabled();
        if (scene) scene->setActive(true);
    }
    void disabled() override {
        if (scene) scene->setActive(false);
        Picture::disabled();
    }
    void destroyed() override {
        if (scene) scene->destroy();
    }

    void update() override {
        Canvas* canvas = element().canvas();
        auto& graphics = world().part<Graphics>();
        if (!canvas || !eye || !graphics.hasDevice()) return;
        const Rect own = element().worldRect(), screen = Element::of(canvas->node())->worldRect();
        const bool isSeen = own.width() > 0 && own.max.y > screen.min.y && own.min.y < screen.max.y;
        if (isSeen) {
            const Vec2 size = glm::max(element().extent() * canvas->pixelsPerUnit() + 0.5f, Vec2(1));
            const int width = int(size.x), height = int(size.y);
            if (!eye->target() || eye->target()->width() != width || eye->target()->height() != height) {
                eye->setTarget(graphics.device().smoothTarget(width, height));
                setSprite(Pictures::fromTexture(eye->target()->color(), true));
            }
            changed();
        }
        eye->setEnabled(isSeen);
    }
};
const ComponentClass<ScenePicture> scenePictureClass("ScenePicture");

}

}
