/*
 * Answers the commands with which players keep, list, watch, rename and remove single shots. A
 * saved shot is parsed and checked, its ground is held under the shot's own name, and then a
 * summary and the raw text are stored separately under one id. The list compares the stored text
 * of the ground with a fresh one to tell whether a shot can still be watched. A shot's record and
 * ground are shared by the player's list and vault, and go only when neither needs them.
 */
#include "account/server/Newcomers.h"
#include "core/text/PlayerText.h"
#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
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

// `saved` counts all shots ever kept and is not lowered when one is removed, so an id is not given
// twice.
struct ReplayCount {
    int saved = 0;
    // Shots in the vault can be watched by all who know their id there: "player-7/replay-3". They lie with their owner,
    // and stay when they are removed from the owner's list. The oldest one comes first.
    std::vector<std::string> inVault;
    static void describe(Fields<ReplayCount>& f) {
        f("saved", &ReplayCount::saved), f("inVault", &ReplayCount::inVault);
    }
};

// A mode that is neither a tournament nor a battle counts as H2H.
GameModeType typeOfMode(const ReplayGameModeData& mode) {
    if (dynamic_cast<const TournamentReplayGameModeData*>(&mode)) return GameModeType::Tournament;
    return dynamic_cast<const BattleReplayGameModeData*>(&mode) ? GameModeType::Battle : GameModeType::H2H;
}

constexpr Duration groundStays = std::chrono::days(3650);  // that a shot was played on

// The owner is part of the name because ids are counted for each player: two players can both have
// a "replay-1".
std::string groundNameOf(const ServerPlayer& owner, const std::string& id) { return "shot " + owner.id + "/" + id; }

// The course and the mode must be there; read() has made sure of that. The id and the date are set
// by keep(), and isCompatible by catalogOf().
ReplayShotSummary summaryOf(const ReplayShotData& shot) {
    ReplayShotSummary summary;
    summary.userId = shot.userId;
    summary.replayShotName = shot.defaultShotName;
    summary.courseAssetName = shot.courseConfig->courseAssetName;
    summary.courseDisplayName = shot.courseConfig->courseDisplayName;
    summary.holeIndex = shot.courseConfig->holeIndex;
    summary.eventHoleIndex = shot.eventHoleIndex;
    summary.eventName = shot.gameModeData->eventName();
    summary.gameModeType = typeOfMode(*shot.gameModeData);
    summary.serviceVersion = shot.serviceVersion;
    return summary;
}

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
            // The player is also given as the golfer, so a record that names another user is not
            // kept.
            return SaveReplayShotCommand::Result{keep(call.player, call.player.id, params.replayShotData)};
        });
        server.on<GetReplayShotCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            return GetReplayShotCommand::Result{find(call.player, params.replayId)};
        });
        server.on<SaveReplayShotToVaultCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            return SaveReplayShotToVaultCommand::Result{putInVault(call.player, params.replayId)};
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
                // Anyone who is no tester gets the same empty answer as for an unknown player.
                // Copying from oneself is left out as well, since keep() would add to the list
                // that is being walked.
                if (!isTester(call) || !other || other == &call.player) return Empty{};
                // The golfer is the one named in the summary, not the player who asks, or read()
                // would turn the record away. keep() makes a new id and a new summary, so changed
                // names and favourite marks are not copied. Once the list is full, the remaining
                // shots are passed over.
                for (const std::string& id : other->names<KeptReplay>())
                    keep(call.player, other->get<KeptReplay>(id).summary.userId, other->get<ReplayRecord>(id).shot);
                return Empty{};
            });
        server.on<DeleteReplayShotCommand>([this](ServerCall& call, const ReplayIdParams& params) {
            if (!call.player.has<KeptReplay>(params.replayId)) return Empty{};
            call.player.remove<KeptReplay>(params.replayId);
            // A shot that is still in the vault keeps its record and ground, as others may watch
            // it; putInVault() lets go of them when its turn comes.
            if (!std::ranges::count(call.player.get<ReplayCount>().inVault, params.replayId))
                forget(call.player, params.replayId);
            return Empty{};
        });
        server.on<RenameReplayShotCommand>([](ServerCall& call, const RenameReplayShotCommand::Params& params) {
            const std::string name = oneLine(params.replayShotName, longestShotName);
            // The text is first brought into one line of limited length. If nothing is left of it,
            // the old name stays.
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
            // Goes by the records and not by the list, so that shots which are left only in the
            // vault give back their ground too.
            for (auto& id : player.names<ReplayRecord>()) leaveGround(server, groundNameOf(player, id));
        });
    }

