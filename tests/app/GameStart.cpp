/*
 * Runs a whole game against a server in the same process, with a manual clock and no threads.
 * StartServer hands sockets and requests on to a GameServer, notes some of what is asked for, and
 * can replace that server while its folders stay. GameStart builds the world and its link to the
 * server; after begin() a test moves it on with runUntil() and the methods built on it, which look
 * at the layers between frames. playsTheHole() chains the way from the menu through practice to a
 * hole.
 */
#include "GameStart.h"

#include "../HoleFiles.h"
#include "../ShortSounds.h"  // beside this folder: tools use it too
#include "../account/SkipTutorial.h"
#include "app/BootFlowManager.h"
#include "engine/files/Preferences.h"
#include "net/services/BuildSettings.h"
#include "physics/course/CourseManager.h"
#include "ui/views/FlowManager.h"

using namespace Game;
namespace fs = std::filesystem;

StartServer::StartServer(Players players) : players(players) {
    addHole("heron", 4);
    restart();
}
void StartServer::addHole(std::string_view course, int number) {
    for (auto& path : filesOfHole(course, number)) made.write(path, *Folder("build/content").read(path));
}
// The new server gets the same folders, so it finds what the old one stored there.
void StartServer::restart() {
    server.reset();  // it has its folder for itself
    server = std::make_shared<GameServer>(GameServer::Settings{.folder = disk.part<DataFolder>().inside("server"),
                                                               .made = made.at(""),
                                                               .bundles = disk.part<DataFolder>().at("bundles")});
    if (players == Players::KnowTheGame) skipTutorial(*server);
}
void StartServer::step(Instant now) { server->step(now); }
void StartServer::opened(Client& client, const SocketRequest& handshake) { server->opened(client, handshake); }
void StartServer::received(Client& client, std::string text) { server->received(client, std::move(text)); }
void StartServer::closed(Client& client) { server->closed(client); }
void StartServer::request(const HttpRequest& request, std::function<void(Reply)> answer) {
    if (request.url.starts_with("/content/")) asked.push_back(request.url);
    if (request.url.starts_with("/released/")) ++timesAskedForNews;
    // The answer has to come before this call returns, since the lambda holds request and answer
    // by reference.
    server->request(request, [&](Reply reply) {
        // The exchange empties breaksAfter, so a value set once applies to a single course reply.
        if (request.url.find("/courses/") != std::string::npos) reply.breaksAfter = std::exchange(breaksAfter, {});
        answer(std::move(reply));
    });
}
std::vector<std::string> StartServer::holesAsked() {
    std::vector<std::string> names;
    // Empties the list, so each call tells of the holes asked for since the last one.
    for (auto& url : std::exchange(asked, {}))
        if (url.find("heron") != url.npos) names.push_back(url.substr(url.rfind('/') + 1, 8));
    return names;
}

// Sounds and the tutorial's hole come with the game, unlike the holes that are made beside them.
static fs::path madeForTheGame(const fs::path& data) {
    // Absolute, because a relative link target would be looked up from the folder of the link.
    const fs::path made = fs::absolute("build/content"), folder = data / "with-the-game";
    // A second start on the same data finds the links in place; making them again would throw.
    if (fs::exists(folder)) return folder;
    fs::create_directories(folder);
    fs::create_directory_symlink(made / "sounds", folder / "sounds");
    for (auto& path : filesOfHole("whisper", 3)) {
        fs::create_directories((folder / path).parent_path());
        fs::create_symlink(made / path, folder / path);
    }
    return folder;
}

GameStart::GameStart(Peer& server, const fs::path& data, std::shared_ptr<Device> device)
    : own(World::Settings{.clock = std::make_shared<ManualClock>(),
                          .dataFolder = data,
                          .contentFolders = {shortSounds(data / "short-sounds"), "content", madeForTheGame(data)},
                          .device = std::move(device),
                          .usesThreads = false}),
      world(*own),
      link(std::make_shared<LocalLink>(world, server)) {
    world.part<Network>().use(link);
    world.part<BuildSettings>().useServer("http://server");
    // Heron 4 is the hole that StartServer adds.
    world.part<Preferences>().set("lastPlayedHole", "heron/3");  // the fourth one comes next
}
void GameStart::begin() { BootFlowManager::loadBootScene(world); }

bool GameStart::runUntil(const std::function<bool()>& isTrue, float atMost) {
    // The condition is tested before each frame and once more after the loop. One that holds at
    // once costs no frame, but it is called twice with no frame between, and the second call gives
    // the result.
    for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) world.frame();
    return isTrue();
}
void GameStart::run(float seconds) {
    runUntil([] { return false; }, seconds);
}

UIView* GameStart::shown(LayerType type) const {
    auto* interface = UIManager::instance();
    auto* view = interface ? interface->getUILayer(type)->getCurrentView() : nullptr;
    // Null stands for no interface, no view, or a view that is still coming in, so a test that
    // waits for a layer also waits until it has finished showing.
    return view && view->doneShowing ? view : nullptr;
}
bool GameStart::isFree() const {
    auto* locks = InputLockManager::instance();
    return locks && !locks->isLocked() && !shown(LayerType::Notification);
}
bool GameStart::isInMenu() const {
    auto* menu = shown(LayerType::Screen);
    return menu && menu->path == mainMenuScreen && isFree();
}
bool GameStart::reachesTheMenu() {
    return runUntil([this] { return isInMenu(); });
}

Button* GameStart::button(LayerType layer, std::string_view name) const {
    if (auto* view = shown(layer))
        for (auto* button : view->node().findAllBelow<Button>())
            if (button->node().name() == name) return button;
    return nullptr;
}
bool GameStart::press(LayerType layer, std::string_view name) {
    Button* found = button(layer, name);
    if (found) found->click();
    // Tells that the button was there, not that the click had an effect.
    return found;
}
// The second press is part of the condition, since its button may turn up only some frames after
// the first press.
bool GameStart::practises() {
    return press(LayerType::Screen, "playButton") &&
           runUntil([this] { return isFree() && press(LayerType::Screen, "practiceButton"); });
}
bool GameStart::playsTheHole() {
    return reachesTheMenu() && practises() && runUntil([this] { return isPlaying(); }) &&
           CourseManager::instance()->CurrentHole;
}
