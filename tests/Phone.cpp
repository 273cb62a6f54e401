/*
 * Runs a whole game in a test, without threads and on a manual clock. The constructor picks a
 * server, starts a world as the game's process and waits for the menu. From then on time passes
 * only in frame(), which runs a frame of each phone at the table; the hands push input and then
 * let frames go by, and the eyes look at the interface or wait for it through runUntil().
 * Functions that reach services by a global instance need this phone's world in scope first, as
 * several phones share one thread.
 */
#include "Phone.h"

#include <iterator>
#include <sstream>

#include "HolesOnly.h"
#include "ShortSounds.h"
#include "account/AuthServiceApi.h"
#include "account/SkipTutorial.h"
#include "account/UserServiceApi.h"
#include "account/networks/GuestService.h"
#include "account/server/AccountPage.h"
#include "app/BootFlowManager.h"
#include "app/ReloadManager.h"
#include "app/UnattendedStart.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/TapPlace.h"
#include "engine/interface/TextField.h"
#include "net/services/BuildSettings.h"
#include "server/Testers.h"
#include "ui/views/UIManager.h"

namespace Game {

// Fills in what was left out, before the options become const. The default folder lies on the
// shelf and so goes away with the phone.
static Phone::Options completed(Phone::Options options, World& shelf) {
    if (options.folder.empty()) options.folder = shelf.part<DataFolder>().at("phone");
    if (!options.device) options.device = std::make_shared<Device>();
    return options;
}

// The phone has all content itself, so this server packs no holes: that would take a quarter of a start.
static std::shared_ptr<GameServer> serverWithoutDownloads(World& shelf) {
    const Folder& folder = shelf.part<DataFolder>();
    auto server = std::make_shared<GameServer>(
        GameServer::Settings{.made = holesOnly(folder), .bundles = folder.at("bundles").string()});
    letTestersIn(*server);
    return server;
}

// A server that is given comes first, then that of the other phone, then the own one. The own
// pointer is null in the first two cases, so it must not be read there.
static GameServer& serverFor(const Phone::Options& options, const std::shared_ptr<GameServer>& own) {
    if (options.server) return *options.server;
    return options.with ? options.with->server : *own;
}

// Members are made in the order of their declaration, not of this list. The server must be chosen
// before completed() moves the options away, and the world comes after the options, as
// startProcess() reads them. A second phone takes over the first one's time and table.
Phone::Phone(Options given)
    : ownServer(given.server || given.with ? nullptr : serverWithoutDownloads(shelf)),
      server(serverFor(given, ownServer)),
      way(server),
      options(completed(std::move(given), shelf)),
      table(options.with ? options.with->table : std::make_shared<std::vector<Phone*>>()),
      world(startProcess(options.with ? options.with->world.clock().utc() : ManualClock().utc())) {
    // Must be set before begin() connects, so that the player's progress is in place when the
    // first handshake goes through. A handshake that the server cannot identify changes nothing.
    if (options.player != Player::IsNew)
        way.comesIn = [this](const SocketRequest& handshake) {
            const auto id = server.identify(handshake.headers);
            if (id) (options.player == Player::HasLearned ? letLearn : letKnowTheGame)(server, *id);
        };
    // Joins the table before begin(), whose frames run only the phones listed there.
    table->push_back(this);
    begin();
}
Phone::~Phone() { std::erase(*table, this); }

// Builds the World in the storage of the optional. A later call builds the next one at the same
// address, which is why the reference `world` stays valid after a restart.
World& Phone::startProcess(Instant now) {
    return process.emplace(World::Settings{.clock = std::make_shared<ManualClock>(now),
                                           .dataFolder = options.folder,
                                           .contentFolders = {shortSounds(shelf.part<DataFolder>().at("sounds")),
                                                              "content", server.settings().made, "build/content"},
                                           .device = options.device,
                                           .usesThreads = false});
}
void Phone::begin() {
    World::Scope inHand(world);
    link = std::make_shared<LocalLink>(world, way);
    world.part<Network>().use(link);
    world.part<BuildSettings>().useServer("http://server");
    BootFlowManager::loadBootScene(world);
    if (options.device->network() != Device::Network::None) reachMenu();
}

// --- time

void Phone::frame() {
    // Goes over a copy of the table, so a phone that joins during a frame does not upset the loop.
    for (Phone* phone : std::vector(*table)) phone->world.frame();
}
// Looks before the first frame, so what is already true costs no time. Waiting is measured in this
// world's time, not the machine's, and other phones at the table move on as well.
bool Phone::runUntil(const std::function<bool()>& isTrue, double atMost) {
    World::Scope inHand(world);
    for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) frame();
    return isTrue();
}
void Phone::rest(double seconds) {
    runUntil([] { return false; }, seconds);
}
void Phone::reachMenu() {
    UnattendedStart start;
    EXPECT_TRUE(runUntil([&] { return start.look() == UnattendedStart::State::Over; }));
    rest();
}
void Phone::startAnew() {
    World::Scope inHand(world);
    // The reload waits for the next frame. Without a rest before reachMenu(), the old menu could
    // pass for the new one.
    ReloadManager::reloadNextFrame("a test");
    rest();
    reachMenu();
}
void Phone::killAndStart(Duration away) {
    namespace fs = std::filesystem;
    const fs::path kept = shelf.part<DataFolder>().at("kept");
    // Read now, because the clock goes away with the process.
    const Instant now = world.clock().utc() + away;
    fs::copy(options.folder, kept, fs::copy_options::recursive);  // what the process writes while it ends is too late
    // The link is down before anything is destroyed, so nothing that the ending world sends
    // reaches the server. Then the link goes, and after it the world on which it was made.
    link->weather().isDown = true;
    link->cutSockets();
    link.reset();
    process.reset();
    // The folder gets back the state copied above, and only then may the new process open it.
    fs::remove_all(options.folder);
    fs::rename(kept, options.folder);
    startProcess(now);
    begin();
}

