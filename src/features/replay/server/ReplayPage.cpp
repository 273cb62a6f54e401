#include "account/server/Newcomers.h"
#include "core/text/PlayerText.h"
#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "features/replay/ReplayGameModeData.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/server/KeptReplays.h"
#include "features/replay/service/ReplayCommands.h"
#include "server/GameDataPage.h"
#include "server/Ground.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr int mostReplays = 30;          // that a player may keep
constexpr int mostOfNewcomer = 3;        // more than their first hole needs
constexpr std::size_t mostInVault = 30;  // a player's further one takes the oldest's place
constexpr int longestShotName = 60;      // units

struct ReplayCount {
    int saved = 0;
    // Shots in the vault can be watched by all who know their id there: "player-7/replay-3". They lie with their owner,
    // and stay when they are removed from the owner's list. The oldest one comes first.
    std::vector<std::string> inVault;
    static void describe(Fields<ReplayCount>& f) {
        f("saved", &ReplayCount::saved), f("inVault", &ReplayCount::inVault);
    }
};

GameModeType typeOfMode(const ReplayGameModeData& mode) {
    if (dynamic_cast<const TournamentReplayGameModeData*>(&mode)) return GameModeType::Tournament;
    return dynamic_cast<const BattleReplayGameModeData*>(&mode) ? GameModeType::Battle : GameModeType::H2H;
}

constexpr Duration isWatched = std::chrono::days(3650);

std::string groundNameOf(const ServerPlayer& owner, const std::string& id) { return "shot " + owner.id + "/" + id; }

// Keeps the shots that players like, 30 for each player, with the ground on which they were played: the ball would fly
// through a new hill as if it were not there.
class ReplayPage final : public ServerPage {
public:
    explicit ReplayPage(GameServer& gameServer) : server(gameServer) {
        server.on<GetReplayShotCatalogCommand>(
            [this](ServerCall& call, const GetReplayShotCatalogCommand::Params& client) {
                return GetReplayShotCatalogCommand::Result{catalogOf(call.player, client.clientServiceVersion)};
            });
        server.on<SaveReplayShotCommand>([this](ServerCall& call, const SaveReplayShotCommand::Params& params) {
            return SaveReplayShotCommand::Result{save(call.player, params.replayShotData)};
        });
        server.on<GetReplayShotCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            if (call.player.has<ReplayRecord>(params.replayId))
                return GetReplayShotCommand::Result{call.player.get<ReplayRecord>(params.replayId).shot};
            const std::size_t ownerEnds = std::min(params.replayId.find('/'), params.replayId.size());
            ServerPlayer* owner = server.findPlayer(params.replayId.substr(0, ownerEnds));
            const std::string id = params.replayId.substr(std::min(ownerEnds + 1, params.replayId.size()));
            if (!owner || !std::ranges::count(owner->get<ReplayCount>().inVault, id))
                return GetReplayShotCommand::Result{};
            return GetReplayShotCommand::Result{owner->get<ReplayRecord>(id).shot};
        });
        server.on<SaveReplayShotToVaultCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            ServerPlayer& player = call.player;
            if (!player.has<ReplayRecord>(params.replayId)) return SaveReplayShotToVaultCommand::Result{};
            auto& ids = player.change<ReplayCount>().inVault;
            std::erase(ids, params.replayId);
            for (; ids.size() >= mostInVault; ids.erase(ids.begin()))
                if (!player.has<KeptReplay>(ids.front())) forget(player, ids.front());
            ids.push_back(params.replayId);
            return SaveReplayShotToVaultCommand::Result{player.id + "/" + params.replayId};
        });
        // Single shots are kept, not whole rounds: no page asks for these, and they would take megabytes.
        server.on<GetReplayGameCommand>(
            [](ServerCall&, const ReplayIdParams&) { return GetReplayGameCommand::Result{}; });
        server.on<SaveReplayGameToVaultCommand>(
            [](ServerCall&, const SaveReplayGameToVaultCommand::Params&) -> SaveReplayGameToVaultCommand::Result {
                throw ServerRefusal("NOT_IMPLEMENTED", "rounds are not kept");
            });
        server.on<CopyUserReplayCatalogCommand>(
            [this](ServerCall& call, const CopyUserReplayCatalogCommand::Params& params) {
                ServerPlayer* other = server.findPlayer(params.otherUserId);
                if (!isTester(call) || !other || other == &call.player) return Empty{};
                for (const std::string& id : other->names<KeptReplay>())
                    keep(call.player, other->get<KeptReplay>(id).summary.userId, other->get<ReplayRecord>(id).shot);
                return Empty{};
            });
        server.on<DeleteReplayShotCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            if (!call.player.has<KeptReplay>(params.replayId)) return Empty{};
            call.player.remove<KeptReplay>(params.replayId);
            if (!std::ranges::count(call.player.get<ReplayCount>().inVault, params.replayId))
                forget(call.player, params.replayId);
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
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) {
            for (auto& id : player.names<ReplayRecord>()) leaveGround(server, groundNameOf(player, id));
        });
    }

