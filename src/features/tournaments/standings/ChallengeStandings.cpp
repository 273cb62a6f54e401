/*
 * Makes the table of a challenge without asking for a leaderboard. Recorded rounds are cut off at
 * the hole the player has reached, the player's best and current rounds are added, and the rows
 * are sorted and ranked. The second overload collects the entry, user id and best round from the
 * services, then hands them to the first, which works on its argument alone.
 */
#include "features/tournaments/standings/ChallengeStandings.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/tournaments/ChallengeServiceApi.h"

// A challenge is played against rounds that were played long ago, so its table is made here: the featured players have
// always got as far as the player.
namespace Game {

using Row = TournamentLeaderboard::Entry;
using Stage = TournamentConfigItem::DivisionStageConfig;

static Row featuredRow(const std::string& userId, const Row& played, const Stage& stage, int thruHole) {
    Row row{.userId = userId, .thruHole = thruHole, .roundFinal = thruHole == stage.numHoles()};
    const auto& holes = played.scorecard.holeScores;
    // Adds up just the holes up to thruHole, so that later results stay hidden; a shorter
    // recording ends the loop early. Four strokes on a par 5 add -1 to parScore.
    for (int i = 0; i < std::min(thruHole, int(holes.size())); ++i) {
        const auto& score = holes[std::size_t(i)];
        row.parScore += score.strokes - stage.holeInfo[std::size_t(i)].par;
        row.tiebreaker += score.tiebreaker;
        row.scorecard.holeScores.push_back(score);
    }
    return row;
}

static Row playersRow(const std::string& userId, const MatchScorecard::PlayerScorecard& card, const Stage& stage,
                      int thruHole) {
    Row row{.userId = userId, .thruHole = thruHole, .scorecard = card};
    row.parScore = card.getStrokesOfHoles(thruHole) - stage.getParOfHoles(thruHole);
    row.tiebreaker = card.getTiebreaker();
    // The hole count must be complete and the last hole finished. As thruHole is at most numHoles,
    // a value above 0 also means that the card has a last hole to look at.
    row.roundFinal =
        thruHole > 0 && int(card.holeScores.size()) == stage.numHoles() && card.holeScores.back().holeCompleted;
    return row;
}

ForcedStandings standingsOfChallenge(const ChallengeLeaderboardGenerateData& data) {
    const auto& challenge = data.tournamentInfo.connectedChallenge;
    const auto& config = data.tournamentInfo.config;
    if (!challenge || !config || config->divisions.empty() || config->divisions.front().stages.empty()) return {};
    const Stage& stage = config->divisions.front().stages.front();
    // The index starts at 0, so it equals the number of holes before the present one. At index 3
    // that gives 3 holes, or 4 if the present one counts, and never more than the stage has.
    const int played = std::min(data.currentHoleIndex + int(data.showCurrentHole), stage.numHoles());
    const int shown = data.bestScorecard ? stage.numHoles() : played;

    std::vector<Row> others;
    for (auto& [userId, result] : challenge->challengeTournament.featuredUserResults) {
        others.push_back(featuredRow(userId, result.scorecard, stage, shown));
        others.back().scorecard.displayEarly = data.bestScorecard.has_value();
    }
    std::optional<Row> best, current;
    if (data.bestScorecard) {
        best = playersRow(data.localUserId, *data.bestScorecard, stage, shown);
        best->scorecard.displayEarly = true;
    }
    const auto* card = data.matchScorecard ? data.matchScorecard->playerScorecards.get(data.localUserId) : nullptr;
    if (card) current = playersRow(data.localUserId, *card, stage, played);

    // Both of the player's rounds are shown until the new one is finished; then only the better one.
    const bool showsOne = best && current && current->roundFinal;
    const auto isBetter =
        Row::ascendingComparatorOverall(played == stage.numHoles() ? Row::Standings::Final : Row::Standings::Running);
    // The optionals are read only when showsOne has proved that both are filled. On a tie the best
    // round is not better, so the current one stays.
    const bool isBestBetter = showsOne && isBetter(*best, *current);
    TournamentLeaderboard table{std::move(others)};
    if (best && (!showsOne || isBestBetter)) table.entries.push_back(*best);
    if (current && !(showsOne && isBestBetter)) table.entries.push_back(*current);
    // A stable sort keeps tied rows in the order they were added, which puts the featured players
    // ahead of the player.
    std::ranges::stable_sort(table.entries, isBetter);
    const bool isBeforeTheFirst = !data.showCurrentHole && data.currentHoleIndex == 0;
    for (std::size_t i = 0; i < table.entries.size(); ++i) {
        Row& row = table.entries[i];
        // Ranks follow the position, so tied rows get different numbers. Rows without a played
        // hole keep the rank they started with.
        if (row.thruHole > 0) row.rank = int(i) + 1;
        // Before the first hole counts, the current round gets -1. The best round is told apart by
        // displayEarly and keeps its place.
        if (isBeforeTheFirst && row.userId == data.localUserId && !row.scorecard.displayEarly) row.rank = -1;
    }
    TournamentEntry entry;
    entry.division = config->divisions.front().divisionType;
    return {std::move(table), std::move(entry)};
}

ForcedStandings standingsOfChallenge(const TournamentInfo& tournamentInfo, int currentHoleIndex, PresentHole present,
                                     std::shared_ptr<const MatchScorecard> matchScorecard) {
    const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(tournamentInfo.id);
    return standingsOfChallenge({.tournamentInfo = tournamentInfo,
                                 .currentHoleIndex = currentHoleIndex,
                                 .localUserId = getService<UserServiceApi>().getUserId().value_or(""),
                                 .matchScorecard = std::move(matchScorecard),
                                 .bestScorecard = entry ? entry->bestScorecard : std::nullopt,
                                 .showCurrentHole = present == PresentHole::Counts});
}

}
