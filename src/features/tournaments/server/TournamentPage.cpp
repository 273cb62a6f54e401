/*
 * Answers the players' tournament commands and keeps the schedule that each connected player sees
 * up to date. The constructor sets up three sources of work: commands, changes in the calendar,
 * and moments of single players. Changes in the calendar only set hasChanged, and a timer then
 * tells everybody at once; what concerns one player leads to a schedule for that player alone.
 * toldOf, toldWatching and toldTour remember what was last sent, so that a new schedule goes out
 * only when something in it differs.
 */
#include "account/server/AccountPage.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentRatingHistory.h"
#include "features/tournaments/server/TournamentClosing.h"
#include "features/tournaments/server/TournamentHonours.h"
#include "features/tournaments/server/WatchedRounds.h"
#include "server/CommandAsked.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr std::size_t mostTables = 30;     // in one question: no player is in more
constexpr Duration looksForNewOnes = 20s;  // tournaments are shown a minute before they open

// Answers the commands of tournaments, and tells each player the schedule as it is for them. TournamentEntries.h has
// what happens to a player's entry.
class TournamentPage : public ServerPage {
public:
    explicit TournamentPage(GameServer& gameServer)
        : server(gameServer),
          plans(server),
          tables(server, plans),
          entries(server, plans, tables),
          closing(server, plans, tables, entries),
          honours(server, plans),
          watched(server, plans, tables, entries) {
        takeCommands();
        followCalendar();
        followPlayers();
        // refereeOf finds the round that belongs to a match, or none if it isn't one of a
        // tournament. After an action keepUp brings the document and the table up to date first,
        // and only then is the round shown to others, each by way of their own round in the same
        // tournament.
        judgeMatches<RoundReferee>(
            server, [this](ServerCall& call, const std::string& id) { return entries.refereeOf(call, id); },
            [this](ServerCall& call, const RoundReferee& referee) {
                entries.keepUp(call, referee.id);
                referee.showToOthers(
                    [&](ServerPlayer& other) { return entries.roundUnderWay(other, referee.round.eventId); });
            });
        server.hear<SummaryAsked>([this](ServerCall& call, const SummaryAsked& asked) { honours.addTo(call, asked); });
        server.hear<CupAboutToEnd>([this](ServerCall&, const CupAboutToEnd&) { plans.catchUp(); });
    }

private:
    void takeCommands() {
        server.on<PlayTournamentCommand>([this](ServerCall& call, const PlayTournamentCommand::Params& params) {
            auto result = entries.play(call, params);
            if (result.matchInfo) tellIfWatchedAnew(call.player);  // before the round begins: others may watch it
            return result;
        });
        server.on<RejoinTournamentCommand>([this](ServerCall& call, const TournamentCommand::Params& params) {
            // No reason means that the player may play on, and the result then stays without an
            // exception.
            const char* why = entries.rejoin(call, params.tournamentId);
            RejoinTournamentCommand::Result result;
            if (why) result.exception = ServiceException{"", why, "tournament"};
            return result;
        });
        server.on<ForfeitTournamentMatchCommand>([this](ServerCall& call, const TournamentCommand::Params& params) {
            return ForfeitTournamentMatchCommand::Result{
                entries.endRound(call, params.tournamentId, FinalMatchStatus::USER_CANCELLED)};
        });
        server.on<GetTournamentInfoCommand>([this](ServerCall& call, const TournamentCommand::Params& params) {
            const auto tournament = plans.find(params.tournamentId);
            // An unknown tournament gives a null info rather than an exception.
            return GetTournamentInfoCommand::Result{tournament ? asSeenBy(call.player, tournament) : nullptr};
        });
        server.on<GetTournamentRewardsCommand>([this](ServerCall&, const TournamentCommand::Params& params) {
            GetTournamentRewardsCommand::Result result;
            // Sends the whole config, with the rewards that asSeenBy leaves out of the schedule.
            if (const auto tournament = plans.find(params.tournamentId))
                result.tournamentConfig = std::make_shared<TournamentConfigItem>(*tournament->config);
            return result;
        });
        server.on<GetTournamentLeaderboardCommand>([this](ServerCall&,
                                                          const GetTournamentLeaderboardCommand::Params& params) {
            GetTournamentLeaderboardCommand::Result result;
            // Without such a group the result goes out with no leaderboard in it.
            if (const auto group = tables.findGroup(params.tournamentInstanceId))
                result.leaderboard = std::make_shared<TournamentLeaderboard>(tables.table(*group, params.stageIndex));
            return result;
        });
        server.on<GetLatestTournamentEntriesCommand>(
            [this](ServerCall& call, const GetLatestTournamentEntriesCommand::Params& params) {
                GetLatestTournamentEntriesCommand::Result result;
                // Each group needs its table, so the bound limits the work that one question can
                // cause. Of each table only the caller's own row is returned.
                for (auto& id : once(params.tournamentInstanceIds, mostTables))
                    if (const auto group = tables.findGroup(id))
                        for (auto& row : tables.table(*group, std::nullopt))
                            if (row.userId == call.player.id) result.tournamentEntries.insert(id, row);
                return result;
            });
        server.on<GetGlobalTournamentLeaderboardCommand>(
            [](ServerCall& call, const GetGlobalTournamentLeaderboardCommand::Params& params) {
                const auto board = CoinsBoard::of(call, PlayedIn::Tournament, params.leaderboardSpan);
                using Entry = TournamentLeaderboardEntry;
                return GetGlobalTournamentLeaderboardCommand::Result{CoinsBoard::as<Entry>(board.top),
                                                                     CoinsBoard::as<Entry>(board.around)};
            });
        server.on<SetTournamentRatingHistoryCommand>(
            [this](ServerCall& call, const SetTournamentRatingHistoryCommand::Params& params) {
                // Others get the same empty answer as testers, but nothing is changed.
                if (!isTester(call)) return Empty();
                TournamentEntries::setResults(call, params.division, params.finalPercentiles);
                // The results count towards the player's tier, which is part of the schedule.
                tellScheduleSoon(call.player.id);
                return Empty();
            });
    }

