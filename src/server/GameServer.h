#pragma once
#include <functional>
#include <typeindex>

#include "engine/net/Peer.h"
#include "engine/random/Random.h"
#include "net/commands/ClientCommand.h"
#include "net/proxy/Topic.h"
#include "net/services/RequestServiceApi.h"
#include "server/ServerFaults.h"
#include "server/ServerSession.h"
#include "server/ServerStore.h"

// The game's server, for players on this machine and for tests. Everything that it can do is in its pages. Each feature
// has a page in its own folder (features/stages/server/StagePage.cpp), which uses the same records as the client.
//
//     struct StageProgress {  // what the server remembers of a player
//         int coins = 0;
//         std::set<std::string> claimed;
//         Instant nextStageAt{};
//         static void describe(Fields<StageProgress>& f) {
//             f("coins", &StageProgress::coins);
//             f("claimed", &StageProgress::claimed);
//             f("nextStageAt", &StageProgress::nextStageAt);
//         }
//     };
//
//     class StagePage : public ServerPage {
//     public:
//         explicit StagePage(GameServer& server) {
//             server.on<ClaimStageCommand>([&server](ServerCall& call, const ClaimStageCommand::Params& params) {
//                 auto& progress = call.player.change<StageProgress>();
//                 progress.coins += server.random.between(50, 100);
//                 if (server.now() < progress.nextStageAt) throw ServerRefusal("TOO_EARLY");  // and no coins
//                 progress.nextStageAt = server.now() + 8h;
//                 progress.claimed.insert(params.stageId);
//                 StageClaimedMessage claimed;
//                 claimed.stageId = params.stageId;
//                 for (ServerPlayer* other : server.connectedPlayers())
//                     if (other != &call.player) other->push<StageTopic>(claimed);
//                 call.sideband().globalProgress = ...;  // reaches all services of the client before the result
//                 return ClaimStageCommand::Result{progress.coins};
//             });
//             server.when(PlayerMoment::LoggedIn, [](ServerPlayer& player) {
//                 StagesMessage all;
//                 all.claimed = player.get<StageProgress>().claimed;
//                 player.push<StageTopic>(all);
//             });
//         }
//     };
//     const ServerPageClass<StagePage> stagePage;
//
// A call of a page (a command, a message, a request, a timer, a player's moment) happens whole or not at all. If it
// throws, its changes of the state are undone, its pushes are not sent and its timers do not start. The log says why,
// the client of a command gets an exception, and everybody else plays on. If it succeeds, the state is saved before
// anything is sent.
//
// To remember when something is due, store the instant in the state and compare it with `now` when somebody asks.
// Timers end with the process, and the server may sleep for days. Use a timer only for changes that players should see
// without asking.
namespace Game {

class GameServer;

// A player, connected or not. For what the server remembers of a player, see ServerState.
class ServerPlayer : public ServerState {
public:
    ServerPlayer(GameServer& server, std::string id);
    const std::string id;

