/*
 * Turns the final places of a player in a cup into grants. For each part with a place,
 * grantCupPrizes makes a grant, fills in the trophy statistics where the part has them, and hands
 * it to add, which gives it an id, finds the prize and passes it on. The places have to be in
 * `ended` beforehand, and the ids of the grants are collected there.
 */
#include "features/leaderboards/server/Cups.h"

#include "engine/math/ContentHash.h"
#include "features/store/server/EventMoney.h"
#include "features/store/server/Rewards.h"

namespace Game {

namespace {

TournamentTrophyStats trophiesOf(const CupGroup::Player& player) {
    TournamentTrophyStats stats{.totalTournaments = int(player.tournaments.size()),
                                .cupPointsEarned = player.tournamentScore()};
    // Returns before the averages, which would divide by 0. Places 1 and 4 average 2.5.
    if (player.tournaments.empty()) return stats;
    int places = 0;
    for (auto& each : player.tournaments) places += each.rank, stats.firstPlaceFinishes += each.rank == 1;
    stats.avgFinishPosition = double(places) / stats.totalTournaments;
    stats.avgScore = double(stats.cupPointsEarned) / stats.totalTournaments;
    return stats;
}

BattleTrophyStats trophiesOf(const CupBattles& battles, const CupGroup& group) {
    // The days run to the end of the group, so 20 battles in a group of 4 days make 5 a day.
    return {.firstPlaceFinishes = battles.firstPlaces,
            .topTenFinishes = battles.topTen,
            .finalRoundAppearances = battles.lastStages,
            .secondRoundAppearances = battles.secondStages,
            .avgFinishPosition = battles.average(battles.places),
            .avgBattlesPerDay = battles.battles / group.daysPlayed(group.end),
            .avgScore = battles.average(battles.points),  // for the cup, like those of tournaments beside them
            .totalBattles = battles.battles};
}

void add(ServerCall& call, const CupPlan& plan, CrestalCupEntry& ended, CrestalCupType part, int rank,
         const std::shared_ptr<CrestalCupRewardGrant>& grant) {
    const std::string table = ended.crestalCupInstanceId + std::string(enumText(part));
    CrestalCupRewardDefn& won = grant->crestalCupRewardDefn;
    // The part belongs to the hashed text, so the parts of one cup get different ids, and the same
    // part gets the same id again.
    won.id = std::int64_t(ContentHash().add(table).value() >> 12);  // exact in JSON
    won.crestalCupId = ended.crestalCupId, won.place = rank;
    ended.rewardDefnIds.push_back(won.id);
    grant->reason = GrantReason::crestalCupComplete;
    Reward pays;
    const auto prizes = cupPrizes(plan, part, ended.bracket);
    // The first row that reaches the place wins, so the rows have to ascend by maxRank. Without
    // such a row the grant is still added, with an empty reward.
    const auto prize = std::ranges::find_if(prizes, [rank](auto& each) { return rank <= each.maxRank; });
    if (prize != prizes.end()) {
        if (prize->clubDefn) won.clubBagType = prize->clubDefn->bagType;
        pays = Reward(*prize);
    }
    addGrant(call, grant, pays);
}

}

std::vector<BagRewardPreview::RewardDefn> cupPrizes(const CupPlan& plan, CrestalCupType part,
                                                    CrestalCupBracket bracket) {
    const auto* rows = plan.prizes.get(part);
    return rows ? prizesFrom(plan.purses.get(bracket), *rows) : std::vector<BagRewardPreview::RewardDefn>();
}

void grantCupPrizes(ServerCall& call, const CupPlan& plan, const CupGroup& group, const CupGroup::Player& player,
                    CrestalCupEntry& ended) {
    // A place of 0 means none, and then there is no grant for that part.
    if (ended.battleRank) {
        auto grant = std::make_shared<CrestalCupBattleRewardGrant>();
        grant->battleTrophyStats = trophiesOf(player.battles, group);
        add(call, plan, ended, CrestalCupType::BATTLE, ended.battleRank, grant);
    }
    if (ended.tournamentRank) {
        auto grant = std::make_shared<CrestalCupTournamentRewardGrant>();
        grant->tournamentTrophyStats = trophiesOf(player);
        add(call, plan, ended, CrestalCupType::TOURNAMENT, ended.tournamentRank, grant);
    }
    if (ended.crestalCupRank)
        add(call, plan, ended, CrestalCupType::OVERALL, ended.crestalCupRank,
            std::make_shared<CrestalCupRewardGrant>());
}

}
