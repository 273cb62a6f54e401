/*
 * Each folder under the content's GolfBalls blueprints names a ball, which is loaded into one
 * shared world, drawn alone on clear ground, read back and written as ball.png under the same
 * name. Its smoothed edge pixels come back darkened, so the picture goes through unmix before it
 * is saved.
 */
#include "Balls.h"

#include <filesystem>

#include "engine/blueprint/Blueprint.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/Scenery.h"

using namespace engine;

namespace {

// Smooth edges were mixed with the clear ground behind them.
void unmix(Image& image) {
    // Over clear black, a half covered pixel holds only half its colour. Dividing by alpha gives
    // it back: 100 at alpha 128 becomes 199. Alpha 0 would divide by zero, and 255 needs no
    // change.
    for (std::size_t i = 0; i < image.pixels.size(); i += 4)
        if (const int alpha = image.pixels[i + 3]; alpha > 0 && alpha < 255)
            for (std::size_t part = i; part < i + 3; ++part)
                image.pixels[part] = std::uint8_t(std::min(255, image.pixels[part] * 255 / alpha));
}

}

int renderBalls(const std::string& content) {
    constexpr int side = 192;
    constexpr float distance = 6, field = 9.9f;  // feet and degrees: it fills the picture but for its soft edge
    World world;
    World::Scope scope(world);
    world.part<Graphics>().use(std::make_shared<GraphicsDevice>(
        GraphicsDevice::Settings{.width = side, .height = side, .window = GraphicsDevice::Settings::Window::Hidden}));
    world.part<Scenery>().atmosphere.sun = normalized(Vec3(-0.5f, 0.7f, -0.8f));  // as all of the interface is lit
    for (auto& folder : std::filesystem::directory_iterator(content + "/blueprints/Blueprints/GolfBalls")) {
        const std::string id = folder.path().filename().string();
        Node& ball = Blueprint::load(world, "GolfBalls/" + id + "/ball")->instantiate();
        const auto picture = world.part<Scenery>().device().smoothTarget(side, side);
        const Vec3 eye = normalized(Vec3(-0.1f, 0.35f, -1)) * distance;
        View view = View::perspective(eye, lookRotation(-eye, up), field, side, side);
        // Only this node is drawn, so it has to live until the picture is taken.
        view.root = &ball;
        world.part<Scenery>().draw(view, picture.get(), Scenery::Background::Color, Color{0, 0, 0, 0});
        Image image = picture->read();
        unmix(image);
        const auto target = std::filesystem::path(content) / "pictures/Blueprints/GolfBalls" / id / "Images";
        std::filesystem::create_directories(target);
        writePng(target / "ball.png", image);
        // The balls share one world, so each is destroyed before the next is loaded.
        ball.destroy();
        world.frame();
    }
    return 0;
}
