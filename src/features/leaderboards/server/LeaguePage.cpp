#include "core/time/TimeUtil.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/SetStandings.h"
#include "features/leaderboards/leaderboards/LeaderboardCommands.h"
#include "features/leaderboards/server/LeagueGroup.h"
#include "features/progression/Deeds.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/RewardDraw.h"
#include "server/GameDataPage.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration lookAgain = std::chrono::minutes(1);  // between two looks whether a league is over
constexpr float moreAbove = 1.3f;                        // so many times the wins, once the player has risen
constexpr std::size_t mostRemembered = 10;               // leagues that are over, in a player's document
const std::string bagRewards = "reward.clubPack.highest-unlocked-tier.";

// In the shared state.
struct LeaguesBegun {
    int count = 0;
    Map<int, std::string> latest;  // by division
    static void describe(Fields<LeaguesBegun>& f) {
        f("count", &LeaguesBegun::count), f("latest", &LeaguesBegun::latest);
    }
};

// A player's league before the present one. It goes on if the server had a wrong clock when the present one began.
struct LeagueBefore {
    std::optional<LeagueUserData::Entry> league;
    static void describe(Fields<LeagueBefore>& f) { f("league", &LeagueBefore::league); }
};

std::optional<BagType> bagOf(GameServer& server, int divisionId, int rank) {
    const auto& divisions = gameDataOf(server).leagueDivisions;
    const auto division = std::ranges::find(divisions, divisionId, &LeagueDivisionDefn::id);
    if (division != divisions.end())
        for (auto& reward : division->rewards)
            if ((rank -= reward.max) <= 0) return reward.bagType;
    return std::nullopt;
}

// Every player is in a league. When it is over the player gets its result, and the next one begins at once.
class LeaguePage : public ServerPage {
public:
    explicit LeaguePage(GameServer& gameServer) : server(gameServer) {
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            if (player.has<User>()) keepInLeague(server.callOf(player));
        });
        server.when(PlayerMoment::LoggedIn,
                    [](ServerPlayer& player) { player.push<LeagueTopic>(LeagueProcessingCompletedMessage()); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player); });
        server.every(lookAgain, [this] {
            eachConnected(server, [this](ServerPlayer& player) {
                if (player.has<User>() && needsLeague(player)) keepInLeague(server.callOf(player));
            });
        });
        server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed& match) { count(call, match.coins, 1); });
        server.hear<PinsPaid>([this](ServerCall& call, const PinsPaid& paid) { count(call, paid.coins, 0); });
        server.hear<GrantClaimed>([this](ServerCall& call, const GrantClaimed& claimed) {
            const GrantReason reason = claimed.grant->reason;
            if (reason == GrantReason::tournamentComplete || reason == GrantReason::battleComplete)
                count(call, claimed.things.virtualCoins, 0);
        });
        server.hear<SummaryAsked>([](ServerCall&, const SummaryAsked& asked) {
            const auto league = asked.player ? asked.player->get<User>().leagueUserData : nullptr;
            if (!league) return;
            asked.summary.maxDivisionReached = league->maxDivisionIdReached;
            asked.summary.division = divisionIdOf(league).value_or(league->maxDivisionIdReached);
        });
        server.on<GetLeagueLeaderboardCommand>([this](ServerCall&, const GetLeagueLeaderboardCommand::Params& params) {
            if (!server.shared().has<LeagueGroup>(params.leagueId)) return GetLeagueLeaderboardCommand::Result();
            return GetLeagueLeaderboardCommand::Result{
                tableOf(server, params.leagueId, groupOf(params.leagueId), server.now())};
        });
        server.on<SetLeagueProgressDebugCommand>(
            [this](ServerCall& call, const SetLeagueProgressDebugCommand::Params& params) {
                if (!isTester(call)) return Empty();
                keepInLeague(call);
                auto& entry = ownEntry(call);
                entry.coins = params.coinsEarned, entry.gamesPlayed = params.gamesPlayed;
                return Empty();
            });
    }

