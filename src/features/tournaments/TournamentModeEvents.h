/*
 * Describes the steps of a tournament round as plain values: a hole is loaded, play begins, and
 * the hole ends as practice, by a restart or as one that counts, after which the standings may be
 * seen. Each event gets its name from GameAction and hands its fields, by name, to a visitor in
 * describe. Scorecards, tables and entries are copied by the constructors, so later changes to the
 * source do not reach an event.
 */
#pragma once
#include "features/matches/MatchInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/ReplayAction.h"

// The events of a round, for whoever records it. Those that all modes share are in features/replay/GameModeEvents.h.
// Holes, shots and attempts count from 0.
namespace Game {

struct TournamentLoadHole final : GameAction<TournamentLoadHole, "TournamentLoadHole"> {
    // Needed beside the constructor below, which would otherwise leave the type without a default
    // one.
    TournamentLoadHole() = default;
    TournamentLoadHole(int holeIndex, DivisionType division, int startingPin, int stageIndex)
        : holeIndex(holeIndex), division(division), startingPin(startingPin), stageIndex(stageIndex) {}
    int holeIndex = 0;
    DivisionType division{};
    int startingPin = 0, stageIndex = 0;
    static void describe(auto& f) {
        using H = TournamentLoadHole;
        GameAction::describe(f), f("holeIndex", &H::holeIndex), f("division", &H::division);
        f("startingPin", &H::startingPin), f("stageIndex", &H::stageIndex);
    }
};
// Play of a hole begins.
struct TournamentReadyGoEvent final : GameAction<TournamentReadyGoEvent, "TournamentReadyGo"> {};

// The part that three events share. It is no GameAction itself, so it has no event name until a
// struct joins it with one.
struct TournamentHoleEvent {
    // All arguments have defaults, so this is the default constructor too. The first attempt at
    // the first hole, ended by the fourth shot, is (0, 3, 0).
    explicit TournamentHoleEvent(int holeIndex = 0, int finalShotIndex = 0, int holeAttempt = 0)
        : holeIndex(holeIndex), finalShotIndex(finalShotIndex), holeAttempt(holeAttempt) {}
    int holeIndex, finalShotIndex, holeAttempt;
    static void describe(auto& f) {
        using H = TournamentHoleEvent;
        f("holeIndex", &H::holeIndex), f("finalShotIndex", &H::finalShotIndex), f("holeAttempt", &H::holeAttempt);
    }
};
struct TournamentPracticeCompleteEvent final
    : GameAction<TournamentPracticeCompleteEvent, "TournamentPracticeHoleComplete">,
      TournamentHoleEvent {
    using TournamentHoleEvent::TournamentHoleEvent;
    // Both bases have a describe, so the name would be ambiguous without this one; it runs them in
    // turn, the action's fields first.
    static void describe(auto& f) { GameAction::describe(f), TournamentHoleEvent::describe(f); }
};
struct TournamentHoleRestartEvent final : GameAction<TournamentHoleRestartEvent, "TournamentRestartHole">,
                                          TournamentHoleEvent {
    using TournamentHoleEvent::TournamentHoleEvent;
    static void describe(auto& f) { GameAction::describe(f), TournamentHoleEvent::describe(f); }
};
// Of a hole that counts.
struct TournamentHoleCompleteEvent final : GameAction<TournamentHoleCompleteEvent, "TournamentHoleComplete">,
                                           TournamentHoleEvent {
    TournamentHoleCompleteEvent() = default;
    // The order differs from TournamentHoleEvent: shot and attempt come last, after the division.
    // The scorecard may be null; the event then has none.
    TournamentHoleCompleteEvent(int holeIndex, std::string matchId, const MatchScorecard* matchScorecard,
                                std::optional<CourseMasteryTier> masteryPinTier, DivisionType division,
                                int finalShotIndex, int holeAttempt)
        : TournamentHoleEvent(holeIndex, finalShotIndex, holeAttempt),
          matchId(std::move(matchId)),
          matchScorecard(matchScorecard ? std::make_shared<MatchScorecard>(*matchScorecard) : nullptr),
          masteryPinTier(masteryPinTier),
          division(division) {}
    std::string matchId;
    std::shared_ptr<MatchScorecard> matchScorecard;  // a copy: the player's own goes on changing
    std::optional<CourseMasteryTier> masteryPinTier;
    DivisionType division{};
    static void describe(auto& f) {
        using H = TournamentHoleCompleteEvent;
        // Lists the base's fields itself instead of calling its describe: the hole goes by "hole"
        // here, but by "holeIndex" in the other events.
        GameAction::describe(f), f("hole", &H::holeIndex), f("holeAttempt", &H::holeAttempt);
        f("matchId", &H::matchId), f("matchScorecard", &H::matchScorecard), f("masteryPinTier", &H::masteryPinTier);
        f("division", &H::division), f("finalShotIndex", &H::finalShotIndex);
    }
};
// The player sees the standings after a hole. Table and entry are missing when the table could not be loaded; both are
// copies.
struct TournamentHoleCompleteContinueEvent final
    : GameAction<TournamentHoleCompleteContinueEvent, "TournamentHoleCompleteContinue"> {
    TournamentHoleCompleteContinueEvent() = default;
    // The table comes by reference, so an event made here has one, even if empty; only the entry
    // can be missing. The default constructor leaves both null.
    TournamentHoleCompleteContinueEvent(const TournamentLeaderboard& leaderboard,
                                        const std::optional<TournamentEntry>& entry)
        : leaderboard(std::make_shared<TournamentLeaderboard>(leaderboard)),
          entry(entry ? std::make_shared<TournamentEntry>(*entry) : nullptr) {}
    std::shared_ptr<TournamentLeaderboard> leaderboard;
    std::shared_ptr<TournamentEntry> entry;
    static void describe(auto& f) {
        GameAction::describe(f), f("leaderboard", &TournamentHoleCompleteContinueEvent::leaderboard);
        f("entry", &TournamentHoleCompleteContinueEvent::entry);
    }
};

}
