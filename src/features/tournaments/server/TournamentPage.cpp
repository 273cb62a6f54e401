#include "account/server/AccountPage.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/tournaments/server/TournamentEntries.h"

namespace Game {

namespace {

// The tournaments' side of all commands; what happens to a player's entry stands in TournamentEntryPage.h.
class TournamentPage : public ServerPage {
public:
    explicit TournamentPage(GameServer& server)
        : server(server), plans(server), tables(server, plans), entries(server, plans, tables) {
        server.on<PlayTournamentCommand>([this](ServerCall& call, const PlayTournamentCommand::Params& params) {
            return entries.play(call, params);
        });
        server.on<RejoinTournamentCommand>([this](ServerCall& call, const TournamentCommand::Params& params) {
            const char* why = entries.rejoin(call, params.tournamentId);
            RejoinTournamentCommand::Result result;
            if (why) result.exception = ServiceException{"", why, "tournament"};
            return result;
        });
        server.on<GetTournamentRewardsCommand>([this](ServerCall&, const TournamentCommand::Params& params) {
            GetTournamentRewardsCommand::Result result;
            if (const auto tournament = plans.find(params.tournamentId))
                result.tournamentConfig = std::make_shared<TournamentConfigItem>(*tournament->config);
            return result;
        });
        server.on<GetGlobalTournamentLeaderboardCommand>(
            [this](ServerCall& call, const GetGlobalTournamentLeaderboardCommand::Params& params) {
                const auto board = CoinsBoard::of(call, PlayedIn::Tournament, params.leaderboardSpan);
                using Entry = TournamentLeaderboardEntry;
                return GetGlobalTournamentLeaderboardCommand::Result{CoinsBoard::as<Entry>(board.top),
                                                                     CoinsBoard::as<Entry>(board.around)};
            });
        server.on<ForfeitTournamentMatchCommand>([this](ServerCall& call, const TournamentCommand::Params& params) {
            return ForfeitTournamentMatchCommand::Result{entries.giveUp(call, params.tournamentId)};
        });
        server.on<GetTournamentInfoCommand>([this](ServerCall& call, const TournamentCommand::Params& params) {
            const auto tournament = plans.find(params.tournamentId);
            return GetTournamentInfoCommand::Result{tournament ? asSeenBy(call.player, tournament) : nullptr};
        });
        server.on<GetTournamentLeaderboardCommand>([this](ServerCall&,
                                                          const GetTournamentLeaderboardCommand::Params& params) {
            GetTournamentLeaderboardCommand::Result result;
            if (const auto group = tables.findGroup(params.tournamentInstanceId))
                result.leaderboard = std::make_shared<TournamentLeaderboard>(tables.table(*group, params.stageIndex));
            return result;
        });
        server.on<GetLatestTournamentEntriesCommand>(
            [this](ServerCall& call, const GetLatestTournamentEntriesCommand::Params& params) {
                GetLatestTournamentEntriesCommand::Result result;
                for (auto& id : params.tournamentInstanceIds)
                    if (const auto group = tables.findGroup(id))
                        for (auto& row : tables.table(*group, std::nullopt))
                            if (row.userId == call.player.id) result.tournamentEntries.insert(id, row);
                return result;
            });

        judgeMatches<RoundReferee>(
            server, [this](ServerCall& call, const std::string& id) { return entries.refereeOf(call, id); },
            [this](ServerCall& call, const RoundReferee& referee) {
                entries.keepUp(call, referee.id);
                if (referee.counted) showToOthers(call.player.id, referee.round, *referee.counted);
            });

        plans.whenChanged([this](const TournamentPlans::Change& change) {
            if (change.what == EventChange::Ended) entries.close(*change.tournament, change.stage);
            if (change.what == EventChange::NextStage) entries.close(*change.tournament, change.stage - 1);
            hasChanged = true;
        });
        // Once, also where the server has slept for weeks: hundreds of schedules would be megabytes for each player.
        server.every(1s, [this] {
            if (std::exchange(hasChanged, false)) tellEverybody();
        });
        server.every(looksForNewOnes, [this] {
            if (std::ranges::any_of(plans.shown(this->server.now()),
                                    [this](auto& tournament) { return !toldOf.contains(tournament->id); }))
                tellEverybody();
        });
        server.hear<CupAboutToEnd>([this](ServerCall&, const CupAboutToEnd&) { plans.catchUp(); });
        server.when(PlayerMoment::Came, [](ServerPlayer& player) { forgetEndedRounds(player); });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) { tellSchedule(player); });
        // Some let in only who has the pass of the season.
        server.hear<ThingBought>([this](ServerCall& call, const ThingBought& bought) {
            if (!bought.storeItemId.starts_with("store.rewardSeason.")) return;
            this->server.later({}, [this, id = call.player.id] {
                if (ServerPlayer* player = this->server.findPlayer(id)) tellSchedule(*player);
            });
        });
    }

private:
    // Without what places pay: the client asks for that.
    std::shared_ptr<TournamentInfo> asSeenBy(ServerPlayer& player, const TournamentPointer& tournament) {
        auto info = std::make_shared<TournamentInfo>();
        info->id = tournament->id;
        info->config = std::make_shared<TournamentConfigItem>(*tournament->config);
        info->config->imageUrl = pictureAddress(server.callOf(player), info->config->imageUrl);
        info->qualificationStatus = qualificationOf(player, tables, *tournament->config);
        info->userEligible = info->qualificationStatus == TournamentQualification::QUALIFIED;
        for (auto& division : info->config->divisions) {
            division.rewardPreview.reset();
            const TournamentGroup group{tournament, division.divisionType};
            info->divisionCohorts[division.divisionType] = CohortInfo{group.id()};
            if (division.maxParticipants > 0 && tables.golfers(group) >= division.maxParticipants)
                info->filledDivisions.insert(division.divisionType);
        }
        return info;
    }
    void tellEverybody() {
        toldOf.clear();
        for (auto& tournament : plans.shown(server.now())) toldOf.insert(tournament->id);
        for (ServerPlayer* player : server.connectedPlayers()) tellSchedule(*player);
    }
    void tellSchedule(ServerPlayer& player) {
        TournamentScheduleUpdatedMessage schedule;
        for (auto& tournament : plans.shown(server.now()))
            schedule.scheduledTournaments.push_back(asSeenBy(player, tournament));
        player.push<TournamentTopic>(std::move(schedule));
    }