private:
    const LeagueGroup& groupOf(const std::string& leagueId) { return server.shared().get<LeagueGroup>(leagueId); }
    bool needsLeague(ServerPlayer& player) {
        const auto& league = player.get<User>().leagueUserData;
        return !league || !league->currentLeague || !isRunning(*league->currentLeague) ||
               hasInterrupted(player, *league->currentLeague);
    }
    bool isRunning(const LeagueUserData::Entry& league) const {
        return server.now() < league.endTime && !isToCome(league);
    }
    // It began at a start of the server with a clock that was ahead.
    bool isToCome(const LeagueUserData::Entry& league) const {
        return league.endTime > LeagueGroup::endOf(server.now());
    }

    void keepInLeague(ServerCall& call) {
        User& user = call.player.change<User>();
        if (!needsLeague(call.player)) return;
        auto& league = user.leagueUserData;
        if (!league) league = std::make_shared<LeagueUserData>();
        auto ended = std::exchange(league->currentLeague, std::nullopt);
        if (ended && hasInterrupted(call.player, *ended)) std::swap(*ended, *call.player.change<LeagueBefore>().league);
        call.sideband().leagueUserData = league;
        if (ended && isRunning(*ended)) {
            league->currentLeague = ended;
            return;
        }
        const int division = !ended             ? std::max(1, league->maxDivisionIdReached)
                             : isToCome(*ended) ? ended->divisionId
                                                : settle(call, *league, *ended);
        league->maxDivisionIdReached = std::max(league->maxDivisionIdReached, division);
        league->currentLeague = begin(call, division);
        const auto before = std::exchange(call.player.change<LeagueBefore>().league, ended);
        if (before) takeAlong(call, *before);
        if (ended && !isToCome(*ended)) takeAlong(call, *ended);
    }

    // The player does not go back there. What no result will tell any more counts for the present league.
    void takeAlong(ServerCall& call, const LeagueUserData::Entry& from) {
        const auto coins = coinsToTell(call.player, from);
        if (coins <= 0) return;
        ownEntry(call).coins += coins;
        server.shared().change<LeagueGroup>(from.leagueId).coinsTold[call.player.id] += coins;
    }

    // Whether the server had a wrong clock when the present league began, so that the one before goes on. If neither is
    // to come, the player's coins tell which of them the wrong clock has begun.
    bool hasInterrupted(ServerPlayer& player, const LeagueUserData::Entry& present) {
        const auto& before = player.get<LeagueBefore>().league;
        if (!before || groupOf(before->leagueId).begin > server.now()) return false;
        if (isToCome(present)) return isRunning(*before);
        return before->endTime > present.endTime && coinsToTell(player, *before) > coinsToTell(player, present);
    }
    // Those that the player has earned there, without what its result has told. That may have come too early.
    std::int64_t coinsToTell(ServerPlayer& player, const LeagueUserData::Entry& league) {
        const LeagueGroup& group = groupOf(league.leagueId);
        const auto row = std::ranges::find(group.players, player.id, &LeagueLeaderboardEntry::userId);
        if (row == group.players.end()) return 0;
        if (const auto* told = group.coinsTold.get(player.id)) return row->coins - *told;
        const auto& past = player.get<User>().leagueUserData->previousLeagues;
        return std::ranges::count(past, league.leagueId, &LeagueUserData::Entry::leagueId) ? 0 : row->coins;
    }

    // Returns the division in which the player goes on. A league without any earnings ends without a word.
    int settle(ServerCall& call, LeagueUserData& league, LeagueUserData::Entry ended) {
        LeagueGroup& group = server.shared().change<LeagueGroup>(ended.leagueId);
        const LeagueLeaderboard table = tableOf(server, ended.leagueId, group, group.end);
        group.finalTable = table;
        const auto index = table.indexOf(call.player.id);
        if (!index || table.entries[std::size_t(*index)].coins == 0) return ended.divisionId;

        const int highest = int(gameDataOf(server).leagueDivisions.size());
        int division = ended.divisionId;
        if (table.maxPromotionIndex && *index <= *table.maxPromotionIndex) {
            ended.progression = LeagueProgression::PROMOTE;
            division = std::min(division + 1, highest);
        } else if (table.minRelegationIndex && *index >= *table.minRelegationIndex) {
            ended.progression = LeagueProgression::RELEGATE;
            division = std::max(division - 1, 1);
        }
        // Its result was told and paid before, by a clock that was ahead.
        const bool isPaid =
            std::erase_if(league.previousLeagues, [&](auto& each) { return each.leagueId == ended.leagueId; });
        league.previousLeagues.push_back(ended);
        if (league.previousLeagues.size() > mostRemembered)
            league.previousLeagues.erase(league.previousLeagues.begin());
        if (isPaid) return division;
        group.coinsTold[call.player.id] = table.entries[std::size_t(*index)].coins;

        auto grant = std::make_shared<LeagueRewardGrant>();
        grant->reason = GrantReason::leagueComplete;
        grant->leagueRewardDefn.leagueId = ended.leagueId;
        grant->leagueRewardDefn.progression = ended.progression;
        Reward reward;
        if (const auto bag = bagOf(server, ended.divisionId, *index + 1)) {
            grant->leagueRewardDefn.rewardIds = {bagRewards + std::string(enumText(*bag))};
            reward = bagWithCoins(gameDataOf(server), wonInLeague(call, {.type = *bag}, ended.divisionId));
        }
        addGrant(call, std::move(grant), reward);
        return division;
    }

    // As many as the player's coins of the last league are worth, whatever has brought them. Above the division of that
    // league there are more: players earn more from week to week, as long as they rise. None for a newcomer.
    std::optional<float> winsOfRivals(const ServerCall& call, int purse) {
        const auto& leagues = call.player.get<User>().leagueUserData->previousLeagues;
        if (leagues.empty() || !purse) return std::nullopt;
        const LeagueGroup& last = groupOf(leagues.back().leagueId);
        if (!last.finalTable || last.end <= last.begin) return std::nullopt;
        const auto& entries = last.finalTable->entries;
        const auto row = std::ranges::find(entries, call.player.id, &LeagueLeaderboardEntry::userId);
        if (row == entries.end()) return std::nullopt;
        const double days = toSeconds(last.end - last.begin) / toSeconds(std::chrono::days(1));
        const bool hasRisen = leagues.back().progression == LeagueProgression::PROMOTE;
        return float(double(row->coins) / purse / days) * (hasRisen ? moreAbove : 1);
    }

    // Puts the player in with others who have come today, or begins a new league.
    LeagueUserData::Entry begin(ServerCall& call, int division) {
        auto& begun = server.shared().change<LeaguesBegun>();
        std::string& id = begun.latest[division];
        if (id.empty() || !groupOf(id).isOpen(server.now())) {
            id = "league-" + std::to_string(++begun.count);
            const auto* tour = gameDataOf(server).h2hConfig.get(highestTourOf(call));
            const int purse = tour ? (*tour)->getPurse(false) : 0;
            server.shared().change<LeagueGroup>(id) =
                LeagueGroup::of(server, id, division, purse, winsOfRivals(call, purse));
        }
        (void)rowOf(call.player, id);
        return {.leagueId = id,
                .startDate = TimeUtil::instantToSimpleISO8601Format(server.now()),
                .endTime = groupOf(id).end,
                .divisionId = division};
    }

    // Adds the player if the league has no such row: for a new one, or because its record was lost.
    LeagueLeaderboardEntry& rowOf(const ServerPlayer& player, const std::string& leagueId) {
        LeagueGroup& group = server.shared().change<LeagueGroup>(leagueId);
        group.finalTable.reset();  // made by a clock that was ahead
        auto& players = group.players;
        const auto row = std::ranges::find(players, player.id, &LeagueLeaderboardEntry::userId);
        if (row != players.end()) return *row;
        return players.emplace_back(
            LeagueLeaderboardEntry{.userId = player.id, .tiebreaker = tiebreakerOf(leagueId, player.id)});
    }
    LeagueLeaderboardEntry& ownEntry(ServerCall& call) {
        return rowOf(call.player, call.player.get<User>().leagueUserData->currentLeague->leagueId);
    }
    void count(ServerCall& call, std::int64_t coins, int games) {
        keepInLeague(call);  // what comes after the end counts for the next one
        auto& entry = ownEntry(call);
        entry.coins += coins, entry.gamesPlayed += games;
    }

    void forget(ServerPlayer& player) {
        const auto league = player.get<User>().leagueUserData;
        if (!league) return;
        auto all = league->previousLeagues;
        if (league->currentLeague) all.push_back(*league->currentLeague);
        if (const auto& before = player.get<LeagueBefore>().league) all.push_back(*before);
        const auto isTheirs = [&](const LeagueLeaderboardEntry& entry) { return entry.userId == player.id; };
        for (auto& entry : all) {
            LeagueGroup& group = server.shared().change<LeagueGroup>(entry.leagueId);
            std::erase_if(group.players, isTheirs);
            group.coinsTold.erase(player.id);
            if (group.finalTable) std::erase_if(group.finalTable->entries, isTheirs);
        }
    }

    GameServer& server;
};
const ServerPageClass<LeaguePage> leaguePage;

}

}
