#include "features/replay/server/SpectatorPage.h"

#include "features/replay/GameModeEvents.h"
#include "features/replay/service/SpectatorCommands.h"

namespace Game {

namespace {

constexpr std::size_t mostBytes = 8 << 20;  // of a round, as it came; nobody plays one that has as many
constexpr std::size_t packetsOfMessage = 500;
constexpr Duration patience = 60s;    // of those who watch a player who is gone
constexpr Duration longestAway = 1h;  // as a session lasts: then the player's game begins anew
constexpr Duration residentsStep = 250ms;

// Brings rounds to those who watch them, while they are played. A stream is one round, and lives as long as that: a
// watcher who comes later gets all of it at once. Nothing is kept when the process ends, because clients begin anew
// then as well.
class SpectatorPage final : public ServerPage {
public:
    explicit SpectatorPage(GameServer& server) : server(server) {
        server.receive<SpectatorStreamMessage>([this](ServerCall& call, const SpectatorStreamMessage& message) {
            for (auto& packet : message.packets) take(call, packet);
            const auto stream = streams.find(call.player.id);
            if (stream != streams.end() && (stream->second.bytes += call.bytes) > mostBytes) end(call.player.id);
        });
        server.on<SubscribeTournamentSpectatorStreamCommand>(
            [this](ServerCall& call, const SubscribeTournamentSpectatorStreamCommand::Params& params) {
                return watch(call, GameModeType::Tournament, params.tournamentId, params.userId);
            });
        server.on<SubscribeBattleSpectatorStreamCommand>(
            [this](ServerCall& call, const SubscribeBattleSpectatorStreamCommand::Params& params) {
                return watch(call, GameModeType::Battle, params.battleId, params.userId);
            });
        server.on<UnsubscribeSpectatorStreamCommand>([this](ServerCall& call, const Empty&) {
            return SpectatorStreamResult{leave(call.player.id), {}};
        });
        server.hear<StreamAsked>(
            [this](ServerCall&, const StreamAsked& asked) { asked.isThere = hasBegun(asked.userId); });
        server.when(PlayerMoment::Lost, [this](ServerPlayer& player) { waitFor(player.id); });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            leave(player.id);
            if (hasBegun(player.id)) end(player.id);
        });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) {
            if (const auto stream = streams.find(player.id); stream != streams.end()) stopWaiting(stream->second);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { leave(player.id), end(player.id); });
    }