    void followCalendar() {
        plans.whenChanged([this](const TournamentPlans::Change& change) {
            // An end names the stage that is over, but a next stage names the one that begins. So
            // when stage 2 begins, stage 1 is closed.
            if (change.what == EventChange::Ended) {
                closing.close(*change.tournament, change.stage);
                tellWhoseCodeHasOpened(change.tournament);
            }
            if (change.what == EventChange::NextStage) closing.close(*change.tournament, change.stage - 1);
            hasChanged = true;
        });
        plans.whenWritten([this] {
            hasChanged = true;
            // toldOf still holds what players were told before this change, because tellEverybody
            // rebuilds it only later, from the timer. That is how tournaments that are now called
            // off can still be found here.
            for (auto& id : toldOf)
                if (const auto calledOff = plans.findCalledOff(id)) tellWhoseCodeHasOpened(calledOff);
            eachConnected(server, [this](ServerPlayer& player) { entries.leaveCalledOff(server.callOf(player)); });
        });
        // Changes are told together, even after the server has slept for weeks: hundreds of schedules would be
        // megabytes for each player.
        server.every(1s, [this] {
            // The flag is cleared before the telling starts, so a change that comes in meanwhile
            // sets it again and is told a second later. Ten changes within one second make one
            // schedule for each player.
            if (std::exchange(hasChanged, false)) tellEverybody();
        });
        // Also soon after the start, because the server may never run for a whole day.
        server.later(1min, [this] { tables.forgetOldOnes(); });
        server.every(24h, [this] { tables.forgetOldOnes(); });
        server.every(looksForNewOnes, [this] {
            // A tournament can come into view just because time has passed, without a change in
            // the calendar, so this is looked for separately. tellEverybody renews what was told
            // of watched rounds too; only without it are the players compared one by one.
            if (std::ranges::any_of(plans.shown(server.now()),
                                    [this](auto& tournament) { return !toldOf.contains(tournament->id); }))
                tellEverybody();
            else
                eachConnected(server, [this](ServerPlayer& player) { tellIfWatchedAnew(player); });
            eachConnected(server, [this](ServerPlayer& player) {
                if (player.has<User>()) entries.leaveCalledOff(server.callOf(player));
            });
        });
    }

