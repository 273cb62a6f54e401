#include "features/h2h/H2HMatchSession.h"

namespace Game {

bool H2HMatchSession::isInTieBreaker() const {
    const auto complete = lastHoleCompleteEvent();
    if (!complete || !matchInfo) return false;
    auto& holes = matchInfo->matchCourseInfo.holes;
    return complete->holeIndex >= 0 && complete->holeIndex < int(holes.size()) &&
           holes[std::size_t(complete->holeIndex)].matchHoleType == MatchHoleType::TIEBREAKER;
}

}
