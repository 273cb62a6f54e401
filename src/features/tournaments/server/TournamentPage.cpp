#include "account/server/AccountPage.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentRatingHistory.h"
#include "features/tournaments/server/ResidentRoundStream.h"
#include "features/tournaments/server/TournamentEntries.h"
#include "features/tournaments/server/TournamentHonours.h"
#include "server/GameDataPage.h"
#include "server/Once.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr std::size_t mostTables = 30;  // in one question: no player is in more

// Answers the commands of tournaments. TournamentEntries.h has what happens to a player's entry.
class TournamentPage : public ServerPage {
public:
    explicit TournamentPage(GameServer& gameServer)
        : server(gameServer),
          plans(server),
          tables(server, plans),
          entries(server, plans, tables),
          honours(server, plans) {
        server.hear<SummaryAsked>([this](ServerCall& call, const SummaryAsked& asked) { honours.addTo(call, asked); });
        takeCommands();
        judgeMatches<RoundReferee>(
            server, [this](ServerCall& call, const std::string& id) { return entries.refereeOf(call, id); },
            [this](ServerCall& call, const RoundReferee& referee) {
                entries.keepUp(call, referee.id);
                referee.showToOthers(
                    [&](ServerPlayer& other) { return entries.roundUnderWay(other, referee.round.eventId); });
            });

        plans.whenChanged([this](const TournamentPlans::Change& change) {
            if (change.what == EventChange::Ended) {
                entries.close(*change.tournament, change.stage);
                tellWhoseCodeHasOpened(change.tournament);
            }
            if (change.what == EventChange::NextStage) entries.close(*change.tournament, change.stage - 1);
            hasChanged = true;
        });
        plans.whenWritten([this] {
            hasChanged = true;
            for (auto& id : toldOf)
                if (const auto calledOff = plans.findCalledOff(id)) tellWhoseCodeHasOpened(calledOff);
            eachConnected(server, [this](ServerPlayer& player) { entries.leaveCalledOff(server.callOf(player)); });
        });
        // Changes are told together, even after the server has slept for weeks: hundreds of schedules would be
        // megabytes for each player.
        server.every(1s, [this] {
            if (std::exchange(hasChanged, false)) tellEverybody();
        });
        server.every(looksForNewOnes, [this] {
            if (std::ranges::any_of(plans.shown(server.now()),
                                    [this](auto& tournament) { return !toldOf.contains(tournament->id); }))
                tellEverybody();
            else
                eachConnected(server, [this](ServerPlayer& player) { tellIfWatchedAnew(player); });
        });
        server.hear<WatchAsked>([this](ServerCall&, const WatchAsked& asked) {
            if (asked.mode == GameModeType::Tournament) letWatch(asked);
        });
        server.hear<StreamOffered>([this](ServerCall& call, const StreamOffered& offered) {
            offered.isWanted |= entries.refereeOf(call, offered.matchId).has_value();
        });
        server.hear<CupAboutToEnd>([this](ServerCall&, const CupAboutToEnd&) { plans.catchUp(); });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            entries.leaveCalledOff(server.callOf(player));
            forgetEndedRounds(player);
        });
        server.when(PlayerMoment::Returned,
                    [this](ServerPlayer& player) { entries.leaveCalledOff(server.callOf(player)); });
        server.when(PlayerMoment::Gone,
                    [this](ServerPlayer& player) { toldWatching.erase(player.id), toldTour.erase(player.id); });
        for (PlayerMoment moment : {PlayerMoment::LoggedIn, PlayerMoment::Returned})
            server.when(moment, [this](ServerPlayer& player) { tellSchedule(player); });
        // Some tournaments are only for players with the season's pass.
        server.hear<ThingBought>([this](ServerCall& call, const ThingBought& bought) {
            if (bought.storeItemId.starts_with("store.rewardSeason.")) tellScheduleSoon(call.player.id);
        });
        // Players who have reached another tour are promised more.
        server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed& match) {
            if (match.trophies > 0 && highestTourOf(call) != toldTour[call.player.id]) tellScheduleSoon(call.player.id);
        });
    }

