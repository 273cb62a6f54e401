// The game's program.
//     golf [--player NAME]    a player with data of their own, apart from this machine's usual player
//          [--screen PATH]    begins there: see ui/views/ViewExample.h
//          [--link URL]       as if the player had tapped it outside: "golf://store/coins"
//          [--tester]         with the testers' menu
//          [--verbose]        logs to the terminal rather than to golf.log beside the player's data
#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <thread>

#include "app/BootFlowManager.h"
#include "app/UnattendedStart.h"
#include "debug/DebugButtons.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/DesktopDevice.h"
#include "engine/device/PlayersFiles.h"
#include "engine/files/Folder.h"
#include "engine/interface/Pictures.h"
#include "engine/log/ContentMistake.h"
#include "engine/log/CrashLog.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/WindowLoop.h"
#include "engine/random/Random.h"
#include "engine/sound/SoundDevice.h"
#include "engine/text/Font.h"
#include "features/social/SocialUserServiceApi.h"
#include "menu/DeepLinkingService.h"
#include "net/services/BuildSettings.h"
#include "ui/views/ViewExample.h"

using namespace engine;

static constexpr auto longestStart = std::chrono::minutes(1);

// A view that was asked for and can't be opened ends the game.
static void tellUnlessOpened(World& world) {
    const auto& first = world.part<Game::FirstView>();
    if (first.opened && first.opened->isRejected())
        throw std::runtime_error(first.path + " can't be opened: " + first.opened->failure().message());
}

// Works without a display: it runs the game until there is something to see, and writes a picture of that.
static void writePicture(World& world, const std::string& file) {
    const float frameTime = 1 / 60.0f, fading = 0.5f;
    auto play = [&world, frameTime] {
        world.part<Graphics>().device().clear({0, 0, 0, 1});
        world.frame(frameTime);
        tellUnlessOpened(world);
        if (Device::current().wantsToQuit()) throw std::runtime_error("The game can't start.");
        std::this_thread::sleep_for(std::chrono::duration<float>(frameTime));
    };
    const auto begin = std::chrono::steady_clock::now();
    using State = Game::UnattendedStart::State;
    Game::UnattendedStart start;
    State state;
    while ((state = start.look()) == State::UnderWay) {
        play();
        if (std::chrono::steady_clock::now() - begin > longestStart)
            throw std::runtime_error("The game has not started within a minute. Does its server run?");
    }
    for (float time = 0; time < fading; time += frameTime) play();
    writePng(file, world.part<Graphics>().device().read());
    if (state == State::Waiting)
        throw std::runtime_error("The start waits for the player to answer what " + file + " shows.");
    std::printf("There is no display here. The picture is in %s instead.\n", file.c_str());
}

// Writes the game's log, and the complaints of its libraries, to a file. The terminal belongs to the player. The log
// before is kept: who looks for what a crash has left has often started the game again.
static bool logToFile(const std::filesystem::path& file) {
    std::error_code isFirst;
    std::filesystem::rename(file, file.parent_path() / "golf-before.log", isFirst);
    const int opened = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND, 0600);
    if (opened < 0) return false;  // disk full or read-only: the log stays on the terminal
    dup2(opened, STDERR_FILENO);
    close(opened);
    return true;
}

static int otherPlayersOfThisMachine(const std::filesystem::path& own) {
    int others = 0;
    for (const auto& folder : std::filesystem::directory_iterator(own.parent_path()))
        others += folder.path() != own && folder.path().filename().string().starts_with("golf") &&
                  FolderLock(folder.path(), FolderLock::Others::HearSo).isHeldByAnother();
    return others;
}

// Who misspells their name becomes a new player, and would take their progress for lost.
static void tellNewcomerOfOthers(const std::filesystem::path& own) {
    std::set<std::string> others;
    std::error_code isMissing;
    for (const auto& folder : std::filesystem::directory_iterator(own.parent_path(), isMissing)) {
        const std::string name = folder.path().filename();
        if (name == "golf") others.insert("    ./play\n");
        if (name.starts_with("golf-")) others.insert("    ./play --player \"" + name.substr(5) + "\"\n");
    }
    if (!others.empty()) std::printf("A new player begins. These have played here before:\n");
    for (const std::string& other : others) std::printf("%s", other.c_str());
}

struct Wishes {  // of the command line
    std::string player, screen, link;
    bool isTester = false, isVerbose = false;
};

