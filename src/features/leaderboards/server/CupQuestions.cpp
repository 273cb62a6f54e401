/*
 * Answers four kinds of request about a cup: the leaderboard of a group, somebody's trophies from
 * tournaments and from battles, and the rewards of a bracket. The handlers read what they need
 * through Cups at the moment of asking and store nothing. The first three name a group by its
 * instance id, the last one a cup by its own id.
 */
#include "features/leaderboards/server/Cups.h"

#include "account/server/AccountPage.h"
#include "engine/math/ContentHash.h"
#include "features/leaderboards/cup/CrestalCupCommands.h"

namespace Game {

namespace {

constexpr int shownAtTop = 25, shownAround = 10;  // above the player, and as many below

// The ids of the best, and of those around the player.
void list(const CupGroup::Table& table, std::optional<int> Cups::Row::*rank, const std::string& userId,
          std::vector<std::string>& top, std::vector<std::string>& local) {
    // Sorts by the place asked for, as the table itself is in the order of the overall one.
    // Entries without a place are left out.
    std::map<int, std::string> places;
    int own = 0;
    for (auto& row : table) {
        const int place = (row.*rank).value_or(0);
        if (!place) continue;
        places.emplace(place, row.userId);
        if (row.userId == userId) own = place;
    }
    // A player in place 30 gets 1 to 25 at the top and 20 to 40 around, so some ids are in both
    // lists. Without a place of their own, the second list stays empty.
    for (auto& [place, id] : places) {
        if (place <= shownAtTop) top.push_back(id);
        if (own && std::abs(place - own) <= shownAround) local.push_back(id);
    }
}

CrestalCupLeaderboardResult leaderboardOf(const CrestalCupPlayerParams& who, const Cups& cups) {
    using Row = Cups::Row;
    CrestalCupLeaderboardResult result;
    // One table serves all three rankings, so they agree with each other and with the entries.
    result.entries = cups.table(who.crestalCupInstanceId);
    list(result.entries, &Row::crestalCupRank, who.userId, result.topCrestalCupPlayers,
         result.userLocalCrestalCupPlayers);
    list(result.entries, &Row::tournamentRank, who.userId, result.topTournamentPlayers,
         result.userLocalTournamentPlayers);
    list(result.entries, &Row::battleRank, who.userId, result.topBattlePlayers, result.userLocalBattlePlayers);
    return result;
}

CrestalCupTournamentTrophies tournamentTrophies(const CrestalCupPlayerParams& who, const Cups& cups,
                                                const ServerCall& call) {
    CrestalCupTournamentTrophies trophies;
    const CupGroup& group = cups.groupOf(who.crestalCupInstanceId);
    trophies.crestalCupId = group.crestalCupId, trophies.bracket = group.bracket;
    if (const auto row = cups.rowOf(who.crestalCupInstanceId, who.userId)) {
        trophies.crestalCupTournamentRank = row->tournamentRank;
        trophies.crestalCupTournamentScore = row->tournamentScore;
    }
    const auto player = std::ranges::find(group.players, who.userId, &CupGroup::Player::userId);
    // Residents have no stored tournaments, so their list stays empty while their place and score
    // are filled in.
    if (player != group.players.end()) trophies.tournamentEntries = player->tournaments;
    // Changes the copy in the answer; the stored result keeps what it had.
    for (auto& each : trophies.tournamentEntries) each.imageUrl = pictureAddress(call, each.imageUrl);
    return trophies;
}

CrestalCupBattleTrophies battleTrophies(const CrestalCupPlayerParams& who, const Cups& cups, GameServer& server) {
    CrestalCupBattleTrophies trophies;
    const CupGroup& group = cups.groupOf(who.crestalCupInstanceId);
    trophies.crestalCupId = group.crestalCupId, trophies.bracket = group.bracket;
    if (const auto row = cups.rowOf(who.crestalCupInstanceId, who.userId)) {
        trophies.crestalCupBattleRank = row->battleRank;
        trophies.crestalCupBattleScore = row->battleScore;
    }
    const CupPlan* plan = cups.planOf(group.crestalCupId);
    // Without a plan there is no table either, so the answer holds just the cup and the bracket.
    if (!plan) return trophies;
    const CupBattles played = battlesOf(server, who.crestalCupInstanceId, group, *plan, who.userId, server.now());
    trophies.totalBattles = played.battles, trophies.tiebreakerScore = played.scored;
    trophies.firstPlaceFinishes = played.firstPlaces, trophies.topTenFinishes = played.topTen;
    trophies.avgZCPoints = played.average(played.points), trophies.avgScore = played.average(played.scored);
    trophies.avgFinishPosition = played.average(played.places);
    // Counts the days so far, at least one: 3 battles in the first 6 hours make 3 a day, not 12.
    trophies.avgBattlesPerDay = played.battles / group.daysPlayed(server.now());
    return trophies;
}

}

void answerCupQuestions(GameServer& server, const Cups& cups) {
    using Player = CrestalCupPlayerParams;
    // The handlers hold a reference to `cups`, which has to outlive them.
    server.on<GetCrestalCupLeaderboardCommand>(
        [&cups](ServerCall&, const Player& who) { return leaderboardOf(who, cups); });
    server.on<GetCrestalCupTournamentTrophiesCommand>(
        [&cups](ServerCall& call, const Player& who) { return tournamentTrophies(who, cups, call); });
    server.on<GetCrestalCupBattleTrophiesCommand>(
        [&cups](ServerCall& call, const Player& who) { return battleTrophies(who, cups, call.server); });
    server.on<GetCrestalCupRewardsCommand>([&cups](ServerCall&, const CrestalCupRewardsParams& params) {
        CrestalCupRewards rewards;
        // An unknown cup gets an empty list, and the hash is then that of the preview without
        // rewards.
        if (const CupPlan* plan = cups.planOf(params.crestalCupId))
            rewards.bagRewardPreview.rewards = cupPrizes(*plan, CrestalCupType::OVERALL, params.bracket);
        rewards.rewardTableHash = ContentHash().add(writeJson(rewards.bagRewardPreview)).text();
        return rewards;
    });
}

}