// --- hands

void Phone::touch(InputKind kind, Vec2 place) {
    // A frame for each event, so that pressing and releasing are seen as two steps.
    world.part<Input>().push({.kind = kind, .pointer = 1, .position = place});
    frame();
}
void Phone::tap(const std::string& name, double thenRest) {
    World::Scope inHand(world);
    std::optional<Vec2> place;
    // Looks again after each frame, for up to 10 seconds, and keeps the place that it found. If
    // there is none, the assertion leaves this function and nothing is touched.
    ASSERT_TRUE(runUntil([&] { return (place = placeToTap(world, name)).has_value(); }, 10))
        << name << "; there is:" << allToTap(world);
    touch(InputKind::PointerDown, *place);
    touch(InputKind::PointerUp, *place);
    rest(thenRest);
}
void Phone::tapText(std::string_view file, std::string_view key) {
    World::Scope inHand(world);
    tap(translate(file, key));
}
void Phone::play(const std::string& mode, double thenRest) {
    tap("playButton");
    tap(mode, thenRest);
}
// Prefers a place that can be tapped, and otherwise takes the middle of an element with that name,
// so that things which are no buttons can be dragged too.
std::optional<Vec2> Phone::placeOf(const std::string& name) {
    if (auto place = placeToTap(world, name)) return place;
    for (const Element* element : world.findAll<Element>())
        if (const Canvas* canvas = element->canvas(); canvas && element->node().name() == name)
            return canvas->toPixels(element->worldRect().center());
    return {};
}
void Phone::drag(const std::string& name, Vec2 pixels) {
    constexpr int steps = 20;
    World::Scope inHand(world);
    std::optional<Vec2> place;
    ASSERT_TRUE(runUntil([&] { return (place = placeOf(name)).has_value(); }, 10)) << name;
    touch(InputKind::PointerDown, *place);
    // With pixels of {0, 200} the finger moves 10 at a time, and step 20 ends at the full 200,
    // where it is then lifted.
    for (int step = 1; step <= steps; ++step)
        touch(InputKind::PointerMove, *place + pixels * (float(step) / float(steps)));
    touch(InputKind::PointerUp, *place + pixels);
    rest();
}
void Phone::write(const std::string& field, const std::string& text) {
    tap(field);
    // The tap has put the field in use. Both keys only wait in the queue here; they come before
    // the letters, so the old text is gone when the new one arrives.
    for (Key key : {Key::SelectAll, Key::Backspace}) world.part<Input>().push({.kind = InputKind::KeyDown, .key = key});
    type(text);
}
void Phone::type(const std::string& text) {
    // Sends one event per code point, not per byte, so a letter of several bytes stays whole.
    for (char32_t letter : decodeUtf8(text))
        world.part<Input>().push({.kind = InputKind::Text, .text = encodeUtf8({&letter, 1})});
    rest(0.2);
}
void Phone::press(Key key) {
    for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp}) {
        world.part<Input>().push({.kind = kind, .key = key});
        frame();
    }
    rest();
}

// --- eyes