private:
    void takeCommands() {
        server.on<PlayTournamentCommand>([this](ServerCall& call, const PlayTournamentCommand::Params& params) {
            auto result = entries.play(call, params);
            if (result.matchInfo) tellIfWatchedAnew(call.player);  // before the round begins: others may watch it
            return result;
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
        server.on<SetTournamentRatingHistoryCommand>(
            [this](ServerCall& call, const SetTournamentRatingHistoryCommand::Params& params) {
                if (!isTester(call)) return Empty();
                TournamentEntries::setResults(call, params.division, params.finalPercentiles);
                tellScheduleSoon(call.player.id);
                return Empty();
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
                for (auto& id : once(params.tournamentInstanceIds, mostTables))
                    if (const auto group = tables.findGroup(id))
                        for (auto& row : tables.table(*group, std::nullopt))
                            if (row.userId == call.player.id) result.tournamentEntries.insert(id, row);
                return result;
            });
    }

    // Leaves out what the places pay: the client asks for that.
    std::shared_ptr<TournamentInfo> asSeenBy(ServerPlayer& player, const TournamentPointer& tournament) {
        auto info = std::make_shared<TournamentInfo>();
        info->id = tournament->id;
        info->config = std::make_shared<TournamentConfigItem>(*tournament->config);
        ServerCall& call = server.callOf(player);
        info->config->imageUrl = pictureAddress(call, info->config->imageUrl);
        info->qualificationStatus = qualificationOf(player, tables, *tournament);
        info->userEligible = info->qualificationStatus == TournamentQualification::QUALIFIED;
        for (auto& division : info->config->divisions) {
            division.rewardPreview.reset();
            const TournamentGroup group{tournament, division.divisionType};
            info->divisionCohorts[division.divisionType] = {
                group.id(), TournamentEntries::tierOf(call, tournament->id, division.divisionType)};
            if (division.maxParticipants > 0 && tables.golfers(group) >= division.maxParticipants)
                info->filledDivisions.insert(division.divisionType);
        }
        const Watching watching = watchingOf(player, tournament);
        if (!watching.featured.empty()) info->config->featuredUserIds = {watching.featured};
        info->config->spectatorUserIds = watching.spectators;
        return info;
    }

    // --- who is watched. All others may watch a player who is in a round. A player who is in none may watch one
    // golfer: another player, or else a resident, of the player's own division if one of them is on the course.
    struct Watching {
        std::string featured;
        std::set<std::string> spectators;
        bool operator==(const Watching&) const = default;
    };
    Watching watchingOf(ServerPlayer& player, const TournamentPointer& tournament) {
        const auto stage = tournament->stageOn(server.now());
        if (!stage) return {};
        if (!entries.roundUnderWay(player, tournament->id).empty()) return {player.id, othersThan(player.id)};
        for (auto& id : playersIn(*tournament))
            if (id != player.id) return {id, {player.id}};
        const std::string resident = residentIn(player, tournament, *stage);
        return resident.empty() ? Watching{} : Watching{resident, {player.id}};
    }
    std::set<std::string> othersThan(const std::string& id) const {
        constexpr std::size_t most = 10;  // they stand for all
        std::set<std::string> others;
        for (auto& each : server.playerIds())
            if (each != id && others.size() < most) others.insert(each);
        return others;
    }
    // Looks them up once for all tournaments and all askers of this moment: there may be hundreds.
    const std::vector<std::string>& playersIn(const Tournament& tournament) {
        if (std::exchange(playersSeenAt, server.now()) != server.now()) {
            playing.clear();
            for (ServerPlayer* player : server.connectedPlayers()) {
                bool isStreamed = false;
                server.tell(server.callOf(*player), StreamAsked{player->id, isStreamed});
                const auto& data = player->get<User>().tournamentUserData;
                if (!isStreamed || !data) continue;
                for (auto& [id, entry] : data->activeEntries)
                    if (const std::string match = entries.roundUnderWay(*player, id);
                        !match.empty() && isListening(*player, match))
                        playing[id].push_back(player->id);
            }
        }
        return playing[tournament.id];
    }
    std::string residentIn(ServerPlayer& player, const TournamentPointer& tournament, int stage) {
        const auto& leagues = player.get<User>().leagueUserData;
        const auto& divisions = gameDataOf(server).leagueDivisions;
        const auto reached =
            std::ranges::find(divisions, leagues ? leagues->maxDivisionIdReached : 0, &LeagueDivisionDefn::id);
        std::vector<DivisionType> wanted;
        if (reached != divisions.end()) wanted.push_back(reached->divisionType);
        for (auto& division : tournament->config->divisions) wanted.push_back(division.divisionType);
        for (const DivisionType type : wanted)
            if (tournament->division(type))
                if (const std::string id = residentOf({tournament, type}, stage); !id.empty()) return id;
        return {};
    }
    // Stays with the same resident until that round is finished.
    std::string residentOf(const TournamentGroup& group, int stage) {
        std::string& chosen = residents[group.id() + "/" + std::to_string(stage)];
        const auto* round = chosen.empty() ? nullptr : tables.residentRound(group, stage, chosen);
        if (!round || !round->isOn(server.now())) round = tables.onCourse(group, stage, server.now());
        return chosen = round ? round->golfer->id : "";
    }
    void letWatch(const WatchAsked& asked) {
        const auto tournament = plans.find(asked.eventId);
        const auto stage = tournament ? tournament->stageOn(server.now()) : std::nullopt;
        if (!stage) return;
        if (ServerPlayer* player = server.findPlayer(asked.userId)) {
            asked.isPlaying = !entries.roundUnderWay(*player, asked.eventId).empty();
            return;
        }
        for (auto& division : tournament->config->divisions) {
            const TournamentGroup group{tournament, division.divisionType};
            const auto* round = tables.residentRound(group, *stage, asked.userId);
            if (!round || !round->isOn(server.now())) continue;
            asked.isPlaying = true;
            asked.resident = std::make_unique<ResidentRoundStream>(server, tables, group, *stage, *round);
            return;
        }
    }
    void tellIfWatchedAnew(ServerPlayer& player) {
        const auto& told = toldWatching[player.id];
        for (auto& tournament : plans.shown(server.now())) {
            const auto before = told.find(tournament->id);
            if ((before == told.end() ? Watching() : before->second) != watchingOf(player, tournament))
                return tellSchedule(player);
        }
    }
    void tellEverybody() {
        toldOf.clear();
        for (auto& tournament : plans.shown(server.now())) toldOf.insert(tournament->id);
        eachConnected(server, [this](ServerPlayer& player) { tellSchedule(player); });
    }
    // Of its end: it was for them alone, and nobody else hears of it.
    void tellWhoseCodeHasOpened(const TournamentPointer& tournament) {
        const auto isByCode = [](auto& rule) {
            return dynamic_cast<const TournamentConfigItem::PromoCodeRule*>(rule.get()) != nullptr;
        };
        if (!std::ranges::any_of(tournament->config->entryRequirements, isByCode)) return;
        eachConnected(server, [this, tournament](ServerPlayer& player) {
            if (qualificationOf(player, tables, *tournament) != TournamentQualification::QUALIFIED) return;
            auto& closed = server.callOf(player).sideband().removedActivePromotionalContestIds;
            if (!closed) closed.emplace();
            closed->insert(tournament->id);
        });
    }
    void tellScheduleSoon(const std::string& id) {  // once the present call has changed all that it changes
        laterFor(server, id, [this](ServerPlayer& player) { tellSchedule(player); });
    }
    void tellSchedule(ServerPlayer& player) {
        toldTour[player.id] = highestTourOf(server.callOf(player));
        TournamentScheduleUpdatedMessage schedule;
        auto& told = toldWatching[player.id];
        told.clear();
        for (auto& tournament : plans.shown(server.now())) {
            schedule.scheduledTournaments.push_back(asSeenBy(player, tournament));
            told[tournament->id] = watchingOf(player, tournament);
        }
        player.push<TournamentTopic>(std::move(schedule));
    }

    static constexpr Duration looksForNewOnes = 20s;  // tournaments are shown a minute before they open

    GameServer& server;
    std::set<std::string> toldOf;  // the tournaments that all players know of
    bool hasChanged = false;       // since they were told
    // By player and tournament.
    std::map<std::string, std::map<std::string, Watching>> toldWatching;
    std::map<std::string, int> toldTour;                      // the highest of each player
    std::map<std::string, std::string> residents;             // who is watched, by group and stage
    std::map<std::string, std::vector<std::string>> playing;  // in a tournament, at `playersSeenAt`
    Instant playersSeenAt{};
    TournamentPlans plans;
    TournamentTables tables;
    TournamentEntries entries;
    TournamentHonours honours;
};
const ServerPageClass<TournamentPage> tournamentPage;

}

}
