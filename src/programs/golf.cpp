// The game.
//     golf [--player NAME]    who has data of his own beside this machine's player
//          [--screen PATH]    begins there: see ui/views/ViewExample.h
//          [--link URL]       as if the player had tapped it outside: "golf://store/coins"
//          [--tester]         with the testers' menu
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "debug/DebugButtons.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/DesktopDevice.h"
#include "engine/device/PictureGallery.h"
#include "engine/interface/Pictures.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/WindowLoop.h"
#include "engine/random/SystemRandom.h"
#include "engine/text/FallbackFonts.h"
#include "menu/DeepLinkingService.h"
#include "net/services/BuildSettings.h"
#include "ui/views/ViewExample.h"

using namespace engine;

static constexpr auto longestStart = std::chrono::minutes(1);

// Without a display: plays until there is something to see.
static void writePicture(World& world, const std::string& file) {
    const float frameTime = 1 / 60.0f, fading = 0.5f;
    auto play = [&world, frameTime] {
        world.part<Graphics>().device().clear({0, 0, 0, 1});
        world.frame(frameTime);
        std::this_thread::sleep_for(std::chrono::duration<float>(frameTime));
    };
    const auto begin = std::chrono::steady_clock::now();
    while (!Game::StartupManager::gameReady()) {
        play();
        if (std::chrono::steady_clock::now() - begin > longestStart)
            throw std::runtime_error("The game has not started within a minute. Does its server run?");
    }
    for (float time = 0; time < fading; time += frameTime) play();
    writePng(file, world.part<Graphics>().device().read());
    std::printf("There is no display here. The picture is in %s instead.\n", file.c_str());
}

int main(int argc, char** argv) {
    std::string name = "golf", title = "Golf", screen, link;
    bool isTester = false;
    for (int i = 1; i < argc; i += 2) {
        const std::string option = argv[i], value = i + 1 < argc ? argv[i + 1] : "";
        if (option == "--tester") {
            isTester = true, --i;
            continue;
        }
        if (option == "--player" && !value.empty() && value.find('/') == value.npos)
            name += "-" + value, title += " (" + value + ")";
        else if (option == "--screen" && !value.empty())
            screen = value;
        else if (option == "--link" && !value.empty())
            link = value;
        else
            return std::fprintf(stderr, "golf [--player NAME] [--screen PATH] [--link URL] [--tester]\n"), 1;
    }
    try {
        World::Settings settings;
        settings.device = std::make_shared<DesktopDevice>();
        settings.dataFolder = DesktopDevice::dataFolder(name);
        settings.seed = SystemRandom()();
        World world(settings);
        World::Scope scope(world);
        world.part<Pictures>().areReadBesideFrames = true;
        world.part<PictureGallery>().choose = [&] { return choosePictureOnDesktop(world, title); };
        openFallbackFontsBesideFrames(world);
        if (const char* server = std::getenv("GOLF_SERVER"))
            world.part<Game::BuildSettings>().useServer(server);  // from ./play
        world.part<Game::DebugButtons>().areOn = isTester;
        if (!screen.empty()) {
            Blueprint::load(world, screen);  // tells its mistakes before the game starts
            world.part<Game::FirstView>().path = screen;
        }
        if (!link.empty()) Game::DeepLinkingService::setDeepLinkMaybeWayTooEarly(link);
        using Window = GraphicsDevice::Settings::Window;
        const bool hasDisplay = GraphicsDevice::hasDisplay();
        world.part<Graphics>().use(std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
            .width = 540, .height = 960, .title = title, .window = hasDisplay ? Window::Shown : Window::Hidden}));
        Game::BootFlowManager::loadBootScene(world);
        if (hasDisplay)
            runInWindow(world);
        else
            writePicture(world, name + ".png");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
