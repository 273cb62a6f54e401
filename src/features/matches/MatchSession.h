#pragma once
#include "features/matches/MatchEvents.h"

namespace Game {

// What the server has told of one shot; or, for all shots of a player, the last event of each kind. None until it has
// come.
struct ShotEvents {
    std::shared_ptr<const ShotInputStartedEvent> shotInputStartedEvent;    // it may be played
    std::shared_ptr<const ShotTimerStartedEvent> shotTimerStartedEvent;    // its time runs
    std::shared_ptr<const ShotInputCompleteEvent> shotInputCompleteEvent;  // it was judged

    int getShotIndex() const { return shotInputStartedEvent ? shotInputStartedEvent->shotIndex : 0; }  // the next one
    bool wasRejected() const { return shotInputCompleteEvent && !shotInputCompleteEvent->receivedShot; }
};

// All that the server has told of one match so far, whatever is played there and by how many. The log takes the events
// and knows how things stand. A listener that needs every event reads on from where it stopped.
class MatchLog {
public:
    std::shared_ptr<MatchScorecard> scorecard;  // none before the match has started

    // Of players' actions only the strokes are kept. What else they bring is for listeners.
    void take(const MatchEventPointer& event);
    const std::vector<MatchEventPointer>& events() const { return received; }  // in the order of their arrival
    std::size_t heard() const { return count; }                                // also of what is not kept

    // The last one of its kind, or none.
    template <class E>
    std::shared_ptr<const E> last() const {
        return last<E>([](const E&) { return true; });
    }
    template <class E>
    std::shared_ptr<const E> last(int holeIndex) const {
        return last<E>([=](const HoleEvent& event) { return event.holeIndex == holeIndex; });
    }
    const std::shared_ptr<const HoleStartedEvent>& lastHoleStartedEvent() const { return holeStarted; }
    const std::shared_ptr<const HoleCompleteEvent>& lastHoleCompleteEvent() const { return holeComplete; }
    const std::shared_ptr<const MatchCompleteEvent>& matchCompleteEvent() const { return matchComplete; }

    const ShotEvents& latestOf(const std::string& userId) const;
    ShotEvents ofShot(const std::string& userId, int holeIndex, int shotIndex) const;

private:
    template <class E, class F>
    std::shared_ptr<const E> last(F isIt) const {
        for (auto event = received.rbegin(); event != received.rend(); ++event)
            if (auto found = std::dynamic_pointer_cast<const E>(*event); found && isIt(*found)) return found;
        return nullptr;
    }
    void setStrokes(const std::string& userId, int holeIndex, int strokes);

    std::vector<MatchEventPointer> received;
    std::size_t count = 0;
    std::map<std::string, ShotEvents> latest;  // by user
    std::shared_ptr<const HoleStartedEvent> holeStarted;
    std::shared_ptr<const HoleCompleteEvent> holeComplete;
    std::shared_ptr<const MatchCompleteEvent> matchComplete;
};

enum class MatchChannel { Matches, Battles };  // on which the server tells of a match

// A match that is being played here. The service for its kind of match makes it, with the data that only this kind has;
// then MatchServiceApi::follow keeps its log.
struct MatchSession {
    std::shared_ptr<const MatchInfo> matchInfo;
    std::string localUserId;
    MatchChannel channel{};
    MatchLog log;

    virtual ~MatchSession() = default;
    const ShotEvents& ownEvents() const { return log.latestOf(localUserId); }
    // A player's place in the match. Both throw std::out_of_range for somebody who does not play here.
    int getPlayerIndex(const std::string& userId) const;
    const std::string& getUserId(int playerIndex) const {
        return matchInfo->players.at(std::size_t(playerIndex)).userId;
    }
    // For logs.
    const char* getPlayerDebugType(const std::string& userId) const {
        return userId == localUserId ? "LOCAL" : "OPPONENT";
    }
};
using MatchSessionPointer = std::shared_ptr<const MatchSession>;

}