    // Sends a message to the player's client. A client without a connection gets it when it is connected again. Without
    // a session nobody gets it.
    template <class TopicType, class M>
    void push(M message);
    bool isConnected() const;
    // For all connections of this session; see Peer::Client.
    void keepPlace();
    void keepPlaceFor(Duration time);
    // The player's game says why, and starts anew. Who comes in again is asked as always.
    void sendAway(const ServiceException& why);

private:
    GameServer& server;
};

enum class PlayerMoment {
    Came,      // a newly started client has opened a session, and knows nothing yet
    LoggedIn,  // the reply to the login is out; now each page pushes what its feature shows from the start
    Lost,      // no connection is left; Returned or Came may follow, or nothing
    Returned,  // the old session is connected again, and gets what was pushed meanwhile
    Gone,      // the account ends with this call; pages must drop the player from all but the player's own state
};

// Everything that happens to one player within the current call. The player may have sent a command. Or something
// happens without it, such as a timer or the other player's shot (GameServer::callOf).
struct ServerCall {
    ServerPlayer& player;
    GameServer& server;
    const HttpHeaders& client;  // what the player's client said about itself when it connected
    // The changes of the player's document. They are sent with the answer to the player's command. Without a command
    // they go out as a push, before all others of the call.
    SidebandData& sideband() { return changes ? *changes : *(changes = std::make_shared<SidebandData>()); }
    std::shared_ptr<SidebandData> changes{};
    bool isLogin = false;   // set by the login command: PlayerMoment::LoggedIn follows the reply
    std::size_t bytes = 0;  // of the message on a topic that is answered
};

// Thrown by a page. The client then shows a fatal message. For failures that a player can cause, use the command's
// result instead.
struct ServerRefusal : std::runtime_error {
    explicit ServerRefusal(const std::string& errorCode, const std::string& message = {})
        : runtime_error(message), errorCode(errorCode) {}
    std::string errorCode;
};
// As the host wants it, such as during a maintenance. So it is nothing to warn of.
struct KeptOut : ServerRefusal {
    using ServerRefusal::ServerRefusal;
};

class ServerPage {
public:
    virtual ~ServerPage() = default;
};

class GameServer final : public Peer {
public:
    struct Settings {
        std::optional<Folder> folder{};         // for the state; none: the state ends with the process
        std::string content = "content";        // the folder of the game's own content
        std::string made = "build/content";     // the files that tools make from the content
        std::string bundles = "build/bundles";  // the parts of both that players download
        std::uint64_t seed = 1;
    };
    GameServer() : GameServer(Settings{}) {}
    explicit GameServer(Settings settings);  // Throws what a page throws, such as when two answer the same command
    ~GameServer() override;

    // --- for pages ---
    template <class C, class F>
    void on(F handler);  // Result(ServerCall&, const Params&), for a command
    template <class M, class F>
    void receive(F handler);  // void(ServerCall&, const M&), for messages that clients send on topics
    // For a message whose sender waits for an answer: `refused`, void(ServerPlayer&, const M&, const ServiceException&),
    // gives one when the handler was not asked or has thrown.
    template <class M, class F, class R>
    void receive(F handler, R refused);
    template <class R, class F>
    void answer(F handler);  // Result(const Params&), for a request under /api
    // If several prefixes fit, the longest one is used.
    void serve(std::string pathPrefix, std::function<HttpResponse(const HttpRequest&)> handler);
    void when(PlayerMoment moment, std::function<void(ServerPlayer&)> handler);

    using Timer = std::uint64_t;  // 0: no timer
    // The call for any player, also for one who did not send the current command. Pages use it to change other players.
    // A player who is not connected gets the changes with the next login.
    ServerCall& callOf(ServerPlayer& player);

    // Reports what a player has done (features/progression/Deeds.h). The page that judges it calls `tell` once. Pages
    // that count it listen with `hear`, and run within the same call, which happens whole or not at all.
    //     server.hear<HolePlayed>([](ServerCall& call, const HolePlayed& hole) { ... });
    //     server.tell(call, HolePlayed{...});
    template <class Deed, class F>
    void hear(F handler);
    template <class Deed>
    void tell(ServerCall& call, const Deed& deed);

    Timer later(Duration delay, std::function<void()> action);
    // It goes on even if one of the calls fails.
    Timer every(Duration interval, std::function<void()> action);
    void callOff(Timer timer);  // may also be called for one that is over
    Instant now() const { return time; }
    Random random;  // gives the same numbers for the same seed

    ServerState& shared() { return common; }          // shared by all players
    ServerPlayer* findPlayer(const std::string& id);  // none if no player with this id ever came
    ServerPlayer& player(const std::string& id);      // throws std::out_of_range in that case
    ServerPlayer& addPlayer(const std::string& id);   // if not there yet; opening a session adds a player anyway
    void removePlayer(ServerPlayer& player);          // with everything remembered of them, and their sessions
    std::vector<std::string> playerIds() const;       // all who ever came
    std::vector<ServerPlayer*> connectedPlayers(Duration orLately = {});  // with those who were so until then

