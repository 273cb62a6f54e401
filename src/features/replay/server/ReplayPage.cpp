#include "core/text/PlayerText.h"
#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "features/replay/ReplayGameModeData.h"
#include "features/replay/record/ReplayGameData.h"
#include "features/replay/server/KeptReplays.h"
#include "features/replay/service/ReplayCommands.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr int mostReplays = 30;  // that a player may keep
// A player's further one takes the oldest's place.
constexpr std::size_t mostInVault = 30, mostRoundsInVault = 3;
constexpr int longestShotName = 60;  // units
// Bytes of all that a player keeps here together. A shot mostly has 18 KB, and 80 KB if a finger moves for the whole of
// its 40 seconds; a round of ninety strokes has 2 MB. So 60 such shots and three such rounds have 11 MB.
constexpr std::int64_t mostOfPlayer = 12 << 20;

struct RoundRecord {  // of all players
    JsonText round;
    static void describe(Fields<RoundRecord>& f) { f("round", &RoundRecord::round); }
};
struct ReplayCount {
    int saved = 0, rounds = 0;
    std::int64_t bytes = 0;  // of all of them
    // Their ids in the vault, the oldest first.
    std::vector<std::string> inVault, roundsInVault;
    static void describe(Fields<ReplayCount>& f) {
        f("saved", &ReplayCount::saved), f("rounds", &ReplayCount::rounds), f("bytes", &ReplayCount::bytes);
        f("inVault", &ReplayCount::inVault), f("roundsInVault", &ReplayCount::roundsInVault);
    }
};

GameModeType typeOfMode(const ReplayGameModeData& mode) {
    if (dynamic_cast<const TournamentReplayGameModeData*>(&mode)) return GameModeType::Tournament;
    return dynamic_cast<const BattleReplayGameModeData*>(&mode) ? GameModeType::Battle : GameModeType::H2H;
}

// Keeps the shots that players like, 30 for each player. A shot can be watched as long as the ground is the one on
// which it was played: the ball would fly through a new hill as if it were not there.
class ReplayPage final : public ServerPage {
public:
    explicit ReplayPage(GameServer& server) : server(server) {
        server.on<GetReplayShotCatalogCommand>(
            [this](ServerCall& call, const GetReplayShotCatalogCommand::Params& client) {
                return GetReplayShotCatalogCommand::Result{catalogOf(call.player, client.clientServiceVersion)};
            });
        server.on<SaveReplayShotCommand>([this](ServerCall& call, const SaveReplayShotCommand::Params& params) {
            return SaveReplayShotCommand::Result{save(call.player, params.replayShotData)};
        });
        server.on<GetReplayShotCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            ServerState& owner = call.player.has<ReplayRecord>(params.replayId) ? call.player : this->server.shared();
            return GetReplayShotCommand::Result{owner.get<ReplayRecord>(params.replayId).shot};
        });
        server.on<SaveReplayShotToVaultCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            if (!call.player.has<ReplayRecord>(params.replayId)) return SaveReplayShotToVaultCommand::Result{};
            const std::string id = call.player.id + "-" + params.replayId;  // the same for the same shot
            auto& count = call.player.change<ReplayCount>();
            const ReplayRecord& shot = call.player.get<ReplayRecord>(params.replayId);
            const bool isKept = keepInVault(count, count.inVault, id, mostInVault, shot);
            return SaveReplayShotToVaultCommand::Result{isKept ? id : ""};
        });
        server.on<GetReplayGameCommand>([this](ServerCall&, const ReplayIdParams& params) {
            return GetReplayGameCommand::Result{this->server.shared().get<RoundRecord>(params.replayId).round};
        });
        server.on<SaveReplayGameToVaultCommand>(
            [this](ServerCall& call, const SaveReplayGameToVaultCommand::Params& params) {
                return SaveReplayGameToVaultCommand::Result{saveRound(call.player, params.replayGameData)};
            });
        server.on<CopyUserReplayCatalogCommand>(
            [this](ServerCall& call, const CopyUserReplayCatalogCommand::Params& params) {
                ServerPlayer* other = this->server.findPlayer(params.otherUserId);
                if (!isTester(call) || !other || other == &call.player) return Empty{};
                for (const std::string& id : other->names<KeptReplay>())
                    keep(call.player, other->get<KeptReplay>(id).summary.userId, other->get<ReplayRecord>(id).shot);
                return Empty{};
            });
        server.on<DeleteReplayShotCommand>([](ServerCall& call, const ReplayIdParams& params) {
            if (!call.player.has<KeptReplay>(params.replayId)) return Empty{};
            call.player.change<ReplayCount>().bytes -= sizeOf(call.player.get<ReplayRecord>(params.replayId));
            call.player.remove<KeptReplay>(params.replayId);
            call.player.remove<ReplayRecord>(params.replayId);
            return Empty{};
        });
        server.on<RenameReplayShotCommand>([](ServerCall& call, const RenameReplayShotCommand::Params& params) {
            const std::string name = oneLine(params.replayShotName, longestShotName);
            if (call.player.has<KeptReplay>(params.replayId) && !name.empty())
                call.player.change<KeptReplay>(params.replayId).summary.replayShotName = name;
            return Empty{};
        });
        server.on<SetFavoriteReplayShotCommand>(
            [](ServerCall& call, const SetFavoriteReplayShotCommand::Params& params) {
                if (call.player.has<KeptReplay>(params.replayId))
                    call.player.change<KeptReplay>(params.replayId).summary.isFavorite = params.isFavorite;
                return Empty{};
            });
    }

