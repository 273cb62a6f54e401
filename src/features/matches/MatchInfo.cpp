/*
 * Answers questions about a match's description and its standings, by searching its lists and
 * adding up scores. The scorecard's questions about one hole go through find, which turns an
 * unknown player or a hole outside the list into null, so that the callers can answer 0 or false.
 * The totals read the list of hole scores directly and differ in whether an open hole counts.
 */
#include "features/matches/MatchInfo.h"

#include <numeric>

#include "features/matches/MatchUserData.h"
#include "physics/ground/Cup.h"

namespace Game {

static const SubtypeOf<MatchParams, FriendMatchParams> friendMatchParams("FriendMatchParams");

const MatchHoleInfo* MatchCourseInfo::getHoleInfo(int hole) const {
    // The result points into the vector, so it must not be kept once holes is refilled or grows.
    const auto found = std::ranges::find(holes, hole, &MatchHoleInfo::hole);
    return found == holes.end() ? nullptr : &*found;
}

int MatchPlayerInfo::getTotalTrophies() const {
    int total = 0;
    for (auto& [tour, won] : trophies) total += won;
    return total;
}
int MatchPlayerInfo::getTrophiesForTour(int tour) const { return trophies.valueOr(tour); }

const MatchPlayerInfo* MatchInfo::getPlayer(const std::string& userId) const {
    const auto found = std::ranges::find(players, userId, &MatchPlayerInfo::userId);
    return found == players.end() ? nullptr : &*found;
}

// The member pointer chooses the figure, so strokes and tiebreakers share one rule: an open hole
// adds nothing. Strokes of 3, 4 and 2 with the last hole open give 7.
template <class Holes>
static int sumOfCompleted(const Holes& holes, int MatchScorecard::HoleScore::*member) {
    int total = 0;
    for (auto& hole : holes)
        if (hole.holeCompleted) total += hole.*member;
    return total;
}
int MatchScorecard::PlayerScorecard::getTotalStrokes() const { return sumOfCompleted(holeScores, &HoleScore::strokes); }
int MatchScorecard::PlayerScorecard::getTiebreaker() const {
    return sumOfCompleted(holeScores, &HoleScore::tiebreaker);
}
int MatchScorecard::PlayerScorecard::getStrokesOfHoles(int currentHoleIndex) const {
    // The clamp keeps the end inside the list: -1 adds nothing, and 5 with three holes adds all
    // three.
    const auto end = holeScores.begin() + std::clamp(currentHoleIndex, 0, int(holeScores.size()));
    return std::accumulate(holeScores.begin(), end, 0,
                           [](int total, const HoleScore& hole) { return total + hole.strokes; });
}

const MatchScorecard::HoleScore* MatchScorecard::find(const std::string& userId, int holeIndex) const {
    const PlayerScorecard* player = playerScorecards.get(userId);
    return player && holeIndex >= 0 && holeIndex < int(player->holeScores.size())
               ? &player->holeScores[std::size_t(holeIndex)]
               : nullptr;
}
MatchScorecard::HoleScore* MatchScorecard::find(const std::string& userId, int holeIndex) {
    // Without as_const this would call itself instead of the const search.
    return const_cast<HoleScore*>(std::as_const(*this).find(userId, holeIndex));
}
int MatchScorecard::getCurrentHoleIndex(const std::string& userId) const {
    const PlayerScorecard* player = playerScorecards.get(userId);
    // The -1 is ambiguous: it also comes for an unknown player and for an empty list of scores.
    if (!player) return -1;
    const auto open = std::ranges::find(player->holeScores, false, &HoleScore::holeCompleted);
    return open == player->holeScores.end() ? -1 : int(open - player->holeScores.begin());
}
int MatchScorecard::getHoleScore(const std::string& userId, int holeIndex) const {
    const HoleScore* score = find(userId, holeIndex);
    return score ? score->strokes : 0;
}
bool MatchScorecard::isPlayComplete(const std::string& userId, int holeIndex) const {
    const HoleScore* score = find(userId, holeIndex);
    return score && score->holeCompleted;
}

std::optional<float> MatchHoleLeaderboardEntry::distanceToInnerLip() const {
    // Negative once the ball is nearer than the lip. A missing distance stays missing instead of
    // turning into a number.
    return distanceToHole ? std::optional(*distanceToHole - Cup::innerLip) : std::nullopt;
}
std::optional<float> MatchHoleLeaderboardEntry::distanceToOuterLip() const {
    return distanceToHole ? std::optional(*distanceToHole - Cup::outerLip) : std::nullopt;
}

}