static std::optional<Wishes> wishesIn(int argc, char** argv) {  // none if it makes no sense
    Wishes wishes;
    for (int i = 1; i < argc; ++i) {
        const std::string_view option = argv[i];
        if (option == "--tester") {
            wishes.isTester = true;
        } else if (option == "--verbose") {
            wishes.isVerbose = true;
        } else {
            const std::string value = i + 1 < argc ? argv[++i] : "";
            if (option == "--player" && value.find('/') == value.npos)
                wishes.player = value;
            else if (option == "--screen")
                wishes.screen = value;
            else if (option == "--link")
                wishes.link = value;
            else
                return std::nullopt;
            if (value.empty()) return std::nullopt;
        }
    }
    return wishes;
}

// What the start looks at.
static void arrange(World& world, const Wishes& wishes, const std::string& title) {
    world.part<Blueprints>().leavesOutMistakes = true;
    world.part<Pictures>().areReadBesideFrames = true;
    world.part<PictureGallery>().choose = [&world, title] { return choosePictureOnDesktop(world, title); };
    openFallbackFontsBesideFrames(world);
    if (const char* server = std::getenv("GOLF_SERVER"))
        world.part<Game::BuildSettings>().useServer(server);  // set by ./play
    world.part<Game::FirstName>().name = wishes.player;
    world.part<Game::DebugButtons>().areOn = wishes.isTester;
    if (wishes.isTester) world.part<Game::BuildSettings>().packageId = Game::testersPackage;
    if (!wishes.screen.empty()) {
        Blueprint::load(world, wishes.screen);  // reports its mistakes before the game starts
        world.part<Game::FirstView>().path = wishes.screen;
    }
    if (!wishes.link.empty()) Game::DeepLinkingService::setDeepLinkMaybeWayTooEarly(wishes.link);
}

static WindowEnd play(const Wishes& wishes) {
    const bool isUsualPlayer = wishes.player.empty();
    const std::string name = isUsualPlayer ? "golf" : "golf-" + wishes.player,
                      title = isUsualPlayer ? "Golf" : "Golf (" + wishes.player + ")";
    World::Settings settings;
    settings.device = std::make_shared<DesktopDevice>();
    settings.dataFolder = DesktopDevice::dataFolder(name);
    settings.seed = SystemRandom()();
    if (!std::filesystem::exists(settings.dataFolder)) tellNewcomerOfOthers(settings.dataFolder);
    std::filesystem::create_directories(settings.dataFolder);
    const FolderLock lock(settings.dataFolder, FolderLock::Others::HearSo);
    if (lock.isHeldByAnother())
        throw std::runtime_error(title +
                                 " is open already. A second player joins with\n"
                                 "    ./play --player NAME");
    const std::filesystem::path log = settings.dataFolder / "golf.log";
    const bool hasLogFile = !wishes.isVerbose && logToFile(log);
    if (hasLogFile) showContentMistakes();
    logCrashes();
    World world(settings);
    World::Scope scope(world);
    arrange(world, wishes, title);
    using Window = GraphicsDevice::Settings::Window;
    world.part<Graphics>().use(std::make_shared<GraphicsDevice>(
        GraphicsDevice::Settings{.width = 540, .height = 960, .title = title, .window = Window::Shown}));
    Game::BootFlowManager::loadBootScene(world);
    if (!GraphicsDevice::hasDisplay()) {
        writePicture(world, name + ".png");
        return WindowEnd::Closed;
    }
    if (hasLogFile)
        std::printf("The game runs. To end it, close its window or press Ctrl+C here. It logs to %s.\n", log.c_str());
    setenv("ALSOFT_CONF", "content/speakers.conf", 0);
    if (!world.part<SoundDevice>().open(SoundDevice::Output::Speakers))
        std::printf("No sound device: playing without sound.\n");
    std::fflush(stdout);
    const WindowEnd end = runInWindow(world, otherPlayersOfThisMachine(settings.dataFolder));
    tellUnlessOpened(world);
    return end;
}

int main(int argc, char** argv) {
    const auto wishes = wishesIn(argc, argv);
    if (!wishes) {
        std::fprintf(stderr, "golf [--player NAME] [--screen PATH] [--link URL] [--tester] [--verbose]\n");
        return 1;
    }
    try {
        if (play(*wishes) == WindowEnd::Closed) return 0;
    } catch (const std::exception& error) {
        std::printf("%s\n", error.what());
        return 1;
    }
    std::printf("The graphics card has failed. The game starts anew.\n");
    std::fflush(stdout);
    execv("/proc/self/exe", argv);
    return 1;
}