    void followPlayers() {
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            entries.leaveCalledOff(server.callOf(player));
            forgetEndedRounds(player);
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) { tellSchedule(player); });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) {
            // Comes before the schedule, which is worked out from the entries that the player
            // still has.
            entries.leaveCalledOff(server.callOf(player));
            tellSchedule(player);
        });
        // Without this both maps would keep an item for every player who ever came.
        server.when(PlayerMoment::Gone,
                    [this](ServerPlayer& player) { toldWatching.erase(player.id), toldTour.erase(player.id); });
        // Some tournaments are only for players with the season's pass.
        server.hear<ThingBought>([this](ServerCall& call, const ThingBought& bought) {
            if (bought.storeItemId.starts_with("store.rewardSeason.")) tellScheduleSoon(call.player.id);
        });
        // Players who have reached another tour are promised more.
        server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed& match) {
            // toldTour holds the tour of the last schedule sent. If that was 4 and the player is
            // still in 4, nothing is sent; in 5 a new schedule follows, and tellSchedule notes the
            // 5.
            if (match.trophies > 0 && highestTourOf(call) != toldTour[call.player.id]) tellScheduleSoon(call.player.id);
        });
    }

    // --- the schedule

    // Leaves out what the places pay: the client asks for that.
    std::shared_ptr<TournamentInfo> asSeenBy(ServerPlayer& player, const TournamentPointer& tournament) {
        auto info = std::make_shared<TournamentInfo>();
        info->id = tournament->id;
        // A copy of its own, because the lines below change it for this one player. The
        // tournament's config is shared by all and must stay as it is.
        info->config = std::make_shared<TournamentConfigItem>(*tournament->config);
        ServerCall& call = server.callOf(player);
        info->config->imageUrl = pictureAddress(call, info->config->imageUrl);
        // The same check as feeOf makes, so the screen and the server agree on who may enter. The
        // status goes out beside the plain yes or no, since a player who isn't eligible because of
        // rank may still be able to pay for a place.
        info->qualificationStatus = qualificationOf(player, tables, *tournament);
        info->userEligible = info->qualificationStatus == TournamentQualification::QUALIFIED;
        for (auto& division : info->config->divisions) {
            division.rewardPreview.reset();
            // Whether a division is full is the same for all, but the tier in it is the player's
            // own, so this part can't be shared between players either.
            const TournamentGroup group{tournament, division.divisionType};
            info->divisionCohorts[division.divisionType] = {
                group.id(), TournamentEntries::tierOf(call, tournament->id, division.divisionType)};
            if (isFull(tables, group)) info->filledDivisions.insert(division.divisionType);
        }
        const auto watching = watched.of(player, tournament);
        // The config holds a list of featured golfers; here it gets at most one, and keeps what it
        // had when nobody is featured for this player.
        if (!watching.featured.empty()) info->config->featuredUserIds = {watching.featured};
        info->config->spectatorUserIds = watching.spectators;
        return info;
    }

    // Schedules are sent from here only, so that the notes of what was told always match what went
    // out. A schedule is complete rather than a list of changes.
    void tellSchedule(ServerPlayer& player) {
        toldTour[player.id] = highestTourOf(server.callOf(player));
        TournamentScheduleUpdatedMessage schedule;
        auto& told = toldWatching[player.id];
        // Forgets tournaments that are no longer shown, which would otherwise pile up while the
        // player stays.
        told.clear();
        for (auto& tournament : plans.shown(server.now())) {
            schedule.scheduledTournaments.push_back(asSeenBy(player, tournament));
            told[tournament->id] = watched.of(player, tournament);
        }
        player.push<TournamentTopic>(std::move(schedule));
    }
    void tellScheduleSoon(const std::string& id) {  // once the present call has changed all that it changes
        laterFor(server, id, [this](ServerPlayer& player) { tellSchedule(player); });
    }
    void tellIfWatchedAnew(ServerPlayer& player) {
        auto& told = toldWatching[player.id];
        for (auto& tournament : plans.shown(server.now()))
            if (told[tournament->id] != watched.of(player, tournament)) return tellSchedule(player);
    }
    void tellEverybody() {
        // Built anew from what is shown now, so tournaments out of view drop out, and the
        // 20-second look can tell a new one from a known one.
        toldOf.clear();
        for (auto& tournament : plans.shown(server.now())) toldOf.insert(tournament->id);
        eachConnected(server, [this](ServerPlayer& player) { tellSchedule(player); });
    }

    // Tells them of its end: it was for them alone, and nobody else hears of it.
    void tellWhoseCodeHasOpened(const TournamentPointer& tournament) {
        const auto isByCode = [](auto& rule) {
            return dynamic_cast<const TournamentConfigItem::PromoCodeRule*>(rule.get()) != nullptr;
        };
        // One rule by code among the requirements is enough to go on; for all other tournaments
        // there is nothing to tell.
        if (!std::ranges::any_of(tournament->config->entryRequirements, isByCode)) return;
        eachConnected(server, [this, tournament](ServerPlayer& player) {
            // Asks for all requirements, not just the code, so a player who has claimed it but
            // misses another rule isn't told.
            if (qualificationOf(player, tables, *tournament) != TournamentQualification::QUALIFIED) return;
            // The set is made when first needed and then added to, so several tournaments that end
            // together are all kept.
            auto& closed = server.callOf(player).sideband().removedActivePromotionalContestIds;
            if (!closed) closed.emplace();
            closed->insert(tournament->id);
        });
    }

    GameServer& server;
    std::set<std::string> toldOf;  // the tournaments that all players know of
    bool hasChanged = false;       // since they were told
    // By player and tournament.
    std::map<std::string, std::map<std::string, WatchedRounds::Watching>> toldWatching;
    std::map<std::string, int> toldTour;  // the highest of each player
    // Members are built in the order in which they stand here, whatever the constructor's list
    // says. plans, tables and entries must stay ahead of those that are given them.
    TournamentPlans plans;
    TournamentTables tables;
    TournamentEntries entries;
    TournamentClosing closing;
    TournamentHonours honours;
    WatchedRounds watched;
};
const ServerPageClass<TournamentPage> tournamentPage;

}

}
