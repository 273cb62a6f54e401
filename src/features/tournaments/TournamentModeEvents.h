#pragma once
#include "core/events/EventBus.h"
#include "features/matches/MatchInfo.h"

// The events of a round, for whoever records it. Those that all modes share are in features/replay/GameModeEvents.h.
// Holes, shots and attempts count from 0.
namespace Game {

struct TournamentLoadHole : EventBase {
    TournamentLoadHole(int holeIndex, DivisionType division, int startingPin, int stageIndex)
        : holeIndex(holeIndex), division(division), startingPin(startingPin), stageIndex(stageIndex) {}
    int holeIndex;
    DivisionType division;
    int startingPin, stageIndex;
};
struct TournamentReadyGoEvent : EventBase {};  // play of a hole begins

struct TournamentHoleEvent : EventBase {
    TournamentHoleEvent(int holeIndex, int finalShotIndex, int holeAttempt)
        : holeIndex(holeIndex), finalShotIndex(finalShotIndex), holeAttempt(holeAttempt) {}
    int holeIndex, finalShotIndex, holeAttempt;
};
struct TournamentPracticeCompleteEvent : TournamentHoleEvent {
    using TournamentHoleEvent::TournamentHoleEvent;
};
struct TournamentHoleRestartEvent : TournamentHoleEvent {
    using TournamentHoleEvent::TournamentHoleEvent;
};
struct TournamentHoleCompleteEvent : TournamentHoleEvent {  // of a hole that counts
    TournamentHoleCompleteEvent(int holeIndex, std::string matchId,
                                std::shared_ptr<const MatchScorecard> matchScorecard,
                                std::optional<CourseMasteryTier> masteryPinTier, DivisionType division,
                                int finalShotIndex, int holeAttempt)
        : TournamentHoleEvent(holeIndex, finalShotIndex, holeAttempt),
          matchId(std::move(matchId)),
          matchScorecard(std::move(matchScorecard)),
          masteryPinTier(masteryPinTier),
          division(division) {}
    std::string matchId;
    std::shared_ptr<const MatchScorecard> matchScorecard;
    std::optional<CourseMasteryTier> masteryPinTier;
    DivisionType division;
};

}
