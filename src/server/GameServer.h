#pragma once
#include <functional>

#include "engine/net/Peer.h"
#include "net/commands/ClientCommand.h"
#include "net/proxy/Topic.h"
#include "net/services/RequestServiceApi.h"
#include "server/ServerFaults.h"
#include "server/ServerSession.h"
#include "server/ServerState.h"

// The other side of the game, for players on this machine and for tests. It has no sockets, threads or clock of its
// own: see Peer. What it can do stands in its pages, one for each feature, in the feature's own folder:
//
//     class StagePage : public ServerPage {
//     public:
//         explicit StagePage(GameServer& server) {
//             server.on<ClaimStageCommand>([](ServerCall& call, const ClaimStageCommand::Params& params) {
//                 auto& stages = call.player.change<StageState>();
//                 if (!stages.finished.contains(params.stageId)) throw ServerRefusal("NOT_FINISHED");
//                 call.sideband().globalProgress = ...;
//                 return ClaimStageCommand::Result{...};
//             });
//         }
//     };
//     static const ServerPageClass<StagePage> stagePage;
namespace Game {

class GameServer;

// One player, who may be connected or not.
class ServerPlayer {
public:
    ServerPlayer(GameServer& server, std::string id, ServerState& state)
        : id(std::move(id)), server(server), state(state) {}
    const std::string id;

    // See ServerState.
    template <class T>
    const T& get() {
        return state.get<T>();
    }
    template <class T>
    T& change() {
        return state.change<T>();
    }

    // Reaches every session of the player, once it is connected again if need be; nobody without one.
    template <class TopicType, class M>
    void push(M message);

private:
    GameServer& server;
    ServerState& state;
};

// A command being answered.
struct ServerCall {
    ServerPlayer& player;
    GameServer& server;
    // Goes beside the result.
    SidebandData& sideband() { return changes ? *changes : *(changes = std::make_shared<SidebandData>()); }
    std::shared_ptr<SidebandData> changes;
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
        std::optional<Folder> folder{};   // of its state; none forgets all with the process
        std::string content = "content";  // the folder of the game's own content
        std::string made = "build/content";     // what tools make of it
        std::string bundles = "build/bundles";  // what players download of both
    };
    GameServer() : GameServer(Settings{}) {}
    explicit GameServer(Settings settings);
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
    void later(Duration delay, std::function<void()> action);
    Instant now() const { return time; }
    const Settings& settings() const { return setup; }
    ServerState& shared() { return store.of(""); }  // of all players
    ServerPlayer& player(const std::string& id);
    std::vector<ServerPlayer*> connectedPlayers();
    Event<ServerPlayer&> sessionBegan;
    // Who the client is, by the headers of its opening request; none refuses it. The accounts' page puts its own check
    // here.
    std::function<std::optional<std::string>(const HttpHeaders&)> identify;
    void send(const std::string& playerId, std::string payload);

    // --- for tests ---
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
    struct Connection {
        std::string playerId;
        ServerSession* session = nullptr;  // none before the client's opening message
    };
    struct CommandHandler {
        std::function<std::string(ServerCall&, const std::string& parameters)> run;  // gives the result's text
        std::function<bool(const std::string& parameters)> isPersistent;
    };
    struct Envelope;  // a client's application message
    using RequestHandler = std::function<std::string(const std::string& body)>;

    void handleInit(Client& client, Connection& connection, const ClientInitMessage& init);
    void handleEncapsulated(Client& client, Connection& connection, const EncapsulatedMessage& frame);
    void handleMessage(ServerSession& session, const std::string& payload);
    void runCommand(ServerSession& session, const Envelope& request);
    HttpResponse respond(const HttpRequest& request);
    static void addPage(std::function<std::unique_ptr<ServerPage>(GameServer&)> make);
    template <class>
    friend struct ServerPageClass;

    Settings setup;
    ServerStore store;
    Instant time{};
    std::unordered_map<std::string, CommandHandler> commands;
    std::unordered_map<std::string, std::function<void(ServerCall&, const std::string&)>> messages;
    std::unordered_map<std::string, RequestHandler> requests;  // by method and path
    std::map<std::string, std::function<HttpResponse(const HttpRequest&)>> served;
    std::map<std::string, std::unique_ptr<ServerPlayer>> players;
    std::map<std::string, std::unique_ptr<ServerSession>> sessions;
    std::unordered_map<Client*, Connection> connections;
    std::multimap<Instant, std::function<void()>> timers;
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

template <class C, class F>
void GameServer::on(F handler) {
    registerCommand<C>();
    auto read = [](const std::string& text) { return readJson<typename C::Params>(text.empty() ? "{}" : text); };
    commands[std::string(typeName<C>())] = {
        [handler = std::move(handler), read](ServerCall& call, const std::string& text) -> std::string {
            typename C::Params parameters = read(text);
            return writeJson<typename C::Result>(handler(call, parameters));
        },
        [read](const std::string& text) { return CommandOf<C>(read(text)).isPersistent(); }};
}

template <class M, class F>
void GameServer::receive(F handler) {
    messages[std::string(typeName<M>())] = [handler = std::move(handler)](ServerCall& call, const std::string& text) {
        handler(call, readJson<M>(text));
    };
}

template <class R, class F>
void GameServer::answer(F handler) {
    requests[std::string(enumText(R::method)) + " " + std::string(R::path)] =
        [handler = std::move(handler)](const std::string& body) {
            ServiceResponse<typename R::Result> response;
            response.result = handler(readJson<typename R::Params>(body.empty() ? "{}" : body));
            return writeJson(response);
        };
}

template <class TopicType, class M>
void ServerPlayer::push(M message) {
    registerByUse<ApplicationMessage, M>();
    message.topic = std::string(TopicType::id);
    server.send(id, writeJson(std::shared_ptr<ApplicationMessage>(std::make_shared<M>(std::move(message)))));
}

}
