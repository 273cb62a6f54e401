/*
 * Builds one simulated client against a server in the same process and steps it by hand.
 * Construction joins the table shared by the players of one server, plugs in the link and calls
 * start, which makes the services anew. From then on each frame advances the whole table, so
 * waiting for one player moves the others too. The signed-in name outlives a restart and the token
 * is made from it, so whatever needs the token comes after signInAs.
 */
#include "LocalGame.h"

#include "account/AuthServiceApi.h"
#include "account/BootServiceApi.h"
#include "account/networks/GuestService.h"
#include "account/server/AccountPage.h"
#include "app/GameStartupManager.h"
#include "core/events/EventBus.h"
#include "core/startup/StartupInitializerManager.h"
#include "engine/files/Preferences.h"
#include "net/services/SignIn.h"

using namespace Game;

namespace {

struct ServicesOnly final : GameStartupManager {
    void installUnhandledExceptionHandler() override {}
    void registerServices() override {
        GameStartupManager::registerServices();
        StartupInitializerManager::instance()->setEnabled(false);
    }
};

}

// A game made with another one borrows its server by reference, so the game that owns the server
// must outlive it.
LocalGame::LocalGame(Options options)
    : frameTime(options.frameTime),
      device(options.device),
      table(options.with ? options.with->table : std::make_shared<std::vector<LocalGame*>>()),
      server(options.with     ? options.with->server
             : options.server ? *options.server
                              : ownServer.emplace()) {
    takeTimeOfOthers();
    // Must come before start: run waits for this world's own time, which frame moves only for
    // players on the table.
    table->push_back(this);
    if (!options.resendList.empty())
        world.part<Preferences>().set(CommandQueue::RESEND_COMMANDS_KEY, options.resendList);
    world.part<Network>().use(link);
    start();
}
LocalGame::~LocalGame() { std::erase(*table, this); }

// Players of one server have one time: two clocks that differ would be one that is set back again and again.
void LocalGame::takeTimeOfOthers() {
    for (LocalGame* other : *table)
        if (other != this) return clock->set(other->clock->utc());
}

void LocalGame::start() {
    World::Scope asThisPlayer(world);
    if (managers) {
        ServiceLocator::instance()->destroyServices();
        managers->destroy();
    }
    auto config = std::make_shared<RuntimeConfigService>();
    config->fetchRuntimeConfig();
    run(0.2);
    managers = Node::create("GameManagers");
    managers->add<ServicesOnly>().runtimeConfigService = config;
    world.frame(frameTime);
    connection = dynamic_cast<ConnectionService*>(&getService<ConnectionServiceApi>());
    eventBus().Publish(AuthServiceConfiguredEvent());
    if (signedInAs) signInAs(*signedInAs);
    EventHub::instance()->subscribe<ServiceExceptionEvent>(
        &listener, [this](const ServiceExceptionEvent& event) { failures.push_back(event.exception); });
    // The single world.frame above stepped this player alone, so the time of the others is taken
    // once more.
    takeTimeOfOthers();
}

void LocalGame::signInAs(const std::string& user) {
    signedInAs = user;
    speaks([this] {
        getService<GuestServiceApi>().setGuestCredentials(token());
        getService<AuthServiceApi>().login(SNID::ANONYMOUS_DEVICE);
    });
}
ServerPlayer& LocalGame::player() {
    return server.player(server.shared().get<NetworkLogin>(guestLoginName(token())).playerId);
}

void LocalGame::asServer(const std::function<void(ServerCall&)>& change, double thenRun) {
    const Failure failure = server.attempt("a test", [&] { change(server.callOf(player())); });
    EXPECT_FALSE(failure) << failure.message();
    run(thenRun);
}

void LocalGame::frame() {
    // Goes over a copy, since a player who joins during a frame would invalidate iterators of the
    // table.
    for (LocalGame* player : std::vector(*table)) player->world.frame(frameTime);
}
void LocalGame::run(double seconds) {
    // The margin absorbs rounding: at 1/60 a frame, run(0.2) is 12 frames and no thirteenth.
    for (double end = world.time.real + seconds - 1e-6; world.time.real < end;) frame();
}
bool LocalGame::runUntil(const std::function<bool()>& isTrue, double atMost) {
    for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) frame();
    // Asked once more, so a condition that came true in the last frame counts.
    return isTrue();
}

std::string LocalGame::report() {
    std::string text = failure();
    for (auto& entry : connection->serverProxy()->connectionLogs())
        text += "\n" + toText(entry.timestamp) + " " + entry.eventData;
    return text;
}
std::string LocalGame::resendList() {
    // The constructor writes the bare key, while this reads the one with the account's key
    // appended.
    return world.part<Preferences>().text(std::string(CommandQueue::RESEND_COMMANDS_KEY) + "." +
                                          world.part<SignIn>().accountKey());
}
