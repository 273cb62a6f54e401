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

// The other side of the game, for players on this machine and for tests. What it can do stands in its pages: one for
// each feature, in the feature's own folder (features/stages/service/StagePage.cpp), written with the client's records.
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
// A call of a page (a command, a message, a request, a timer, a player's moment) happens whole or not at all. When it
// throws, its changes of the state are undone, its pushes do not go out, its timers do not begin; the log tells why,
// the client of a command gets an exception, and everybody else plays on. When it succeeds, the state is saved first.
//
// What must last is an instant in the state, compared with `now` when somebody asks: timers end with the process, and
// the server may sleep for days. A timer is for what players should see without asking.
namespace Game {

class GameServer;

// One player, who may be connected or not. What is remembered of him: see ServerState.
class ServerPlayer : public ServerState {
public:
    ServerPlayer(GameServer& server, std::string id);
    const std::string id;

    // Reaches every session of the player, once it is connected again if need be; nobody without one.
    template <class TopicType, class M>
    void push(M message);
    bool isConnected() const;

private:
    GameServer& server;
};

enum class PlayerMoment {
    Came,      // a run of the client has a new session, and knows nothing yet
    LoggedIn,  // the reply to the login is out: here each page pushes what its feature shows from the start
    Lost,      // no link is left; Returned or Came may follow, or nothing
    Returned,  // to the session that was lost: what was pushed meanwhile arrives now
    Gone,      // his account ends with this call: whoever keeps him outside of his own state lets go of him
};

// What happens to one player within the present call: the answer to his command, or something that he did not ask for,
// such as a timer or the other player's shot (GameServer::callOf).
struct ServerCall {
    ServerPlayer& player;
    GameServer& server;
    const HttpHeaders& client;  // what the player's client said of itself when it came in
    // What has changed of his document. Goes beside the answer to his command, else out as a push before all others of
    // the call.
    SidebandData& sideband() { return changes ? *changes : *(changes = std::make_shared<SidebandData>()); }
    std::shared_ptr<SidebandData> changes{};
    bool isLogin = false;  // set by the login command: PlayerMoment::LoggedIn follows the reply
};

// Thrown by a page: the client ends in a fatal message. What a player can cause belongs into the result instead.
struct ServerRefusal : std::runtime_error {
    explicit ServerRefusal(const std::string& errorCode, const std::string& message = {})
        : runtime_error(message), errorCode(errorCode) {}
    std::string errorCode;
};

class ServerPage {
public:
    virtual ~ServerPage() = default;
};

class GameServer final : public Peer {
public:
    struct Settings {
        std::optional<Folder> folder{};         // of its state; none forgets all with the process
        std::string content = "content";        // the folder of the game's own content
        std::string made = "build/content";     // what tools make of it
        std::string bundles = "build/bundles";  // what players download of both
        std::uint64_t seed = 1;
    };
    GameServer() : GameServer(Settings{}) {}
    explicit GameServer(Settings settings);  // Throws what a page throws: two may not answer the same command
    ~GameServer() override;

    // --- for pages ---
    template <class C, class F>
    void on(F handler);  // Result(ServerCall&, const Params&), for a command
    template <class M, class F>
    void receive(F handler);  // void(ServerCall&, const M&), for what clients send on topics
    template <class R, class F>
    void answer(F handler);  // Result(const Params&), for a request under /api
    // The longest prefix wins.
    void serve(std::string pathPrefix, std::function<HttpResponse(const HttpRequest&)> handler);
    void when(PlayerMoment moment, std::function<void(ServerPlayer&)> handler);

    using Timer = std::uint64_t;  // 0 is none
    // Of any player, in every call: how pages change one who did not send the present command. He need not be
    // connected: then his next login tells him.
    ServerCall& callOf(ServerPlayer& player);

    // What a player has done is told once, by the page that judges it (features/progression/Deeds.h). Whoever counts it
    // hears it within the same call, which happens whole or not at all.
    //     server.hear<HolePlayed>([](ServerCall& call, const HolePlayed& hole) { ... });
    //     server.tell(call, HolePlayed{...});
    template <class Deed, class F>
    void hear(F handler);
    template <class Deed>
    void tell(ServerCall& call, const Deed& deed);

    Timer later(Duration delay, std::function<void()> action);
    Timer every(Duration interval, std::function<void()> action);  // goes on when one time fails
    void callOff(Timer timer);                                     // also one that is over
    Instant now() const { return time; }
    Random random;  // the same row for the same seed

    ServerState& shared() { return common; }          // of all players
    ServerPlayer* findPlayer(const std::string& id);  // none when nobody of that id ever came
    ServerPlayer& player(const std::string& id);      // Throws std::out_of_range then
    ServerPlayer& addPlayer(const std::string& id);   // unless he exists; who opens a session comes by himself
    void removePlayer(ServerPlayer& player);          // with all that is remembered of him, and his sessions
    std::vector<std::string> playerIds() const;       // of all who ever came
    std::vector<ServerPlayer*> connectedPlayers();