    const Settings& settings() const { return setup; }
    // Finds the player by the headers of the client's opening request. If it gives none, the client is refused. The
    // account page sets it.
    std::function<std::optional<std::string>(const HttpHeaders&)> identify;
    // Sends a player the changes of their document that no command of theirs has caused. The account page sets it.
    std::function<void(ServerPlayer&, std::shared_ptr<SidebandData>)> announce;

    // --- for tests ---
    // Runs a call like one of a page: whole or not at all. Gives no failure if it succeeded.
    Failure attempt(std::string_view what, const std::function<void()>& call);
    ServerFaults faults;
    void releaseCommands();  // answers the commands that were held back
    void forgetSessions();   // like a restart does
    void cutSockets();
    int timesApplied(std::string_view command) const;

    // --- called by the connection ---
    void step(Instant now) override;
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override;
    void opened(Client& client, const SocketRequest& handshake) override;
    void received(Client& client, std::string text) override;
    void closed(Client& client) override;

private:
    friend class ServerPlayer;
    template <class>
    friend struct ServerPageClass;
    struct Connection {
        std::string playerId, clientRun;
        HttpHeaders headers;
        ServerSession* session = nullptr;  // none before the client's opening message
    };
    struct CommandHandler {
        std::function<CommandPointer(const std::string& parameters)> read;
        std::function<std::string(ServerCall&, const SerializableClientCommand&)> run;  // returns the result as text
    };
    struct MessageHandler {
        std::function<void(ServerCall&, const std::string&)> take;
        std::function<void(ServerPlayer&, const std::string&, const ServiceException&)> refuse;
    };
    struct TimedAction {
        Timer timer;
        Duration interval;  // 0: it runs once
        std::function<void()> action;
    };
    struct Envelope;  // a message from a client

    static void addPage(std::function<std::unique_ptr<ServerPage>(GameServer&)> make);
    template <class Handlers, class Handler>
    static void add(Handlers& handlers, const std::string& name, Handler handler);
    template <class T>
    static T readParameters(const std::string& text);

    void announceChanges();
    void afterwards(std::function<void()> effect);
    Timer begin(Duration delay, Duration interval, std::function<void()> action);
    void tell(PlayerMoment moment, ServerPlayer& player);
    void push(const std::string& playerId, std::string payload);
    ServerSession* sessionOf(const std::string& playerId) const;  // or none
    HttpResponse respond(const HttpRequest& request);

    void handleInit(Client& client, Connection& connection, const ClientInitMessage& init);
    void handleEncapsulated(Client& client, Connection& connection, const EncapsulatedMessage& frame);
    void handleMessage(const ServerSession& session, const std::string& payload);
    void runCommand(const ServerSession& session, const Envelope& request);
    JsonText resultOf(const Envelope& request, ServerCall& call, const std::string& sessionId);
    void endOldSessions();
    void endSession(const std::string& playerId);
    void leave(ServerSession& session);

    Settings setup;
    ServerStore store;
    ServerState common{store, "shared"};
    std::map<std::string, std::unique_ptr<ServerPlayer>> players;  // null until a player is needed
    Instant time{}, machineTime{};
    Duration ahead{};  // how far the server's time is ahead of the machine's clock, which was set back
    bool isInCall = false;
    ServerCall* answered = nullptr;  // the command of the current call, whose answer has the changes
    struct OwnCall {
        HttpHeaders client;
        ServerCall call;
        OwnCall(ServerPlayer& player, GameServer& server, HttpHeaders headers)
            : client(std::move(headers)), call{player, server, client} {}
        OwnCall& operator=(OwnCall&&) = delete;
    };
    std::map<std::string, OwnCall> ownCalls;     // in the current call, by player id
    std::vector<std::function<void()>> effects;  // done when the current call has succeeded

