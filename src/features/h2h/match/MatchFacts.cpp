/*
 * Looks events up among those the session has received, and answers null or false for one that has
 * not come.
 */
#include "features/h2h/match/MatchFacts.h"

namespace Game {

bool MatchFacts::wasLastLocalShotRejected() const {
    // The first shot, index 0, has none before it, so index -1 is not looked up.
    return currentShotIndex > 0 && isRejected(ofShot(session->received->shotInputCompleteEvents, 1));
}

std::shared_ptr<const HoleStartedEvent> MatchFacts::holeStarted(int holeIndex) const {
    auto& holes = session->received->holeStartedEvents;
    auto found = holes.find(holeIndex);
    return found == holes.end() ? nullptr : found->second;
}

bool MatchFacts::isInHole(const std::string& userId, const HoleStartedEvent& event) const {
    const auto* state = stateOf(userId, event);
    return state && state->lastShotInfo && state->lastShotInfo->ballInHole;
}

}
