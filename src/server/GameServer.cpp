#include "server/GameServer.h"

#include "core/tasks/ZipUtils.h"
#include "core/text/Guid.h"
#include "engine/log/Log.h"

namespace Game {

namespace {

constexpr Duration sessionLifetime = std::chrono::hours(1);  // without a socket
constexpr std::size_t answeredKept = 200;                    // persistent commands of one player

// A command that the client keeps until it is answered may come again from a later run, with nothing but its content to
// know it by. Within one session the frames' numbers see to that, so the same content twice there is meant twice.
struct AnsweredCommands {
    struct Entry {
        std::string sessionId;
        std::uint64_t content = 0;
        JsonText result;
        static void describe(Fields<Entry>& f) {
            f("session", &Entry::sessionId);
            f("content", &Entry::content);
            f("result", &Entry::result);
        }
    };
    std::vector<Entry> entries;
    static void describe(Fields<AnsweredCommands>& f) { f("entries", &AnsweredCommands::entries); }
};

std::vector<std::function<std::unique_ptr<ServerPage>(GameServer&)>>& pageMakers() {
    static std::vector<std::function<std::unique_ptr<ServerPage>(GameServer&)>> makers;
    return makers;
}

std::optional<std::string> playerByHeaders(const HttpHeaders& headers) {
    auto* network = headers.find("network-id");
    auto* user = headers.find("network-user-id");
    if (!network || !headers.find("authorization")) return std::nullopt;
    return *network + ":" + (user ? *user : "");
}

}

struct GameServer::Envelope {
    struct Command {
        std::string type;
        JsonText params;
        static void describe(Fields<Command>& f) {
            f("type", &Command::type);
            f("params", &Command::params);
        }
    };
    std::string id, type;
    Command command;
    static void describe(Fields<Envelope>& f) {
        f("id", &Envelope::id);
        f("type", &Envelope::type);
        f("command", &Envelope::command);
    }
};

void GameServer::addPage(std::function<std::unique_ptr<ServerPage>(GameServer&)> make) {
    pageMakers().push_back(std::move(make));
}

GameServer::GameServer(Settings settings) : identify(playerByHeaders), setup(std::move(settings)), store(setup.folder) {
    registerByUse<ApplicationMessage, ClientCommandResponse>();
    for (auto& make : pageMakers()) pages.push_back(make(*this));
}
GameServer::~GameServer() = default;

void GameServer::serve(std::string pathPrefix, std::function<HttpResponse(const HttpRequest&)> handler) {
    served[std::move(pathPrefix)] = std::move(handler);
}
void GameServer::later(Duration delay, std::function<void()> action) {
    timers.emplace(time + delay, std::move(action));
}

void GameServer::step(Instant now) {
    time = std::max(time, now);
    while (!timers.empty() && timers.begin()->first <= time) {
        auto action = std::move(timers.begin()->second);
        timers.erase(timers.begin());
        action();
        store.save();
    }
    std::erase_if(sessions, [this](auto& each) {
        return !each.second->client && time - each.second->lastSeen > sessionLifetime;
    });
}

ServerPlayer& GameServer::player(const std::string& id) {
    auto& found = players[id];
    if (!found) found = std::make_unique<ServerPlayer>(*this, id, store.of(id));
    return *found;
}

std::vector<ServerPlayer*> GameServer::connectedPlayers() {
    std::vector<ServerPlayer*> connected;
    for (auto& [id, session] : sessions)
        if (session->client && std::ranges::find(connected, &player(session->playerId)) == connected.end())
            connected.push_back(&player(session->playerId));
    return connected;
}

void GameServer::send(const std::string& playerId, std::string payload) {
    for (auto& [id, session] : sessions)
        if (session->playerId == playerId) session->send(payload, time);
}

int GameServer::timesApplied(std::string_view command) const {
    auto found = applied.find(command);
    return found == applied.end() ? 0 : found->second;
}
void GameServer::forgetSessions() {
    cutSockets();
    sessions.clear();
}
void GameServer::cutSockets() {
    std::vector<Client*> open;
    for (auto& [client, connection] : connections) open.push_back(client);
    for (Client* client : open) client->cut();
}
void GameServer::releaseCommands() {
    for (auto& reply : std::exchange(heldReplies, {})) reply();
}

void GameServer::opened(Client& client, const SocketRequest& handshake) {
    auto playerId =
        handshake.url == "/ws-api/" || handshake.url == "//ws-api/" ? identify(handshake.headers) : std::nullopt;
    if (!playerId) return client.close();
    connections[&client].playerId = *playerId;
}

void GameServer::closed(Client& client) {
    auto found = connections.find(&client);
    if (found == connections.end()) return;
    if (found->second.session) found->second.session->detach(time);
    connections.erase(found);
}

void GameServer::received(Client& client, std::string text) {
    auto found = connections.find(&client);
    if (found == connections.end()) return;
    Connection& connection = found->second;
    try {
        auto message = readJson<TransportPointer>(text);
        if (auto* init = dynamic_cast<ClientInitMessage*>(message.get())) return handleInit(client, connection, *init);
        if (auto* ping = dynamic_cast<PingMessage*>(message.get())) {
            if (faults.holdsPongs) return;
            PongMessage pong;
            pong.pingId = ping->pingId;
            pong.pingReceivedTime = time;
            return sendFrame(client, std::move(pong), time);
        }
        ServerSession* session = connection.session;
        if (!session) return;
        if (dynamic_cast<StartMessage*>(message.get()))
            session->start(time);
        else if (auto* ack = dynamic_cast<AckMessage*>(message.get()))
            session->acknowledged(ack->ackSequenceNumber);
        else if (auto* frame = dynamic_cast<EncapsulatedMessage*>(message.get()))
            handleEncapsulated(client, connection, *frame);
    } catch (const std::exception& error) {
        logWarning("the server left out a frame: " + std::string(error.what()));
    }
}

void GameServer::handleInit(Client& client, Connection& connection, const ClientInitMessage& init) {
    auto refuse = [&](SessionStatus status) {
        ServerInitMessage answer;
        answer.sessionStatus = status;
        answer.serverId = "local";
        sendFrame(client, std::move(answer), time);
    };
    if (faults.notReadyAnswers > 0) return --faults.notReadyAnswers, refuse(SessionStatus::NOT_READY);
    bool isNew = !init.sessionId;
    if (isNew) {
        auto made = std::make_unique<ServerSession>(newGuid(), connection.playerId);
        connection.session = made.get();
        sessions[made->id] = std::move(made);
    } else {
        auto found = sessions.find(*init.sessionId);
        if (faults.knowsNoSession || found == sessions.end() || found->second->playerId != connection.playerId)
            return refuse(SessionStatus::NOT_FOUND);
        connection.session = found->second.get();
    }
    ServerSession& session = *connection.session;
    if (Client* old = session.client; old && old != &client) {
        connections[old].session = nullptr;
        old->cut();
    }
    session.attach(client, init, isNew, time);
    if (isNew) sessionBegan(player(session.playerId));
    store.save();
}

void GameServer::handleEncapsulated(Client& client, Connection& connection, const EncapsulatedMessage& frame) {
    ServerSession& session = *connection.session;
    bool isNew = session.isNew(frame.sequenceNumber);
    if (isNew) session.receive(frame.sequenceNumber);
    auto cut =
        faults.cutAt && faults.cutAt->frame == frame.sequenceNumber ? std::optional(faults.cutAt->when) : std::nullopt;
    if (cut) faults.cutAt.reset();
    if (cut != ServerFaults::Cut::BeforeAcknowledging) session.acknowledge(time);
    if (isNew) {
        std::string payload = frame.payload.text;
        if (frame.payloadFormat == PayloadFormat::BASE64_GZIP)
            payload = ZipUtils::unzipBytesToString(ZipUtils::decodeStringToBytes(readJson<Json>(payload).asText()));
        handleMessage(session, payload);
    }
    if (cut) client.cut();
}

void GameServer::handleMessage(ServerSession& session, const std::string& payload) {
    auto envelope = readJson<Envelope>(payload);
    if (envelope.type == typeName<ClientCommandRequest>()) return runCommand(session, envelope);
    auto found = messages.find(envelope.type);
    if (found == messages.end()) return logWarning("no page of the server takes " + envelope.type);
    ServerCall call{player(session.playerId), *this, nullptr};
    found->second(call, payload);
    store.save();
}

void GameServer::runCommand(ServerSession& session, const Envelope& request) {
    const std::string& name = request.command.type;
    ClientCommandResponse response;
    response.id = newGuid();
    response.commandMessageId = request.id;
    auto handler = commands.find(name);
    auto refusal = faults.refusedCommands.find(name);
    if (refusal != faults.refusedCommands.end()) {
        response.exception = refusal->second;
    } else if (handler == commands.end()) {
        logWarning("no page of the server answers " + name);
        response.exception = ServiceException{"no page answers " + name, "NOT_IMPLEMENTED", name};
    } else
        try {
            ServerCall call{player(session.playerId), *this, nullptr};
            const std::string& parameters = request.command.params.text;
            bool isPersistent = handler->second.isPersistent(parameters);
            std::uint64_t content = std::hash<std::string>()(name + parameters);
            const AnsweredCommands::Entry* answered = nullptr;
            if (isPersistent)
                for (auto& entry : call.player.get<AnsweredCommands>().entries)
                    if (entry.content == content && entry.sessionId != session.id) answered = &entry;
            if (answered) {
                response.result = answered->result;
            } else {
                response.result.text = handler->second.run(call, parameters);
                response.sideband = call.changes;
                ++applied[name];
                if (isPersistent) {
                    auto& entries = call.player.change<AnsweredCommands>().entries;
                    entries.push_back({session.id, content, response.result});
                    if (entries.size() > answeredKept) entries.erase(entries.begin());
                }
            }
        } catch (const ServerRefusal& refused) {
            response.exception = ServiceException{refused.what(), refused.errorCode, name};
        } catch (const JsonError& error) {
            response.exception = ServiceException{error.what(), "INVALID_DATA", name};
        }
    store.save();  // before anybody hears of it

    std::string text =
        writeJson(std::shared_ptr<ApplicationMessage>(std::make_shared<ClientCommandResponse>(std::move(response))));
    bool isCut = faults.cutAfterCommand == name;
    if (isCut) faults.cutAfterCommand.clear();
    if (isCut && session.client) session.client->cut();
    if (!faults.heldCommands.contains(name)) return session.send(std::move(text), time);
    heldReplies.push_back([this, id = session.id, text = std::move(text)] {
        if (auto found = sessions.find(id); found != sessions.end()) found->second->send(text, time);
    });
}

HttpResponse GameServer::respond(const HttpRequest& request) {
    std::string path = request.url.substr(0, request.url.find('?'));
    if (auto found = requests.find(std::string(enumText(request.method)) + " " + path); found != requests.end()) {
        HttpResponse response{.status = 200, .headers = {{"Content-Type", "application/json"}}};
        try {
            response.body = found->second(request.body);
        } catch (const JsonError& error) {
            return {.status = 400, .body = error.what()};
        }
        return response;
    }
    for (auto entry = served.rbegin(); entry != served.rend(); ++entry)  // a longer prefix sorts behind a shorter one
        if (path.starts_with(entry->first)) return entry->second(request);
    return {.status = 404};
}

void GameServer::request(const HttpRequest& request, std::function<void(Reply)> answer) {
    if (faults.httpErrors.count > 0) {
        --faults.httpErrors.count;
        return answer({{.status = faults.httpErrors.status}});
    }
    Reply reply{respond(request)};
    store.save();
    auto& body = reply.response.body;
    if (reply.response.status == 200 && faults.wrongSize)
        body.resize(std::max<std::ptrdiff_t>(0, std::ptrdiff_t(body.size()) + faults.wrongSize));
    auto* range = request.headers.find("range");
    std::size_t from = 0;
    bool isRange = range && std::sscanf(range->c_str(), "bytes=%zu-", &from) == 1;
    if (isRange && reply.response.status == 200 && !faults.ignoresRanges) {
        reply.response.status = from < body.size() ? 206 : 416;
        reply.response.headers.add("Content-Range", "bytes " + std::to_string(from) + "-" +
                                                        std::to_string(body.size() - 1) + "/" +
                                                        std::to_string(body.size()));
        body.erase(0, from);
    }
    if (faults.cutBodyAt) reply.breaksAfter = std::exchange(faults.cutBodyAt, std::nullopt);
    answer(std::move(reply));
}

}
