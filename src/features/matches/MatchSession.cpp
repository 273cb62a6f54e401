/*
 * Turns the stream of a match's events into its present standing. Events enter by take(), which
 * keeps all but players' actions and connection news, and updates the scorecard, each user's
 * latest shot events and the last hole events on the way. Questions about one shot are answered by
 * searching the kept events.
 */
#include "features/matches/MatchSession.h"

#include <stdexcept>

namespace Game {

// Returns whether the event was of one of the three kinds.
static bool put(ShotEvents& events, const std::shared_ptr<const ShotEvent>& event) {
    // Writes the place only if the cast succeeds, so the chain of || below stops at the first kind
    // that fits.
    auto putInto = [&event]<class E>(std::shared_ptr<const E>& place) {
        auto its = std::dynamic_pointer_cast<const E>(event);
        return its && (place = std::move(its));
    };
    return putInto(events.shotInputStartedEvent) || putInto(events.shotTimerStartedEvent) ||
           putInto(events.shotInputCompleteEvent);
}

void MatchLog::take(const MatchEventPointer& event) {
    // Counted before the early returns, so heard() can be more than events().size().
    ++count;
    if (auto* action = dynamic_cast<const UserMatchActionEvent*>(event.get())) {
        // Shot indices start at zero: shotIndex 2 makes 3 strokes. The number is set, not added,
        // so hearing of the same shot again does not count it twice.
        if (auto* shot = dynamic_cast<const StrokePlayUserShotTakenAction*>(action->action.get()))
            setStrokes(shot->userId, shot->stageIndex, shot->shotIndex + 1);
        return;
    }
    if (dynamic_cast<const UserConnectionStatusEvent*>(event.get())) return;
    received.push_back(event);
    if (auto shot = std::dynamic_pointer_cast<const ShotEvent>(event)) {
        put(latest[shot->userId], shot);
        if (dynamic_cast<const ShotInputCompleteEvent*>(shot.get()))
            setStrokes(shot->userId, shot->holeIndex, shot->shotIndex + 1);
    } else if (auto* started = dynamic_cast<const StrokePlayMatchStartedEvent*>(event.get())) {
        scorecard = started->scorecard;
    } else if (auto hole = std::dynamic_pointer_cast<const HoleStartedEvent>(event)) {
        holeStarted = hole;
        if (!scorecard) return;
        // One score is added where the list is too short: with 2 scores and holeIndex 2, 2 < 3
        // adds the third. The same event again adds none.
        for (auto& [id, player] : scorecard->playerScorecards)
            if (int(player.holeScores.size()) < hole->holeIndex + 1) player.holeScores.emplace_back();
    } else if (auto complete = std::dynamic_pointer_cast<const HoleCompleteEvent>(event)) {
        holeComplete = complete;
        if (!scorecard) return;
        for (auto& [id, score] : complete->scores)
            if (auto* written = scorecard->find(id, complete->holeIndex)) *written = score;
    } else if (auto end = std::dynamic_pointer_cast<const MatchCompleteEvent>(event)) {
        matchComplete = end;
    }
}

void MatchLog::setStrokes(const std::string& userId, int holeIndex, int strokes) {
    if (auto* score = scorecard ? scorecard->find(userId, holeIndex) : nullptr) score->strokes = strokes;
}

const ShotEvents& MatchLog::latestOf(const std::string& userId) const {
    // Returned by reference, so it has to outlive the call.
    static const ShotEvents none;
    const auto found = latest.find(userId);
    return found == latest.end() ? none : found->second;
}

ShotEvents MatchLog::ofShot(const std::string& userId, int holeIndex, int shotIndex) const {
    ShotEvents its;
    for (auto& event : received) {
        auto* shot = dynamic_cast<const ShotEvent*>(event.get());
        // A later event of the same kind replaces an earlier one. The pointer given to put()
        // shares ownership with the log's event.
        if (shot && shot->shotIndex == shotIndex && shot->holeIndex == holeIndex && shot->userId == userId)
            put(its, {event, shot});
    }
    return its;
}

int MatchSession::getPlayerIndex(const std::string& userId) const {
    const auto& players = matchInfo->players;
    const auto found = std::ranges::find(players, userId, &MatchPlayerInfo::userId);
    if (found == players.end()) throw std::out_of_range(userId + " does not play in the match " + matchInfo->id);
    return int(found - players.begin());
}

}
