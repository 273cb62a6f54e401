// The game. Until it can be played, it shows a hole from the tee.
#include <cstdio>
#include <cstdlib>
#include <random>

#include "engine/device/DesktopDevice.h"
#include "engine/picture/WindowLoop.h"
#include "net/services/BuildSettings.h"
#include "presentation/course/HoleShowcase.h"

int main() {
    using namespace engine;
    try {
        World::Settings settings;
        settings.device = std::make_shared<DesktopDevice>();
        settings.dataFolder = DesktopDevice::dataFolder("golf");
        settings.seed = std::random_device()();
        World world(settings);
        World::Scope scope(world);
        if (const char* server = std::getenv("GOLF_SERVER")) world.part<Game::BuildSettings>().useServer(server);  // from ./play
        const bool hasDisplay = GraphicsDevice::hasDisplay();
        if (hasDisplay) {
            GraphicsDevice::Settings window{.width = 540, .height = 960, .title = "Golf", .window = GraphicsDevice::Settings::Window::Shown};
            world.part<Graphics>().use(std::make_shared<GraphicsDevice>(window));
        }
        Game::HoleShowcase hole("courses/heron/hole-04");
        hole.look(Game::HoleShowcase::Look::tee);
        if (hasDisplay) {
            runInWindow(world);
            return 0;
        }
        constexpr const char* file = "golf.png";
        writePng(file, hole.render(1080, 1920));
        std::printf("There is no display here. The picture is in %s instead.\n", file);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