private:
    // The player's own shot, or one in somebody's vault.
    JsonText find(ServerPlayer& player, const std::string& id) {
        // This also finds an own shot that has left the list but is still in the vault.
        if (player.has<ReplayRecord>(id)) return player.get<ReplayRecord>(id).shot;
        const std::size_t slash = id.find('/');
        // "player-7/replay-3" is split into the owner "player-7" and the id "replay-3". An id
        // without a slash has no owner and gives an empty text.
        ServerPlayer* owner = slash == id.npos ? nullptr : server.findPlayer(id.substr(0, slash));
        // The owner's other shots are not shown: only an id that stands in the vault is answered.
        if (!owner || !std::ranges::count(owner->get<ReplayCount>().inVault, id.substr(slash + 1))) return {};
        return owner->get<ReplayRecord>(id.substr(slash + 1)).shot;
    }

    // Returns the id in the vault; none if the player has no such shot.
    std::string putInVault(ServerPlayer& player, const std::string& id) {
        if (!player.has<ReplayRecord>(id)) return {};
        auto& ids = player.change<ReplayCount>().inVault;
        // An id that is already there moves to the end and takes no second place. With 30 in the
        // vault, 29 remain after this, and the loop removes nothing.
        std::erase(ids, id);
        while (ids.size() >= mostInVault) {
            // The oldest one loses its record only if the owner's list no longer has it; otherwise
            // it just leaves the vault.
            if (!player.has<KeptReplay>(ids.front())) forget(player, ids.front());
            ids.erase(ids.begin());
        }
        ids.push_back(id);
        return player.id + "/" + id;
    }

    // Removes the record and its ground together. Callers first make sure that neither the list
    // nor the vault needs the shot.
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
            // A copy, because isCompatible depends on the client that asks and on the ground as it
            // is now; the stored summary stays unchanged.
            auto summary = std::make_shared<ReplayShotSummary>(kept.summary);
            const std::string ground =
                textOf(groundOf(server, groundNameOf(player, id)), summary->courseAssetName, summary->holeIndex);
            // All three must hold: the hole is found, its text equals the one stored with the
            // shot, and the client knows the format. A shot of version 2 is not compatible for a
            // client whose newest version is 1.
            summary->isCompatible =
                !ground.empty() && ground == kept.ground && summary->serviceVersion <= newestVersion;
            catalog->replaySummaries.push_back(std::move(summary));
        }
        return catalog;
    }

    bool hasRoom(ServerPlayer& player) const {
        // Only shots in the list count, not those that are left in the vault alone. A newcomer
        // with 3 kept shots has no room for a fourth.
        const int most = Newcomers::contain(server, player.id) ? mostOfNewcomer : mostReplays;
        return int(player.names<KeptReplay>().size()) < most;
    }

    // None if the text does not tell a whole shot of that golfer.
    std::unique_ptr<ReplayShotData> read(const std::string& golfer, const JsonText& text) const {
        auto shot = std::make_unique<ReplayShotData>();
        try {
            readJsonInto(*shot, text.text);
        } catch (const JsonError&) {
            return nullptr;
        }
        const auto& limits = gameDataOf(server).replayConfig;
        // The limit itself is already too long: with a limit of 500, a shot with 499 actions
        // passes and one with 500 does not. Without a configuration there is no limit.
        const bool isTooLong = limits && int(shot->userActions.size()) >= limits->maxReplayUserActions;
        const bool isWhole = shot->isDataValid() && shot->isWhole() && shot->gameModeData && shot->courseConfig;
        return shot->userId == golfer && isWhole && !isTooLong ? std::move(shot) : nullptr;
    }

    // Returns the new id; none when there is no room, or the record is none of that golfer's.
    std::string keep(ServerPlayer& player, const std::string& golfer, const JsonText& text) {
        // Room is checked first, so a text is not parsed when it could not be kept anyway.
        const auto shot = hasRoom(player) ? read(golfer, text) : nullptr;
        if (!shot) return {};
        const ReplayCourseConfig& course = *shot->courseConfig;
        // After 4 saved shots the next one is "replay-5", even if some of the 4 have been removed.
        const std::string id = "replay-" + std::to_string(player.get<ReplayCount>().saved + 1);
        const std::string groundName = groundNameOf(player, id);
        // The ground must be held before its text is made, since the text is read through this
        // name. The manifest comes from the shot's own course.
        keepGround(server, groundName, server.now() + groundStays, course.manifestId);
        const std::string ground = textOf(groundOf(server, groundName), course.courseAssetName, course.holeIndex);
        // The hole is not on that ground. The hold is given back, and as nothing has been counted
        // yet, the next attempt uses the same id.
        if (ground.empty()) {
            leaveGround(server, groundName);
            return {};
        }
        ++player.change<ReplayCount>().saved;
        KeptReplay& kept = player.change<KeptReplay>(id);
        kept = {summaryOf(*shot), ground};
        kept.summary.replayId = id;
        kept.summary.createdDate = server.now();
        // Stores the text as it came; the parsed shot served only for the checks and the summary.
        player.change<ReplayRecord>(id).shot = text;
        return id;
    }

    // A text that changes with what a ball may touch on a hole, and not with trees or colours; empty for a hole that is
    // not there.
    std::string textOf(const Ground& ground, const std::string& course, int hole) {
        const auto& courses = gameDataOf(server).courseConfig;
        // The course's name comes from the record and becomes part of a path, so it must be the
        // asset of a known course before a file is looked up.
        const bool isKnown = std::ranges::any_of(courses, [&](auto& each) { return each.second->asset == course; });
        // Hole 7 gives "hole-07-solid.glb" in the folder of the course.
        const std::string name = "meshes/courses/" + course + formatted("/hole-%02d-solid.glb", hole);
        const Folder made(ground.made);
        if (!isKnown || !made.exists(name)) return {};
        auto& [written, text] = grounds[made.at(name).string()];
        const auto now = std::filesystem::last_write_time(made.at(name));
        // The file is read and hashed only when its time of writing differs from the remembered
        // one. Listing many shots from one hole's file therefore hashes it once.
        if (std::exchange(written, now) != now) text = ContentHash().add(*made.read(name)).text();
        return text;
    }

    GameServer& server;
    // Each path maps to the time of writing that was last seen and the text made from the file
    // then.
    std::map<std::string, std::pair<std::filesystem::file_time_type, std::string>> grounds;  // by their files
};

const ServerPageClass<ReplayPage> replayPage;

}

}