    const Settings& settings() const { return setup; }
    // Who the client is, by the headers of its opening request; none refuses it. The accounts' page says it.
    std::function<std::optional<std::string>(const HttpHeaders&)> identify;
    // Brings a player what has changed of his document without a command of his; the accounts' page does it.
    std::function<void(ServerPlayer&, std::shared_ptr<SidebandData>)> announce;

    // --- for tests ---
    // As what a page does by itself: whole or not at all. None when it succeeded.
    Failure attempt(std::string_view what, const std::function<void()>& call);
    ServerFaults faults;
    void releaseCommands();  // answers those that were held
    void forgetSessions();   // as after a restart
    void cutSockets();
    int timesApplied(std::string_view command) const;

    // --- for the link ---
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
        std::function<std::string(ServerCall&, const std::string& parameters)> run;  // gives the result's text
        std::function<bool(const std::string& parameters)> isPersistent;
    };
    struct TimedAction {
        Timer timer;
        Duration interval;  // 0: once
        std::function<void()> action;
    };
    struct Envelope;  // a client's application message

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
    bool hasOtherSession(const std::string& playerId) const;  // than the answered one
    HttpResponse respond(const HttpRequest& request);

    void handleInit(Client& client, Connection& connection, const ClientInitMessage& init);
    void handleEncapsulated(Client& client, Connection& connection, const EncapsulatedMessage& frame);
    void handleMessage(const ServerSession& session, const std::string& payload);
    void runCommand(const ServerSession& session, const Envelope& request);
    JsonText resultOf(const Envelope& request, ServerCall& call, const std::string& sessionId);
    void endOldSessions();
    void endSessionsOf(const std::string& playerId);
    void leave(ServerSession& session);

    Settings setup;
    ServerStore store;
    ServerState common{store, "shared"};
    std::map<std::string, std::unique_ptr<ServerPlayer>> players;  // none until somebody asks for him
    Instant time{}, machineTime{};
    Duration ahead{};  // of the machine's clock, which was set back
    bool isInCall = false;
    ServerCall* answered = nullptr;  // the command of the present call
    std::string answeredSession;     // whose client has its changes beside the answer
    bool isForOthers = false;        // what is pushed now: not for that one
    struct OwnCall {
        HttpHeaders client;
        ServerCall call;
        OwnCall(ServerPlayer& player, GameServer& server, HttpHeaders headers)
            : client(std::move(headers)), call{player, server, client} {}
        OwnCall(const OwnCall&) = delete;
    };
    std::map<std::string, OwnCall> ownCalls;     // of the present call, by the player
    std::vector<std::function<void()>> effects;  // of the present call, once it has succeeded

    std::unordered_map<std::string, CommandHandler> commands;
    std::unordered_map<std::string, std::function<void(ServerCall&, const std::string&)>> messages;
    std::unordered_map<std::string, std::function<std::string(const std::string& body)>> requests;  // "POST /api/..."
    std::map<std::string, std::function<HttpResponse(const HttpRequest&)>> served;
    std::multimap<PlayerMoment, std::function<void(ServerPlayer&)>> moments;
    std::unordered_map<std::type_index, std::vector<std::function<void(ServerCall&, const void*)>>> deeds;
    std::multimap<Instant, TimedAction> timers;
    Timer lastTimer = 0;

    std::map<std::string, std::unique_ptr<ServerSession>> sessions;
    std::unordered_map<Client*, Connection> connections;
    std::vector<std::function<void()>> heldReplies;
    std::map<std::string, int, std::less<>> applied;
    std::vector<std::unique_ptr<ServerPage>> pages;
};

// Gives every server this page; stands in the page's .cpp file.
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

// What a client sends wrongly is no fault of the page.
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
        CommandHandler{[handler = std::move(handler)](ServerCall& call, const std::string& text) -> std::string {
                           auto parameters = readParameters<typename C::Params>(text);
                           return writeJson<typename C::Result>(handler(call, parameters));
                       },
                       [](const std::string& text) {
                           return CommandOf<C>(readParameters<typename C::Params>(text)).isPersistent();
                       }});
}

template <class M, class F>
void GameServer::receive(F handler) {
    add(messages, std::string(typeName<M>()),
        [handler = std::move(handler)](ServerCall& call, const std::string& text) {
            handler(call, readParameters<M>(text));
        });
}

template <class R, class F>
void GameServer::answer(F handler) {
    add(requests, std::string(enumText(R::method)) + " " + std::string(R::path),
        [handler = std::move(handler)](const std::string& body) {
            ServiceResponse<typename R::Result> response;
            response.result = handler(readParameters<typename R::Params>(body));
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