private:
    std::shared_ptr<ReplayCatalog> catalogOf(ServerPlayer& player, int newestVersion) {
        auto catalog = std::make_shared<ReplayCatalog>();
        catalog->userId = player.id;
        catalog->maxReplays = mostReplays;
        for (const std::string& id : player.names<KeptReplay>()) {
            const auto& kept = player.get<KeptReplay>(id);
            auto summary = std::make_shared<ReplayShotSummary>(kept.summary);
            const std::string& ground = groundOf(summary->courseAssetName, summary->holeIndex);
            summary->isCompatible =
                !ground.empty() && ground == kept.ground && summary->serviceVersion <= newestVersion;
            catalog->replaySummaries.push_back(std::move(summary));
        }
        return catalog;
    }

    static std::int64_t sizeOf(const ReplayRecord& shot) { return std::int64_t(shot.shot.text.size()); }
    static std::int64_t sizeOf(const RoundRecord& round) { return std::int64_t(round.round.text.size()); }

    // Where there are too many, the oldest ones make room. False if the record is too large all the same.
    template <class Record>
    bool keepInVault(ReplayCount& count, std::vector<std::string>& ids, const std::string& id, std::size_t most,
                     const Record& record) {
        ServerState& vault = server.shared();
        const auto remove = [&](const std::string& old) {
            count.bytes -= sizeOf(vault.get<Record>(old));
            vault.remove<Record>(old);
        };
        if (std::erase(ids, id)) remove(id);
        for (; ids.size() >= most; ids.erase(ids.begin())) remove(ids.front());
        if (count.bytes + sizeOf(record) > mostOfPlayer) return false;
        ids.push_back(id);
        count.bytes += sizeOf(record);
        vault.change<Record>(id) = record;
        return true;
    }

    std::string saveRound(ServerPlayer& player, const JsonText& text) {
        ReplayGameData round;
        try {
            readJsonInto(round, text.text);
        } catch (const JsonError&) {
            return {};
        }
        if (round.userId != player.id || round.replayShotsData.empty()) return {};
        ReplayCount& count = player.change<ReplayCount>();
        const std::string id = player.id + "-round-" + std::to_string(++count.rounds);
        return keepInVault(count, count.roundsInVault, id, mostRoundsInVault, RoundRecord{text}) ? id : "";
    }

    std::string save(ServerPlayer& player, const JsonText& text) { return keep(player, player.id, text); }

    // Returns the new id; none when there is no room, or the record does not tell a whole shot of that golfer.
    std::string keep(ServerPlayer& player, const std::string& golfer, const JsonText& text) {
        if (int(player.names<KeptReplay>().size()) >= mostReplays) return {};
        if (player.get<ReplayCount>().bytes + std::int64_t(text.text.size()) > mostOfPlayer) return {};
        ReplayShotData shot;
        try {
            readJsonInto(shot, text.text);
        } catch (const JsonError&) {
            return {};
        }
        const auto& limits = gameDataOf(server).replayConfig;
        const bool isTooLong = limits && int(shot.userActions.size()) >= limits->maxReplayUserActions;
        if (shot.userId != golfer || isTooLong || !shot.isDataValid() || !shot.isWhole() || !shot.gameModeData ||
            !shot.courseConfig)
            return {};
        const std::string ground = groundOf(shot.courseConfig->courseAssetName, shot.courseConfig->holeIndex);
        if (ground.empty()) return {};

        const std::string id = "replay-" + std::to_string(++player.change<ReplayCount>().saved);
        KeptReplay& kept = player.change<KeptReplay>(id);
        kept.ground = ground;
        ReplayShotSummary& summary = kept.summary;
        summary.replayId = id, summary.userId = golfer;
        summary.replayShotName = shot.defaultShotName;
        summary.courseAssetName = shot.courseConfig->courseAssetName;
        summary.courseDisplayName = shot.courseConfig->courseDisplayName;
        summary.holeIndex = shot.courseConfig->holeIndex, summary.eventHoleIndex = shot.eventHoleIndex;
        summary.eventName = shot.gameModeData->eventName(), summary.gameModeType = typeOfMode(*shot.gameModeData);
        summary.createdDate = server.now();
        summary.serviceVersion = shot.serviceVersion;
        player.change<ReplayRecord>(id).shot = text;
        player.change<ReplayCount>().bytes += std::int64_t(text.text.size());
        return id;
    }

    // A text that changes with what a ball may touch on a hole, and not with trees or colours; empty for a hole that is
    // not there. Read once: new holes come with a new start.
    const std::string& groundOf(const std::string& course, int hole) {
        auto [found, isNew] = grounds.try_emplace({course, hole});
        if (!isNew) return found->second;
        const auto& courses = gameDataOf(server).courseConfig;
        const bool isKnown = std::ranges::any_of(courses, [&](auto& each) { return each.second->asset == course; });
        const std::string name = "meshes/courses/" + course + formatted("/hole-%02d-solid.glb", hole);
        if (const auto ground = isKnown ? Folder(server.settings().made).read(name) : std::nullopt)
            found->second = ContentHash().add(*ground).text();
        return found->second;
    }

    GameServer& server;
    std::map<std::pair<std::string, int>, std::string> grounds;
};

const ServerPageClass<ReplayPage> replayPage;

}

}