    // Whoever plays the same hole of the same tournament sees the ball fly.
    void showToOthers(const std::string& userId, const TournamentRound& round,
                      const StrokePlayUserShotTakenAction& shot) {
        for (ServerPlayer* other : server.connectedPlayers()) {
            if (other->id == userId) continue;
            const std::string matchId = entries.roundUnderWay(*other, round.eventId);
            if (matchId.empty() || !isListening(*other, matchId)) continue;
            const TournamentRound& his = other->get<TournamentRound>(matchId);
            if (his.stage != round.stage || his.holeIndex() != shot.stageIndex) continue;
            auto seen = std::make_shared<StrokePlayUserShotTakenAction>(shot);
            seen->matchId = matchId;
            auto event = std::make_shared<UserMatchActionEvent>();
            event->timestamp = server.now();
            event->action = std::move(seen);
            tellMatch(server, matchId, {other->id}, {event});
        }
    }

    static constexpr Duration looksForNewOnes = 20s;  // whatever opens is told of a minute before

    GameServer& server;
    std::set<std::string> toldOf;  // everybody who is here
    bool hasChanged = false;       // since then
    TournamentPlans plans;
    TournamentTables tables;
    TournamentEntries entries;
};
const ServerPageClass<TournamentPage> tournamentPage;

}

}