    std::unordered_map<std::string, CommandHandler> commands;
    std::unordered_map<std::string, MessageHandler> messages;
    std::unordered_map<std::string, std::function<std::string(const std::string& body)>> requests;  // "POST /api/..."
    std::map<std::string, std::function<HttpResponse(const HttpRequest&)>> served;
    std::multimap<PlayerMoment, std::function<void(ServerPlayer&)>> moments;
    std::unordered_map<std::type_index, std::vector<std::function<void(ServerCall&, const void*)>>> deeds;
    std::multimap<Instant, TimedAction> timers;
    Timer lastTimer = 0;

    std::map<std::string, std::unique_ptr<ServerSession>> sessions;  // by player: a second device takes the game over
    std::unordered_map<Client*, Connection> connections;
    std::vector<std::function<void()>> heldReplies;
    std::map<std::string, int, std::less<>> applied;
    std::vector<std::unique_ptr<ServerPage>> pages;
};

// Adds this page to every server. It stands in the page's .cpp file.
template <class P>
struct ServerPageClass {
    ServerPageClass() {
        GameServer::addPage([](GameServer& server) { return std::make_unique<P>(server); });
    }
};

template <class Handlers, class Handler>
void GameServer::add(Handlers& handlers, const std::string& name, Handler handler) {
    if (!handlers.emplace(name, std::move(handler)).second)
        throw std::logic_error("two pages of the server take " + name);
}

// Wrong data from a client is refused, because it is no fault of the page.
template <class T>
T GameServer::readParameters(const std::string& text) {
    try {
        return readJson<T>(text.empty() ? "{}" : text);
    } catch (const JsonError& error) {
        throw ServerRefusal("INVALID_DATA", error.what());
    }
}

template <class C, class F>
void GameServer::on(F handler) {
    registerCommand<C>();
    add(commands, std::string(typeName<C>()),
        CommandHandler{[](const std::string& text) {
                           auto command = std::make_shared<CommandOf<C>>();
                           command->parameters = readParameters<typename C::Params>(text);
                           return command;
                       },
                       [handler = std::move(handler)](ServerCall& call, const SerializableClientCommand& command) {
                           return writeJson<typename C::Result>(
                               handler(call, static_cast<const CommandOf<C>&>(command).parameters));
                       }});
}

template <class M, class F>
void GameServer::receive(F handler) {
    receive<M>(std::move(handler), [](auto&&...) {});
}
template <class M, class F, class R>
void GameServer::receive(F handler, R refused) {
    add(messages, std::string(typeName<M>()),
        MessageHandler{
            [handler = std::move(handler)](ServerCall& call, const std::string& text) {
                handler(call, readParameters<M>(text));
            },
            [refused = std::move(refused)](ServerPlayer& player, const std::string& text, const ServiceException& why) {
                refused(player, readParameters<M>(text), why);
            }});
}

template <class R, class F>
void GameServer::answer(F handler) {
    add(requests, std::string(enumText(R::method)) + " " + std::string(R::path),
        [this, handler = std::move(handler)](const std::string& body) {
            ServiceResponse<typename R::Result> response;
            response.result = handler(readParameters<typename R::Params>(body));
            response.serverTime = now();
            return writeJson(response);
        });
}

template <class Deed, class F>
void GameServer::hear(F handler) {
    deeds[typeid(Deed)].push_back([handler = std::move(handler)](ServerCall& call, const void* deed) {
        handler(call, *static_cast<const Deed*>(deed));
    });
}

template <class Deed>
void GameServer::tell(ServerCall& call, const Deed& deed) {
    if (auto found = deeds.find(typeid(Deed)); found != deeds.end())
        for (auto& handler : found->second) handler(call, &deed);
}

template <class TopicType, class M>
void ServerPlayer::push(M message) {
    registerByUse<ApplicationMessage, M>();
    message.topic = std::string(TopicType::id);
    server.push(id, writeJson(std::shared_ptr<ApplicationMessage>(std::make_shared<M>(std::move(message)))));
}

}
