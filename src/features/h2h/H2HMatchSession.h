#pragma once
#include "features/clubs/ChatServiceApi.h"
#include "features/matches/MatchSession.h"
#include "models/CourseConfig.h"

namespace Game {

// A match against one opponent, as far as the server has told it.
struct H2HMatchSession : MatchSession {
    template <class E>
    using ByShot = std::map<std::string, std::map<int, std::map<int, std::shared_ptr<const E>>>>;  // user, hole, shot
    template <class E>
    using ByHole = std::map<int, std::shared_ptr<const E>>;

    // What copies of a session have in common: a copy says how things were at its time, but has all that came later.
    struct Received {
        // In the order of their arrival, but for actions and connections. The first is empty: it says that there is a
        // match.
        std::vector<MatchEventPointer> receivedMatchEvents{nullptr};
        std::array<PlayerEvents, 2> playerEvents;  // by the player's index
        ByShot<ShotInputStartedEvent> shotInputStartedEvents;
        ByShot<ShotInputCompleteEvent> shotInputCompleteEvents;
        ByShot<ShotTimerStartedEvent> shotTimerStartedEvents;
        ByHole<HoleStartedEvent> holeStartedEvents;
        ByHole<HoleCompleteEvent> holeCompleteEvents;
        std::shared_ptr<ChatChannelSubscription> chatChannelSubscription;  // while he is in the match's chat
    };

    std::shared_ptr<const H2HConfigItem> h2hConfig;  // of the tour
    std::shared_ptr<const CourseConfigItem> courseConfig, tieBreakerCourseConfig;
    std::string opponentUserId;
    bool isOpponentABot = false;
    int opponentPlayerIndex = 0;
    std::string forfeitUserId, winningUserId;         // empty for nobody
    bool isInTutorial = false;                        // his first match
    std::shared_ptr<MatchScorecard> matchScorecard;  // none before the match has started
    std::shared_ptr<Received> received = std::make_shared<Received>();

    const std::vector<MatchEventPointer>& receivedMatchEvents() const { return received->receivedMatchEvents; }
    PlayerEvents& getPlayerEvents(int playerIndex) const { return received->playerEvents.at(std::size_t(playerIndex)); }

    // The last of its kind, or none.
    template <class E>
    std::shared_ptr<const E> getLastH2HMatchEvent() const {
        return last<E>([](const E&) { return true; });
    }
    template <class E>
    std::shared_ptr<const E> getH2HMatchEvent(int holeIndex) const {
        return last<E>([=](const HoleEvent& event) { return event.holeIndex == holeIndex; });
    }
    template <class E>
    std::shared_ptr<const E> getH2HMatchShotEvent(int holeIndex, const std::string& userId) const {
        return last<E>(
            [&](const ShotEvent& event) { return event.holeIndex == holeIndex && event.userId == userId; });
    }
    template <class E>
    bool isStageEventQueued(int holeIndex) const {
        return getH2HMatchEvent<E>(holeIndex) != nullptr;
    }
    auto lastHoleStartedEvent() const { return getLastH2HMatchEvent<HoleStartedEvent>(); }
    auto lastHoleCompleteEvent() const { return getLastH2HMatchEvent<HoleCompleteEvent>(); }
    auto matchCompleteEvent() const { return getLastH2HMatchEvent<MatchCompleteEvent>(); }

    bool isInTieBreaker() const;  // the last hole that is complete was one
    bool isFriendMatch() const { return matchInfo && matchInfo->isFriendMatch; }
    bool didMatchEndInTie() const { return forfeitUserId.empty() && winningUserId.empty(); }  // so far
    bool didLocalUserWinMatch() const { return winningUserId == localUserId; }

private:
    template <class E, class F>
    std::shared_ptr<const E> last(F isIt) const {
        auto& events = received->receivedMatchEvents;
        for (auto event = events.rbegin(); event != events.rend(); ++event)
            if (auto found = std::dynamic_pointer_cast<const E>(*event); found && isIt(*found)) return found;
        return nullptr;
    }
};

}
