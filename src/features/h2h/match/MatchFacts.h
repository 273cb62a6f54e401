#pragma once
#include "features/h2h/H2HMatchSession.h"

namespace Game {

// What the events of a match say about the hole and the shot that the local player is on. The server alone decides who
// plays, when his time begins and ends, and whether a shot counts; all that the mode does follows from here.
struct MatchFacts {
    H2HMatchSessionPointer session;
    int currentHoleIndex = 0;  // 0 is the match's own hole, then come the tie-breakers
    int currentShotIndex = 0;  // his next or present one on it, as the server counts

    // Of his present shot: it may be played, its time runs, it was judged. None before.
    auto getShotInputStartedEvent() const { return ofShot(session->received->shotInputStartedEvents); }
    auto getShotTimerStartedEvent() const { return ofShot(session->received->shotTimerStartedEvents); }
    auto getShotInputCompleteEvent() const { return ofShot(session->received->shotInputCompleteEvents); }
    bool wasCurrentLocalShotRejected() const { return isRejected(getShotInputCompleteEvent()); }
    bool wasLastLocalShotRejected() const;  // the one before it

    std::shared_ptr<const HoleStartedEvent> getHoleStartedEvent() const { return holeStarted(currentHoleIndex); }
    bool isAnotherHoleStarted() const { return holeStarted(currentHoleIndex + 1) != nullptr; }
    bool isMatchComplete() const { return session->matchCompleteEvent() != nullptr; }
    bool isUndecided() const { return session->didMatchEndInTie(); }  // nobody has won or left, so far
    const HoleStartedEvent::PlayerState* stateOf(const std::string& userId, const HoleStartedEvent& event) const {
        return event.playerStates.get(userId);
    }
    bool isInHole(const std::string& userId, const HoleStartedEvent& event) const;  // when that was told
    bool areBothUsersInHole(const HoleStartedEvent& event) const {
        return isInHole(session->localUserId, event) && isInHole(session->opponentUserId, event);
    }

private:
    template <class E>
    std::shared_ptr<const E> ofShot(const H2HMatchSession::ByShot<E>& events, int shotsBefore = 0) const {
        auto user = events.find(session->localUserId);
        if (user == events.end()) return nullptr;
        auto hole = user->second.find(currentHoleIndex);
        if (hole == user->second.end()) return nullptr;
        auto shot = hole->second.find(currentShotIndex - shotsBefore);
        return shot == hole->second.end() ? nullptr : shot->second;
    }
    static bool isRejected(const std::shared_ptr<const ShotInputCompleteEvent>& verdict) {
        return verdict && !verdict->receivedShot;
    }
    std::shared_ptr<const HoleStartedEvent> holeStarted(int holeIndex) const;
};

}
