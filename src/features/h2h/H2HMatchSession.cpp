/*
 * Works out a match's outcome from its log and match info on each call and stores nothing, so
 * answers change as the log grows.
 */
#include "features/h2h/H2HMatchSession.h"

namespace Game {

// A missing event and one of another type both fail the cast and give the empty list, which is
// static so that the returned reference stays valid.
static const std::vector<MatchLeaderboardEntry>& resultsOf(const MatchLog& log) {
    static const std::vector<MatchLeaderboardEntry> none;
    const auto* end = dynamic_cast<const StrokePlayMatchCompleteEvent*>(log.matchCompleteEvent().get());
    return end ? end->results : none;
}

std::string H2HMatchSession::winningUserId() const {
    const auto& results = resultsOf(log);
    // Relies on the winner standing first in the results. An empty list has no eliminated entry,
    // so front() isn't reached.
    return std::ranges::any_of(results, &MatchLeaderboardEntry::eliminated) ? results.front().userId : "";
}

std::string H2HMatchSession::forfeitUserId() const {
    // Until the match is complete only the local player's leaving is known; afterwards the results
    // alone decide.
    if (!log.matchCompleteEvent()) return hasLocalUserLeft ? localUserId : "";
    const auto& results = resultsOf(log);
    const auto gone = std::ranges::find_if(results, &MatchLeaderboardEntry::forfeited);
    return gone == results.end() ? "" : gone->userId;
}

std::string H2HMatchSession::eventName() const {
    return h2hConfig ? "match.tour." + std::to_string(h2hConfig->tour) : "Unknown";
}

bool H2HMatchSession::isInTieBreaker() const {
    const auto& complete = log.lastHoleCompleteEvent();
    if (!complete || !matchInfo) return false;
    auto& holes = matchInfo->matchCourseInfo.holes;
    // With 18 holes, indexes 0 to 17 pass; others answer false before the list is read.
    return complete->holeIndex >= 0 && complete->holeIndex < int(holes.size()) &&
           holes[std::size_t(complete->holeIndex)].matchHoleType == MatchHoleType::TIEBREAKER;
}

}
