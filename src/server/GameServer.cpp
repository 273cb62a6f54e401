/*
 * Runs what pages do as calls that happen whole or not at all. Commands, messages, HTTP requests,
 * timers and player moments pass through attempt, which saves the state and then lets the queued
 * effects out, or restores the state and drops them. A command goes from handleMessage to
 * runCommand, gets its result in resultOf, and is answered after the save. The clock that timers
 * and pages share moves only in step. Players are loaded when asked for and dropped again by a
 * timer, so code should keep their ids between calls, not references.
 */
#include "server/GameServer.h"

#include <cassert>

#include "core/tasks/ZipUtils.h"
#include "core/text/Guid.h"
#include "engine/log/Log.h"
#include "server/CommandAsked.h"

namespace Game {

namespace {

constexpr std::size_t answeredKept = 200;                  // answers to persistent commands, for each player
constexpr Duration longestStep = std::chrono::minutes(1);  // a longer one means that the clock was set forward again
constexpr Duration longestPause = 3s;                      // between two steps; if longer, the machine has slept
constexpr Duration unloadsEvery = std::chrono::seconds(10);
constexpr std::ptrdiff_t fewPlayers = 8;  // may stay in memory: each can have kept some megabytes

void checkSize(std::string_view name, std::size_t bytes) {
    if (bytes > mostBytesOf(name))
        throw ServerRefusal("INVALID_DATA", std::string(name) + " has " + std::to_string(bytes) + " bytes");
}

// Answers to persistent commands. A client keeps such a command until it is answered, and may send it again in a later
// run. Only its content then shows that it is the same command. Within one session the frames are numbered, so there
// the same content twice means two commands.
struct AnsweredCommands {
    struct Entry {
        std::string sessionId;
        // A hash of the command's name and parameter text; the text itself is not kept.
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

// What the server remembers of every player.
struct PlayerArrival {
    Instant since{};
    static void describe(Fields<PlayerArrival>& f) { f("since", &PlayerArrival::since); }
};

constexpr std::string_view playersPlace = "players/";

// What a client is told of it.
ServiceException exceptionOf(const Failure& failure, const std::string& asked) {
    // Only a refusal brings its own code. Any other exception reaches the client as
    // INTERNAL_ERROR, with its message.
    const auto* refusal = failure.as<ServerRefusal>();
    return {failure.message(), refusal ? refusal->errorCode : "INTERNAL_ERROR", asked};
}

// The list is a static inside a function because pages register while globals are being
// initialised, and C++ sets no order for that between .cpp files. It exists as soon as the first
// page asks for it.
std::vector<std::function<std::unique_ptr<ServerPage>(GameServer&)>>& pageMakers() {
    static std::vector<std::function<std::unique_ptr<ServerPage>(GameServer&)>> makers;
    return makers;
}
}

// Holds just enough to find the handler. A handler of topic messages reads the whole payload
// again, while a command's parameters stay raw text until its handler reads them.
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

GameServer::GameServer(Settings settings) : random(settings.seed), setup(std::move(settings)), store(setup.folder) {
    registerByUse<ApplicationMessage, ClientCommandResponse>();
    registerByUse<ApplicationMessage, ServerErrorMessage>();
    // findPlayer looks only in this map, so a stored player whose id was missing here would count
    // as one who never came.
    for (auto& id : store.ownersBelow(playersPlace)) players[id];
    for (auto& make : pageMakers()) pages.push_back(make(*this));
    every(unloadsEvery, [this] {  // saves memory: all players are in the store, and are read again when needed
        // With 8 loaded players nothing happens. With 9, all are dropped at once, connected ones
        // too.
        if (std::ranges::count_if(players, [](auto& each) { return bool(each.second); }) <= fewPlayers) return;
        std::erase_if(players, [this](auto& each) {  // accounts that have ended: only these objects still know that
            return !sessions.contains(each.first) && each.second && each.second->isEmpty();
        });
        for (auto& [id, player] : players) player.reset();
    });
}
GameServer::~GameServer() = default;

void GameServer::serve(std::string pathPrefix, std::function<HttpResponse(const HttpRequest&)> handler) {
    add(served, pathPrefix, std::move(handler));
}
void GameServer::when(PlayerMoment moment, std::function<void(ServerPlayer&)> handler) {
    moments.emplace(moment, std::move(handler));
}
void GameServer::tell(PlayerMoment moment, ServerPlayer& player) {
    // Handlers run in the order in which they were added. Outside a call each is a call of its
    // own, so one that throws doesn't stop the next. Within a call, a failure undoes the whole
    // outer call.
    auto [first, last] = moments.equal_range(moment);
    for (; first != last; ++first) attempt(enumText(moment), [&] { first->second(player); });
}

Failure GameServer::attempt(std::string_view what, const std::function<void()>& call) {
    if (isInCall) return call(), Failure();  // part of the outer call, and fails with it
    isInCall = true;
    Failure failure;
    try {
        // Without this save, a failure would undo those changes too.
        store.save();  // changes outside of all calls, such as those of a test
        call();
        // Stands inside the try block, so that a failure to announce undoes the call as well.
        announceChanges();
        store.save();
    } catch (...) {
        failure = Failure::current();
        store.restore();
        effects.clear();
        const std::string text = std::string(what) + " fails on the server: ";
        const auto* refusal = failure.as<ServerRefusal>();
        if (refusal && !dynamic_cast<const KeptOut*>(refusal))
            logWarning(text + refusal->errorCode + " " + failure.message());
        else if (!refusal)
            logError(text + failure.message());
    }
    // Effects run outside the call, so they may start calls of their own. The list is swapped out
    // before the loop, because such calls fill and empty it again. After a failure it is already
    // empty.
    isInCall = false;
    ownCalls.clear();
    for (auto& effect : std::exchange(effects, {})) effect();
    return failure;
}

ServerCall& GameServer::callOf(ServerPlayer& player) {
    assert(isInCall);
    // The sender of the command gets the call whose changes go out with the answer. Every other
    // player gets one from ownCalls.
    if (answered && &answered->player == &player) return *answered;
    const ServerSession* session = sessionOf(player.id);
    HttpHeaders client = session && session->clientHeaders ? *session->clientHeaders : HttpHeaders();
    // The entry is built in place and never moved, because its call refers to the headers stored
    // beside it. Asking again for the same player gives the same call, with the changes collected
    // so far.
    return ownCalls.try_emplace(player.id, player, *this, std::move(client)).first->second.call;
}

// Sends the changes of players' documents before all pushes, because these build on them. What a command has changed
// goes out with its answer.
void GameServer::announceChanges() {
    // Sets the waiting pushes aside, so that whatever announce queues comes first. With pushes A
    // and B waiting and an announcement N, the order becomes N, A, B.
    auto pushes = std::exchange(effects, {});
    for (auto& [id, own] : ownCalls)
        if (own.call.changes) announce(own.call.player, own.call.changes);
    effects.insert(effects.end(), std::make_move_iterator(pushes.begin()), std::make_move_iterator(pushes.end()));
}

void GameServer::afterwards(std::function<void()> effect) {
    if (isInCall)
        effects.push_back(std::move(effect));
    else
        effect();
}

GameServer::Timer GameServer::later(Duration delay, std::function<void()> action) {
    return begin(delay, {}, std::move(action));
}
GameServer::Timer GameServer::every(Duration interval, std::function<void()> action) {
    assert(interval > Duration());
    return begin(interval, interval, std::move(action));
}
GameServer::Timer GameServer::begin(Duration delay, Duration interval, std::function<void()> action) {
    // Numbers start at 1, which leaves 0 free for no timer. The caller gets the number at once,
    // but the timer is entered only if the call succeeds. Its due time counts from now, not from
    // the end of the call.
    Timer timer = ++lastTimer;
    afterwards([this, due = time + delay, begun = TimedAction{timer, interval, std::move(action)}] {
        timers.emplace(due, begun);
    });
    return timer;
}
void GameServer::callOff(Timer timer) {
    // Waits in the same queue as the start of a timer, so one that is begun and called off within
    // one call is entered first and then removed.
    afterwards([this, timer] { std::erase_if(timers, [timer](auto& each) { return each.second.timer == timer; }); });
}

void GameServer::step(Instant now) {
    // Before the first step, time is zero and due times are bare delays. A timer set for 10
    // seconds then becomes due at now plus 10 seconds.
    if (time == Instant()) {  // timers that pages have set so far start now
        auto begun = std::exchange(timers, {});
        for (auto& [due, action] : begun) timers.emplace(now + (due - Instant()), std::move(action));
    }
    // If the machine's clock is set back, time still goes on, so that no countdown stops. When the clock jumps forward
    // again, the server's time stays where it is until both agree.
    if (now < machineTime)
        ahead += machineTime - now;
    else if (now - machineTime > longestStep)
        ahead -= std::min(ahead, now - machineTime);
    // For example, a clock set back from 12:00 to 11:00 makes `ahead` one hour, and time goes on
    // from 12:00. If the clock later jumps from 11:05 to 12:05, `ahead` falls to zero and time
    // stays at 12:05.
    machineTime = now;
    const Instant before = std::exchange(time, std::max(time, now + ahead));
    // No client could be heard during the pause, so it must not count as their silence. After ten
    // minutes of sleep, each lastSeen moves on by ten minutes.
    if (time - before > longestPause)
        for (auto& [id, session] : sessions) session->lastSeen += time - before;
    // Looks at the first timer anew each round, because an action may add or remove timers. One
    // begun without delay still runs in this step.
    while (!timers.empty() && timers.begin()->first <= time) {
        TimedAction due = std::move(timers.begin()->second);
        timers.erase(timers.begin());
        // Goes back in before the action runs, so that the action can call off its own timer. The
        // next time counts from the present: after an hour's sleep, a timer of 10 seconds runs
        // once, not 360 times.
        if (due.interval > Duration()) timers.emplace(time + due.interval, due);
        attempt("a timer", due.action);
    }
    endOldSessions();
    store.rest(time);
}

// The base class is built first, so `id` is still whole for the path when it is moved into the
// member afterwards.
ServerPlayer::ServerPlayer(GameServer& server, std::string id)
    : ServerState(server.store, std::string(playersPlace) + id), id(std::move(id)), server(server) {}

ServerPlayer* GameServer::findPlayer(const std::string& id) {
    auto found = players.find(id);
    if (found == players.end()) return nullptr;
    if (!found->second) found->second = std::make_unique<ServerPlayer>(*this, id);
    // A removed player may still have an entry here, with an emptied state, and counts as absent.
    return found->second->isEmpty() ? nullptr : found->second.get();
}
ServerPlayer& GameServer::player(const std::string& id) {
    if (ServerPlayer* found = findPlayer(id)) return *found;
    throw std::out_of_range("there is no player " + id);
}
ServerPlayer& GameServer::addPlayer(const std::string& id) {
    auto& player = players[id];
    if (!player) player = std::make_unique<ServerPlayer>(*this, id);
    // Gives a new player some state, without which findPlayer would not find them. Later calls
    // leave the date alone.
    if (player->isEmpty()) player->change<PlayerArrival>().since = time;
    return *player;
}
void GameServer::removePlayer(ServerPlayer& player) {
    // Pages hear of it first, while the player's state can still be read. The sessions end only
    // when the call has succeeded, and by id, so that the effect doesn't need the object.
    tell(PlayerMoment::Gone, player);
    player.clear();
    afterwards([this, id = player.id] { endSession(id); });
}
// Lists players who are not loaded without loading them.
std::vector<std::string> GameServer::playerIds() const {
    std::vector<std::string> ids;
    for (auto& [id, player] : players)
        if (!player || !player->isEmpty()) ids.push_back(id);
    return ids;
}

int GameServer::timesApplied(std::string_view command) const {
    auto found = applied.find(command);
    return found == applied.end() ? 0 : found->second;
}
void GameServer::releaseCommands() {
    for (auto& reply : std::exchange(heldReplies, {})) reply();
}

void GameServer::handleMessage(const ServerSession& session, const std::string& payload) {
    auto envelope = readJson<Envelope>(payload);
    if (envelope.type == typeName<ClientCommandRequest>()) return runCommand(session, envelope);
    const auto found = messages.find(envelope.type);
    // An unknown type is also refused inside a call, so that the log shows it.
    const Failure failure = attempt(envelope.type, [&] {
        if (found == messages.end()) throw ServerRefusal("NOT_IMPLEMENTED", "no page takes it");
        checkSize(envelope.type, payload.size());
        ServerCall& call = callOf(player(session.playerId));
        call.bytes = payload.size();
        tell(call, CommandAsked{envelope.type});
        found->second.take(call, payload);
    });
    // The refusal needs a call of its own, because everything that the failed one had queued is
    // gone.
    if (failure && found != messages.end())
        attempt("a refusal",
                [&] { found->second.refuse(player(session.playerId), payload, exceptionOf(failure, envelope.type)); });
}

void GameServer::runCommand(const ServerSession& session, const Envelope& request) {
    const std::string name = request.command.type, sessionId = session.id;
    const auto clientHeaders = session.clientHeaders;  // the session may end within the call
    // Compares the session's id too, because the player may have a newer session by now, which
    // must not get this reply.
    auto sessionNow = [this, playerId = session.playerId, sessionId]() -> ServerSession* {  // none if it has ended
        ServerSession* latest = sessionOf(playerId);
        return latest && latest->id == sessionId ? latest : nullptr;
    };
    ServerCall call{player(session.playerId), *this, *clientHeaders};
    auto textOf = [&request](ClientCommandResponse response) {
        response.id = newGuid();
        response.commandMessageId = request.id;
        return writeJson(
            std::shared_ptr<ApplicationMessage>(std::make_shared<ClientCommandResponse>(std::move(response))));
    };
    std::string reply;
    // Makes callOf give this call for the sender. It is taken back right after the attempt,
    // because `call` ends with this function.
    answered = &call;
    Failure failure = attempt(name, [&] {
        ClientCommandResponse response;
        response.result = resultOf(request, call, sessionId);
        // Taken only after resultOf, which fills the changes. The reply is also written within the
        // call, so if that fails, the command is undone.
        response.sideband = call.changes;
        reply = textOf(std::move(response));
    });
    answered = nullptr;
    if (failure) {
        // Starts from an empty response, so that no undone changes go out with the exception.
        ClientCommandResponse response;
        response.exception = exceptionOf(failure, name);
        reply = textOf(std::move(response));
    }
    if (faults.cutAfterCommand == name) {
        // Cleared before the cut, so that it happens once and a repeated command gets through. By
        // now the command is saved, but its reply is not sent.
        faults.cutAfterCommand.clear();
        if (const ServerSession* asking = sessionNow(); asking && asking->client) asking->client->cut();
    }
    bool isLoggedIn = call.isLogin && !failure;
    // May run long after this function if the reply is held, so it keeps ids and looks up the
    // session and the player again. The login moment must follow the reply.
    auto answer = [this, sessionNow, reply = std::move(reply), isLoggedIn, id = call.player.id] {
        if (ServerSession* asking = sessionNow()) asking->send(reply, time);
        if (ServerPlayer* player = isLoggedIn ? findPlayer(id) : nullptr) tell(PlayerMoment::LoggedIn, *player);
    };
    // A held command has already been carried out; only its answer waits.
    if (faults.heldCommands.contains(name))
        heldReplies.push_back(std::move(answer));
    else
        answer();
}

JsonText GameServer::resultOf(const Envelope& request, ServerCall& call, const std::string& sessionId) {
    const auto& [name, parameters] = request.command;
    if (auto refused = faults.refusedCommands.find(name); refused != faults.refusedCommands.end())
        throw ServerRefusal(refused->second.errorCode, refused->second.message);
    auto handler = commands.find(name);
    if (handler == commands.end()) throw ServerRefusal("NOT_IMPLEMENTED", "no page answers " + name);
    checkSize(name, parameters.text.size());
    // Listeners can still refuse the command by throwing, before its parameters are read.
    tell(call, CommandAsked{name});

    const CommandPointer command = handler->second.read(parameters.text);
    const bool isPersistent = command->isPersistent();
    const std::uint64_t content = isPersistent ? std::hash<std::string>()(name + parameters.text) : 0;
    // A command sent in one session and again in the next gets the stored result, and its handler
    // doesn't run twice. Sent twice in one session, it runs twice.
    if (isPersistent)
        for (auto& answered : call.player.get<AnsweredCommands>().entries)
            if (answered.content == content && answered.sessionId != sessionId) return answered.result;
    JsonText result{handler->second.run(call, *command)};
    // Counts only commands whose call succeeds. Repeats answered from the stored entries never get
    // here.
    afterwards([this, name = name] { ++applied[name]; });
    if (isPersistent) {
        // The answer is part of the player's state, so it is saved or undone together with what
        // the command did.
        auto& entries = call.player.change<AnsweredCommands>().entries;
        entries.push_back({sessionId, content, result});
        // The oldest is at the front: the 201st answer pushes out the first.
        if (entries.size() > answeredKept) entries.erase(entries.begin());
    }
    return result;
}

HttpResponse GameServer::respond(const HttpRequest& request) {
    // Handlers are found without the query, but those of `served` still get the full URL.
    const std::string path = request.url.substr(0, request.url.find('?'));
    HttpResponse response{.status = 404};
    Failure failure = attempt(path, [&] {
        if (auto found = requests.find(std::string(enumText(request.method)) + " " + path); found != requests.end()) {
            checkSize(path, request.body.size());
            response = {
                .status = 200, .headers = {{"Content-Type", "application/json"}}, .body = found->second(request.body)};
            return;
        }
        // Goes backwards, because a longer prefix is sorted behind a shorter one.
        for (auto entry = served.rbegin(); entry != served.rend(); ++entry)
            if (path.starts_with(entry->first)) return void(response = entry->second(request));
    });
    // A refusal gives 400 and any other exception 500. A response that was already filled in is
    // dropped if the call fails later, such as while saving.
    return failure ? HttpResponse{.status = failure.as<ServerRefusal>() ? 400 : 500, .body = failure.message()}
                   : response;
}

void GameServer::request(const HttpRequest& request, std::function<void(Reply)> answer) {
    if (faults.httpErrors.count > 0) {
        --faults.httpErrors.count;
        return answer({{.status = faults.httpErrors.status}});
    }
    Reply reply{respond(request)};
    auto& body = reply.response.body;
    // The difference may be negative: 10 bytes with -4 leave 6, and with -20 none. This comes
    // before the range, which then counts from the changed size.
    if (reply.response.status == 200 && faults.wrongSize)
        body.resize(std::max<std::ptrdiff_t>(0, std::ptrdiff_t(body.size()) + faults.wrongSize));
    auto* range = request.headers.find("range");
    std::size_t from = 0;
    bool isRange = range && std::sscanf(range->c_str(), "bytes=%zu-", &from) == 1;
    if (isRange && reply.response.status == 200 && !faults.ignoresRanges) {
        // With 1000 bytes and a start at 400, the client gets 206, "bytes 400-999/1000" and the
        // last 600 bytes. A start at 1000 or beyond gives 416 and an empty body.
        reply.response.status = from < body.size() ? 206 : 416;
        reply.response.headers.add("Content-Range", "bytes " + std::to_string(from) + "-" +
                                                        std::to_string(body.size() - 1) + "/" +
                                                        std::to_string(body.size()));
        body.erase(0, from);
    }
    // Applies to one reply only, so the next request is answered whole.
    if (faults.cutBodyAt) reply.breaksAfter = std::exchange(faults.cutBodyAt, std::nullopt);
    answer(std::move(reply));
}

}