private:
    struct Stream {
        std::string id;
        SpectatorStreamPackets packets;  // none for a resident, whose round is made anew for each watcher
        std::size_t bytes = 0;
        std::set<std::string> watchers;
        GameServer::Timer waiting = 0;
    };
    struct Watcher {
        std::string streamId, userId;               // of the golfer who is watched
        std::unique_ptr<WatchedResident> resident;  // none when that is a player
    };

    // --- for players

    void take(ServerCall& call, const std::shared_ptr<SpectatorStreamPacket>& packet) {
        const std::string& id = call.player.id;
        if (const auto* begin = dynamic_cast<const InitializeSpectatorGamePacket*>(packet.get())) {
            bool isWanted = false;
            if (begin->userId == id) server.tell(call, StreamOffered{begin->matchId, isWanted});
            if (!isWanted) return;
            if (hasBegun(id)) end(id);  // the round before
        } else if (!hasBegun(id)) {
            return;
        }
        Stream& stream = streamOf(id);
        stopWaiting(stream);
        stream.packets.push_back(packet);
        for (auto& watcher : stream.watchers) send(watcher, stream.id, {packet});
        if (isLast(*packet)) forget(id);
    }
    // There may be a stream before that: for those who wait.
    bool hasBegun(const std::string& userId) const {
        const auto stream = streams.find(userId);
        return stream != streams.end() && !stream->second.packets.empty();
    }
    static bool isLast(const SpectatorStreamPacket& packet) {
        const auto* told = dynamic_cast<const SpectatorGameActionPacket*>(&packet);
        return told && std::ranges::any_of(told->gameActions, [](auto& action) {
                   return dynamic_cast<const GameModeEndedEvent*>(action.get());
               });
    }

    Stream& streamOf(const std::string& userId) {
        Stream& stream = streams[userId];
        if (stream.id.empty()) stream.id = newStreamId(userId);
        return stream;
    }
    std::string newStreamId(const std::string& userId) { return userId + "-" + std::to_string(++lastStream); }

    // Tells the watchers that the stream is over. If the round has told them itself, `forget` is enough.
    void end(const std::string& userId) {
        if (!streams.contains(userId)) return;
        sendWatchersAway(userId);
        forget(userId);
    }
    void forget(const std::string& userId) {
        Stream& stream = streams.at(userId);
        stopWaiting(stream);
        for (auto& watcher : stream.watchers) watchers.erase(watcher);
        streams.erase(userId);
    }
    void sendWatchersAway(const std::string& userId) {
        Stream& stream = streams.at(userId);
        SpectatorStreamResetMessage reset;
        reset.streamId = stream.id;
        for (auto& watcher : std::exchange(stream.watchers, {})) {
            if (auto* player = server.findPlayer(watcher)) player->push<SpectatorTopic>(reset);
            watchers.erase(watcher);
        }
    }

    // The round outlives the patience of those who watch: a player who comes back goes on with it, and doesn't send its
    // beginning again.
    void waitFor(const std::string& userId) {
        const auto stream = streams.find(userId);
        if (stream == streams.end() || stream->second.waiting) return;
        stream->second.waiting = server.later(patience, [this, userId] {
            sendWatchersAway(userId);
            streams.at(userId).waiting = server.later(longestAway, [this, userId] { end(userId); });
        });
    }
    void stopWaiting(Stream& stream) {
        if (stream.waiting) server.callOff(std::exchange(stream.waiting, 0));
    }

    // --- for watchers

    SpectatorStreamResult watch(ServerCall& call, GameModeType mode, const std::string& eventId,
                                const std::string& userId) {
        const std::string id = call.player.id;
        leave(id);
        bool isPlaying = false;
        Watcher watcher{.streamId = {}, .userId = userId, .resident = nullptr};
        if (userId != id) server.tell(call, WatchAsked{mode, eventId, userId, isPlaying, watcher.resident});
        if (!isPlaying) return {{}, ServiceException{"", "NOT_PLAYING", "spectator"}};
        if (watcher.resident) {
            watcher.streamId = newStreamId(userId);
            if (!residents) residents = server.every(residentsStep, [this] { playResidents(); });
        } else {
            Stream& stream = streamOf(userId);
            watcher.streamId = stream.id;
            stream.watchers.insert(id);
            sendAll(id, stream.id, stream.packets);
        }
        const std::string streamId = watcher.streamId;
        watchers[id] = std::move(watcher);
        return {streamId, {}};
    }

    std::string leave(const std::string& id) {
        const auto found = watchers.find(id);
        if (found == watchers.end()) return {};
        const auto watched = streams.find(found->second.userId);
        if (watched != streams.end()) {
            watched->second.watchers.erase(id);
            if (watched->second.packets.empty() && watched->second.watchers.empty()) end(watched->first);
        }
        const std::string streamId = found->second.streamId;
        watchers.erase(found);
        return streamId;
    }

    void playResidents() {
        bool hasAny = false;
        for (auto& [id, watcher] : watchers) {
            if (!watcher.resident) continue;
            hasAny = true;
            server.later({}, [this, id = id] {  // each in a call of its own
                if (auto watching = watchers.find(id); watching != watchers.end() && watching->second.resident)
                    sendAll(id, watching->second.streamId, watching->second.resident->until(server.now()));
            });
        }
        if (!hasAny) server.callOff(std::exchange(residents, 0));
    }

    void sendAll(const std::string& watcher, const std::string& streamId, const SpectatorStreamPackets& packets) {
        for (std::size_t from = 0; from < packets.size(); from += packetsOfMessage) {
            const std::size_t to = std::min(from + packetsOfMessage, packets.size());
            send(watcher, streamId, {packets.begin() + std::ptrdiff_t(from), packets.begin() + std::ptrdiff_t(to)});
        }
    }
    void send(const std::string& watcher, const std::string& streamId, SpectatorStreamPackets packets) {
        SpectatorStreamMessage message;
        message.streamId = streamId;
        message.packets = std::move(packets);
        if (auto* player = server.findPlayer(watcher)) player->push<SpectatorTopic>(std::move(message));
    }

    GameServer& server;
    std::map<std::string, Stream> streams;    // by the player who is watched
    std::map<std::string, Watcher> watchers;  // by the one who watches
    int lastStream = 0;
    GameServer::Timer residents = 0;
};

const ServerPageClass<SpectatorPage> spectatorPage;

}

}