private:
    void forget(ServerPlayer& player, const std::string& id) {
        player.remove<ReplayRecord>(id);
        leaveGround(server, groundNameOf(player, id));
    }

    std::shared_ptr<ReplayCatalog> catalogOf(ServerPlayer& player, int newestVersion) {
        auto catalog = std::make_shared<ReplayCatalog>();
        catalog->userId = player.id;
        catalog->maxReplays = mostReplays;
        for (const std::string& id : player.names<KeptReplay>()) {
            const auto& kept = player.get<KeptReplay>(id);
            auto summary = std::make_shared<ReplayShotSummary>(kept.summary);
            const std::string ground =
                textOf(groundOf(server, groundNameOf(player, id)), summary->courseAssetName, summary->holeIndex);
            summary->isCompatible =
                !ground.empty() && ground == kept.ground && summary->serviceVersion <= newestVersion;
            catalog->replaySummaries.push_back(std::move(summary));
        }
        return catalog;
    }

    std::string save(ServerPlayer& player, const JsonText& text) { return keep(player, player.id, text); }

    // Returns the new id; none when there is no room, or the record does not tell a whole shot of that golfer.
    std::string keep(ServerPlayer& player, const std::string& golfer, const JsonText& text) {
        const bool isNewHere = Newcomers::contain(server, player.id);
        if (int(player.names<KeptReplay>().size()) >= (isNewHere ? mostOfNewcomer : mostReplays)) return {};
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
        const std::string id = "replay-" + std::to_string(player.get<ReplayCount>().saved + 1);
        const std::string groundName = groundNameOf(player, id);
        keepGround(server, groundName, server.now() + isWatched, shot.courseConfig->manifestId);
        const std::string ground =
            textOf(groundOf(server, groundName), shot.courseConfig->courseAssetName, shot.courseConfig->holeIndex);
        if (ground.empty()) return leaveGround(server, groundName), std::string();

        ++player.change<ReplayCount>().saved;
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
        return id;
    }

    // A text that changes with what a ball may touch on a hole, and not with trees or colours; empty for a hole that is
    // not there.
    std::string textOf(const Ground& ground, const std::string& course, int hole) {
        const auto& courses = gameDataOf(server).courseConfig;
        const bool isKnown = std::ranges::any_of(courses, [&](auto& each) { return each.second->asset == course; });
        const std::string name = "meshes/courses/" + course + formatted("/hole-%02d-solid.glb", hole);
        const Folder made(ground.made);
        if (!isKnown || !made.exists(name)) return {};
        auto& [written, text] = grounds[made.at(name).string()];
        const auto now = std::filesystem::last_write_time(made.at(name));
        if (std::exchange(written, now) != now) text = ContentHash().add(*made.read(name)).text();
        return text;
    }

    GameServer& server;
    std::map<std::string, std::pair<std::filesystem::file_time_type, std::string>> grounds;  // by their files
};

const ServerPageClass<ReplayPage> replayPage;

}

}