static bool isOpen(std::string_view path) {
    // A view counts once it has finished showing and no lock holds back input. The path must match
    // from the start of a part: "MenuScreen" does not fit "Screens/MainMenuScreen", as an "n" and
    // not a "/" comes before it, but "MainMenuScreen" does.
    const auto* interface = UIManager::instance();
    const auto* locks = InputLockManager::instance();
    if (!interface || !locks || locks->isLocked()) return false;
    for (int layer = 0; layer < int(LayerType::InputLock); ++layer) {
        const UILayer* on = interface->getUILayer(LayerType(layer));
        const UIView* view = on ? on->getCurrentView() : nullptr;
        if (!view || !view->doneShowing || !view->path.ends_with(path)) continue;
        if (view->path.size() == path.size() || view->path[view->path.size() - path.size() - 1] == '/') return true;
    }
    return false;
}
bool Phone::shows(std::string_view path) {
    return runUntil([path] { return isOpen(path); }, 10);
}
bool Phone::shows(std::string_view file, std::string_view key) {
    World::Scope inHand(world);
    return findsText(translate(file, key));
}
bool Phone::canTap(const std::string& name) {
    World::Scope inHand(world);
    return placeToTap(world, name).has_value();
}
bool Phone::findsText(const std::string& text) {
    auto labels = world.findAll<Label>();
    return std::ranges::any_of(labels, [&](auto* label) { return label->text() == text; });
}
std::string Phone::textOf(const std::string& name) {
    for (auto* each : world.findAll<TextField>())
        if (each->node().name() == name) return each->text();
    for (auto* each : world.findAll<Label>())
        if (each->node().name() == name) return each->text();
    bool isHidden = false;
    // Hidden elements are searched too, to tell "hidden" from "not there". A hidden one does not
    // end the search, as a visible one may share its name.
    for (auto* each : world.findAll<Element>(true)) {
        if (each->node().name() != name) continue;
        isHidden = !each->node().isActiveInTree();
        if (isHidden) continue;
        std::string all;
        for (auto* label : each->node().findAllBelow<Label>()) all += label->text();
        return all;
    }
    return isHidden ? "" : "nothing has that name";
}
std::string Phone::whatIsThere() {
    World::Scope inHand(world);
    return allToTap(world);
}
// Splits the list at white space and adds the texts of labels that can be tapped. A button can
// therefore appear twice, by name and by text.
std::vector<std::string> Phone::choices() {
    std::istringstream there(whatIsThere());
    std::vector<std::string> names{std::istream_iterator<std::string>(there), {}};
    for (auto* label : world.findAll<Label>())
        if (!label->isEmpty() && canTap(label->text())) names.push_back(label->text());
    const std::set<std::string> ways{"playButton", "Play", "spectateButton", textOf("spectateButton")};
    std::erase_if(names, [&](const std::string& name) { return ways.contains(name); });
    return names;
}

// --- the player's own data

std::shared_ptr<User> Phone::user() {
    // Early in a start the services may not exist yet, or lack the one for users; both give null.
    World::Scope inHand(world);
    auto* services = ServiceLocator::instance();
    return services && services->hasService<UserServiceApi>() ? getService<UserServiceApi>().getUser() : nullptr;
}
// Needs a user: while the game still starts, user() is null and must not be followed.
ServerState& Phone::onServer() { return server.player(user()->id); }
// Runs the change as an attempt of the server, so a failure inside is reported by the test. The
// rest gives the answer time to reach the phone.
void Phone::asServer(const std::function<void(ServerCall&)>& change, double thenRest) {
    ServerPlayer& player = server.player(user()->id);
    const Failure failure = server.attempt("a test", [&] { change(server.callOf(player)); });
    EXPECT_FALSE(failure) << failure.message();
    rest(thenRest);
}
bool Phone::isSecured() {
    World::Scope inHand(world);
    return getService<AuthServiceApi>().isAccountSecured();
}
std::string Phone::code() { return user() ? onServer().get<PhoneCode>().code : ""; }
std::set<std::string> Phone::secrets() {
    std::set<std::string> all;
    for (const char* key : {GuestService::GUEST_CREDENTIAL_KEY, GuestService::ORIGINAL_GUEST_CREDENTIALS_KEY,
                            GuestService::DEVICE_GUEST_CREDENTIALS_KEY})
        if (world.part<CredentialStore>().has(key)) all.insert(world.part<CredentialStore>().get(key));
    return all;
}
std::string Phone::filesWith(const std::string& text) {
    std::set<std::string> found;
    const auto folder = world.part<DataFolder>().at("");
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string name = std::filesystem::relative(entry.path(), folder).string();
        if (!entry.is_regular_file()) continue;
        // A file that cannot be read counts as empty. An empty text would match every file.
        if (Folder(folder).read(name).value_or("").find(text) != text.npos) found.insert(name);
    }
    std::string names;
    for (auto& name : found) names += name + " ";
    return names;
}

}
