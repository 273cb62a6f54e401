/*
 * Writes an event as one line of text by testing its runtime type: shot events first, then hole
 * events, and the match id for whatever is neither. The session serves only to say which of the
 * players a shot belongs to.
 */
#include "features/h2h/match/MatchEventText.h"

#include "engine/describe/Fields.h"
#include "engine/text/PlainText.h"

namespace Game {

static std::string resultsOf(const HoleCompleteEvent& hole) {
    std::string all;
    // An entry without a distance gets -1.00 in its place, so every entry has the same fields.
    for (auto& entry : hole.results)
        all += formatted(" %s=(Strokes=%d Completed=%d DistanceToHole=%.2f)", entry.userId.c_str(), entry.score,
                         entry.holeCompleted, double(entry.distanceToOuterLip().value_or(-1)));
    return all;
}

static std::string figuresOf(const MatchEvent& event, const MatchSession& match) {
    if (auto* shot = dynamic_cast<const ShotEvent*>(&event)) {
        const std::string which =
            formatted("ShotIndex=%d Player=%s", shot->shotIndex, match.getPlayerDebugType(shot->userId));
        if (auto* input = dynamic_cast<const ShotInputStartedEvent*>(shot))
            return which + " TimerStart=" + toText(input->timerStartTime);
        if (auto* timer = dynamic_cast<const ShotTimerStartedEvent*>(shot))
            return which + " Start=" + toText(timer->inputStartTime) + " End=" + toText(timer->inputEndTime);
        // What comes this far started neither the input nor the timer. Only a verdict with
        // receivedShot set reads Received=True; a shot event of another kind reads False as well.
        const auto* complete = dynamic_cast<const ShotInputCompleteEvent*>(shot);
        return which + (complete && complete->receivedShot ? " Received=True" : " Received=False");
    }
    if (auto* hole = dynamic_cast<const HoleEvent*>(&event)) {
        const auto* complete = dynamic_cast<const HoleCompleteEvent*>(hole);
        return "HoleIndex=" + std::to_string(hole->holeIndex) + (complete ? resultsOf(*complete) : "");
    }
    return "MatchId=" + event.matchId;
}

std::string textOf(const MatchEvent& event, const MatchSession& match) {
    return toText(event.timestamp) + ": received: " + subtypeName(event) + ": " + figuresOf(event, match);
}

}
