/*
 * Settles a stage of a tournament once its time is over, division by division. Rounds still under
 * way are ended first, then the table is closed, and only then is each player's result read from
 * it. A stage before the last brings news of the cut; the last one brings places, prizes and
 * ratings, and moves the entry to the completed ones. Players who dropped out at an earlier stage
 * are completed at the very end. Results reach players as grants, and other features hear of them
 * through events.
 */
#include "features/tournaments/server/TournamentClosing.h"

#include "account/server/AccountPage.h"
#include "engine/math/ContentHash.h"
#include "features/equipment/server/GearPage.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/service/RoundRules.h"
#include "server/ChangeRecord.h"

namespace Game {

namespace {

constexpr std::size_t mostCompleted = 20;  // entries that a document keeps of tournaments that are over

// The row of the player's best round that counts; none without a finished one.
std::optional<TournamentLeaderboard::Entry> rowOf(const TournamentTables::Rows& rows, const std::string& userId) {
    // A row without a rank is treated like no row, so callers may read `*rank` of what they get.
    const auto row = std::ranges::find(rows, userId, &TournamentLeaderboard::Entry::userId);
    return row == rows.end() || !row->rank ? std::nullopt : std::optional(*row);
}

int competitorsIn(const TournamentTables::Rows& rows) {
    return int(std::ranges::count_if(rows, [](auto& row) { return row.rank.has_value(); }));
}

// What the place in a stage is worth in the cup; none when the tournament does not count, or the player is in no cup.
std::optional<CrestalCupStats> countForCup(ServerCall& call, const Tournament& tournament, int stage,
                                           const TournamentLeaderboard::Entry& row) {
    // Stays empty unless a listener to the event fills it in.
    std::optional<CrestalCupStats> stats;
    const TournamentConfigItem& config = *tournament.config;
    if (!config.zcPointsEnabled) return stats;
    // Gives the time at which the stage ended, not the present one, so a late closing does not
    // shift the result.
    call.server.tell(call, CupTournamentEnded{.end = config.stages.at(std::size_t(stage)).endTime,
                                              .result = {.tournamentId = tournament.id,
                                                         .name = config.name,
                                                         .displayName = config.displayName,
                                                         .imageUrl = config.imageUrl,
                                                         .stageIndex = stage,
                                                         .numStages = tournament.stages(),
                                                         .rank = *row.rank,
                                                         .tournamentScore = row.getOverallParScore(),
                                                         .tiebreakerPoints = row.getOverallTiebreaker()},
                                              .stats = stats});
    return stats;
}

// Adds the place to the results that decide the player's group next time.
void rate(ServerCall& call, DivisionType division, const TournamentLeaderboard::Entry& placed, int competitors) {
    auto results = changeRecord(call, &User::tournamentUserData).ratingData[division].finalPercentiles;
    // Third of 40 gives 0.075, and smaller is better. A placed player is among the competitors
    // counted, so the divisor is at least one. TournamentEntries::setResults drops the oldest
    // results.
    results.push_back(float(*placed.rank) / float(competitors));
    TournamentEntries::setResults(call, division, results);
}

// Tells a player that the tournament has ended. Those who win nothing hear it, too.
std::shared_ptr<TournamentRewardGrant> newsOfEnd(ServerCall& call, const TournamentGroup& group,
                                                 TournamentEntry& entry) {
    auto grant = std::make_shared<TournamentRewardGrant>();
    grant->reason = GrantReason::tournamentComplete;
    TournamentRewardDefn& news = grant->tournamentRewardDefn;
    // The id comes from the group alone, so all its players share it, and the entry keeps the same
    // one as the grant. JSON readers often hold numbers as doubles, which are exact up to 2^53.
    news.id = entry.rewardDefnId = std::int64_t(ContentHash().add(group.id()).value() >> 12);  // exact in JSON
    news.tournamentId = group.tournament->id;
    news.imageURL = pictureAddress(call, group.tournament->config->imageUrl);
    return grant;
}

// Whether the player has yet to hear how a round has ended.
bool isRoundUnheard(const ServerCall& call, const std::string& tournamentId) {
    // Looks among the grants still to be claimed, and news of any stage of this tournament will
    // do.
    return std::ranges::any_of(call.player.get<User>().rewards->rewardsToClaim, [&](auto& grant) {
        const auto* round = dynamic_cast<const TournamentStageRewardGrant*>(grant.get());
        return round && round->tournamentId == tournamentId;
    });
}

// What the place wins in this group, with the boosts that `won` names. Behind the last prize it is nothing.
Reward prizeOf(const TournamentConfigItem::DivisionConfig& division, int cohortTier, TournamentRewardDefn& won) {
    // `won` is read as well as written: its place and boosts must be set before the call. Without
    // a tier for this cohort the preview is used unscaled.
    const auto* tier = division.getRewardForCohortTier(cohortTier);
    BagRewardPreview promised = division.rewardPreview.value_or(BagRewardPreview());
    if (tier) promised = scaledFor(*tier, promised);
    // Takes the first row that reaches the place, so rows must run from the best rank down. With
    // rows up to 1, 3 and 10, place 2 gets the second row and place 11 gets nothing.
    const auto prize = std::ranges::find_if(promised.rewards, [&](auto& row) { return won.place <= row.maxRank; });
    if (prize == promised.rewards.end()) return {};
    if (prize->clubDefn) won.clubBagType = prize->clubDefn->bagType, won.clubMulti = prize->clubMulti;
    if (tier) won.rewardTier = *tier;
    Reward pays(*prize);
    pays.boosts = won.rewardBoosts;
    return pays;
}

}

void TournamentClosing::close(const Tournament& tournament, int stage) {
    for (auto& division : tournament.config->divisions) {
        const TournamentGroup group{plans.find(tournament.id), division.divisionType};
        std::vector<std::string> players;
        // The ids are copied first because ending a round writes to the tables, which must not
        // change while they are being walked through.
        for (auto& [id, played] : tables.players(group, stage)) players.push_back(id);
        for (auto& id : players)
            closing(tournament.id, id, [&] {
                ServerPlayer* player = server.findPlayer(id);
                const TournamentEntry* entry = player ? tournamentEntryOf(*player, tournament.id) : nullptr;
                // A round of another stage is left alone.
                if (entry && entry->activeMatch && entry->activeMatch->stageIndex == stage)
                    entries.endRound(server.callOf(*player), tournament.id, FinalMatchStatus::TIME_EXPIRED);
            });
        // Must come after the rounds have ended, as that can still leave a player's unfinished
        // card in the table, and before closeFor, which reads the cut and the ranks.
        tables.close(group, stage);
        for (auto& id : players) closing(tournament.id, id, [&] { closeFor(group, stage, id); });
        if (stage + 1 < tournament.stages()) continue;
        // At the end of a tournament of three stages this goes through stages 0 and 1. Players
        // completed above, or found in an earlier stage already, have no active entry left and are
        // passed over.
        for (int earlier = 0; earlier < stage; ++earlier)  // those who missed a cut, or did not play on
            for (auto& [id, played] : tables.players(group, earlier))
                closing(tournament.id, id, [&, id = id] { completeEarlier(group, id); });
    }
}

void TournamentClosing::closeFor(const TournamentGroup& group, int stage, const std::string& userId) {
    const Tournament& tournament = *group.tournament;
    ServerPlayer* player = server.findPlayer(userId);
    if (!player || !tournamentEntryOf(*player, tournament.id)) return;
    ServerCall& call = server.callOf(*player);
    TournamentEntry& entry = changeRecord(call, &User::tournamentUserData).activeEntries[tournament.id];
    // Marks the stage and learns whether it was marked before, so closing it twice does not pay or
    // tell twice.
    if (std::exchange(entry.stages[stage].processed, true)) return;  // the server has had a wrong clock since
    if (stage + 1 == tournament.stages()) {
        // Has to run before complete(), which copies the entry with what reward() notes in it and
        // then erases it, leaving `entry` dangling.
        reward(call, group, entry);
        return complete(call, tournament.id);
    }
    // TournamentEntries::rejoin checks this index when the player wants to buy a way back into the
    // following stage.
    if (!tables.through(group, stage).contains(userId)) entry.eliminatedStageIndex = stage;
    auto grant = std::make_shared<TournamentStageRewardGrant>();  // pays nothing, only tells how it went
    grant->reason = GrantReason::tournamentStageComplete;
    grant->tournamentId = tournament.id, grant->stageIndex = stage;
    // A player without a finished round still gets the news, but without cup points.
    if (const auto row = rowOf(tables.table(group, stage), userId))
        grant->crestalCupStats = countForCup(call, tournament, stage, *row);
    addGrant(call, grant, Reward());
}

void TournamentClosing::completeEarlier(const TournamentGroup& group, const std::string& userId) {
    const std::string& tournamentId = group.tournament->id;
    ServerPlayer* player = server.findPlayer(userId);
    if (!player || !tournamentEntryOf(*player, tournamentId)) return;
    ServerCall& call = server.callOf(*player);
    TournamentEntry& entry = changeRecord(call, &User::tournamentUserData).activeEntries[tournamentId];
    // Whoever missed a cut has heard it then, unless that news still waits: home tells no round of what is over.
    const bool hasHeard = entry.eliminatedStageIndex && !isRoundUnheard(call, tournamentId);
    if (!hasHeard) addGrant(call, newsOfEnd(call, group, entry), Reward());
    const auto rows = tables.table(group, std::nullopt);
    // Missing the last stage does not spare a player the rating: a rank in the table of the whole
    // tournament counts for the next tier.
    if (const auto placed = rowOf(rows, userId)) rate(call, group.division, *placed, competitorsIn(rows));
    complete(call, tournamentId);
}

void TournamentClosing::complete(ServerCall& call, const std::string& tournamentId) {
    auto& data = changeRecord(call, &User::tournamentUserData);
    // Callers have made sure that the entry exists; otherwise the brackets would add an empty one
    // and file that as completed.
    data.completedEntries.push_back(data.activeEntries[tournamentId]);
    if (data.completedEntries.size() > mostCompleted) data.completedEntries.erase(data.completedEntries.begin());
    data.activeEntries.erase(tournamentId);
    // The terms also say whether mastery pins were used, so reward() has to read them before this.
    call.player.remove<TournamentTerms>(tournamentId);
}

void TournamentClosing::reward(ServerCall& call, const TournamentGroup& group, TournamentEntry& entry) {
    const Tournament& tournament = *group.tournament;
    const auto& division = *tournament.division(group.division);
    const int lastStage = tournament.stages() - 1;
    const auto grant = newsOfEnd(call, group, entry);
    const auto rows = tables.table(group, std::nullopt);
    const auto placed = rowOf(rows, call.player.id);
    if (!placed) {
        addGrant(call, grant, Reward());
        return;
    }
    rate(call, group.division, *placed, competitorsIn(rows));
    entry.tiebreaker = placed->getOverallTiebreaker();
    grant->crestalCupStats = countForCup(call, tournament, lastStage, *placed);
    TournamentRewardDefn& won = grant->tournamentRewardDefn;
    // Place and boosts go in before prizeOf, which works from both.
    won.place = *placed->rank;
    if (call.player.get<TournamentTerms>(tournament.id).usesMasteryPin) won.rewardBoosts = masteryPinBoosts(call);
    const Reward pays = prizeOf(division, entry.cohort.tier, won);

    EventEnded ended{.on = {.mode = PlayedIn::Tournament, .id = tournament.id, .stage = lastStage},
                     .division = group.division,
                     .rank = won.place,
                     .competitors = competitorsIn(rows),
                     .bringsClubPoints = tournament.config->guildPointsEnabled};
    // Counts the holes of all stages, not just the last.
    for (auto& stage : division.stages) ended.holes += stage.numHoles();
    ended.coins = pays.certainCoins();
    ended.boosts = won.rewardBoosts;
    // The club's boosts are added to the event only. The player's own prize was worked out above
    // and does not grow by them.
    for (const RewardBoost& boost : clubBoostsOf(division, entry.cohort.tier)) ended.boosts.push_back(boost);
    // The event carries the id of the grant, so the grant has to be made before anyone is told.
    ended.grantId = addGrant(call, grant, pays);
    server.tell(call, ended);
}

}
