/*
 * Defines the messages for the start and end of a mode, the figures of a round and the steps of a
 * shot. Shot events take the player, shot, hole and attempt from GameModeShotEvent, so a listener
 * can match them to one record. Those that hand over whole models derive from EventBase and list
 * no fields, while the others are actions with a name of their own. Where an action adds data to
 * be described, its describe calls the base's first.
 */
#pragma once
#include "models/Inventory.h"
#include "models/ReplayAction.h"
#include "physics/shots/ShotReplayDataModel.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "play/modes/ShotResults.h"

// Events by which the golf modes tell how a round goes, so that it can be recorded. The recorder knows no mode, and no
// mode knows the recorder.
namespace Game {

// The id may be left out and is then empty. The constructor is explicit, so a plain string does
// not turn into this event by accident.
struct GameModeStartedEvent final : GameAction<GameModeStartedEvent, "GameModeStarted"> {
    explicit GameModeStartedEvent(std::string matchId = {}) : matchId(std::move(matchId)) {}
    std::string matchId;
};
// The running golf mode unloads: its recording ends here.
struct GameModeEndedEvent final : GameAction<GameModeEndedEvent, "GameModeEnded"> {};

struct RoundStatsUpdateEvent final : GameAction<RoundStatsUpdateEvent, "RoundResultStatsUpdate"> {
    RoundStatsUpdateEvent() = default;
    // Score, shots and holeOuts are all int and the next two both float, so the compiler accepts
    // swapped arguments. Keep to the order of the fields.
    RoundStatsUpdateEvent(int score, int shots, int holeOuts, float totalFeetFromPin, float averageShotTime,
                          Map<int, int> scorePercentiles)
        : score(score),
          shots(shots),
          holeOuts(holeOuts),
          totalFeetFromPin(totalFeetFromPin),
          averageShotTime(averageShotTime),
          scorePercentiles(std::move(scorePercentiles)) {}
    // The initial zeros matter for the default constructor, which would otherwise leave these
    // numbers undefined.
    int score = 0, shots = 0, holeOuts = 0;
    float totalFeetFromPin = 0, averageShotTime = 0;  // seconds
    Map<int, int> scorePercentiles;
    static void describe(auto& f) {
        using R = RoundStatsUpdateEvent;
        GameAction::describe(f), f("score", &R::score), f("shots", &R::shots), f("holeOuts", &R::holeOuts);
        f("totalFeetFromPin", &R::totalFeetFromPin), f("averageShotTime", &R::averageShotTime);
        f("scorePercentiles", &R::scorePercentiles);
    }
};

// Somebody's shot on a hole; all three numbers count from 0. Records have them once, and not with each action.
struct GameModeShotEvent {
    GameModeShotEvent() = default;
    // The three numbers share one type, so their order is all that tells them apart: shot, hole,
    // attempt.
    GameModeShotEvent(std::string userId, int shotIndex, int holeIndex, int holeAttempt)
        : userId(std::move(userId)), shotIndex(shotIndex), holeIndex(holeIndex), holeAttempt(holeAttempt) {}
    std::string userId;
    // The third shot on the first hole at the first attempt is 2, 0, 0. Add 1 for a number that
    // people read, as shotPlayed does for the stroke.
    int shotIndex = 0, holeIndex = 0, holeAttempt = 0;
};
// The player may aim. The clock of the shot's record begins, also a second time.
struct ShotStartedEvent final : UserAction<ShotStartedEvent, "ShotStarted">, GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
// The ball is hit.
struct TookShotEvent final : UserAction<TookShotEvent, "TakeShot">, GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
// Takes over the constructor of GameModeShotEvent. An inherited constructor does not suppress the
// implicit default one, so the event can also be made empty and filled later.
struct ShotCompleteEvent final : UserAction<ShotCompleteEvent, "ShotComplete">, GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
// Carries no data beyond the shot it belongs to, and neither does the event that ends the fly-by.
struct FlyByStartedEvent final : UserAction<FlyByStartedEvent, "FlyByStart">, GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
struct FlyByCompleteEvent final : UserAction<FlyByCompleteEvent, "FlyByComplete">, GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};

// Before the first aim.
struct SetupInitialShotEvent final : EventBase, GameModeShotEvent {
    // Four integers stand in a row here: shot, hole, pin, tee. The attempt comes last, after the
    // setup, unlike in the base's constructor, where it follows the hole.
    SetupInitialShotEvent(std::string userId, int shotIndex, int holeIndex, int pin, int tee, const Vec3& from,
                          std::shared_ptr<const ShotSetupDataModel> shotSetup, int holeAttempt)
        : GameModeShotEvent(std::move(userId), shotIndex, holeIndex, holeAttempt),
          startingPosition(from),
          pin(pin),
          tee(tee),
          setupData(std::move(shotSetup)) {}
    Vec3 startingPosition;
    // Neither has a default value. That is sound because the event has no default constructor and
    // the one above sets both.
    int pin, tee;  // below 0 as they were
    // Shared with the sender but const, so listeners can read the setup and not change it through
    // this pointer.
    std::shared_ptr<const ShotSetupDataModel> setupData;
};
// The flight has been computed.
struct GameModeShotSetupEvent final : EventBase, GameModeShotEvent {
    // The pointers are passed by value and moved into place, so the event shares ownership and the
    // models live at least as long as it does.
    GameModeShotSetupEvent(std::string userId, int shotIndex, int holeIndex,
                           std::shared_ptr<ShotReplayDataModel> replayData,
                           std::shared_ptr<ShotSetupDataModel> setupData, std::optional<Wind> wind,
                           std::shared_ptr<Inventory> inventory, int maxTrophyCount, int maxDivisionReached,
                           int holeAttempt)
        : GameModeShotEvent(std::move(userId), shotIndex, holeIndex, holeAttempt),
          replayData(std::move(replayData)),
          setupData(std::move(setupData)),
          wind(std::move(wind)),
          inventory(std::move(inventory)),
          maxTrophyCount(maxTrophyCount),
          maxDivisionReached(maxDivisionReached) {}
    // Not const, unlike the setup in SetupInitialShotEvent: a change that one listener makes is
    // seen by everyone who holds the same model.
    std::shared_ptr<ShotReplayDataModel> replayData;
    std::shared_ptr<ShotSetupDataModel> setupData;
    // Empty if no wind was given, so test it before reading the speed.
    std::optional<Wind> wind;  // before the ball's resistance counts
    std::shared_ptr<Inventory> inventory;
    int maxTrophyCount, maxDivisionReached;
};
// What the flight's interface adds to the result.
struct ApproachShotSetDataEvent final : UserAction<ApproachShotSetDataEvent, "ApproachShotDataUpdate">,
                                        GameModeShotEvent,
                                        ApproachShotData {
    // Has to be spelled out because the constructor below would otherwise suppress it.
    ApproachShotSetDataEvent() = default;
    // The data is copied into the base part of the event, so the caller's object may change or
    // vanish afterwards.
    ApproachShotSetDataEvent(std::string userId, int shotIndex, const ApproachShotData& data, int holeIndex,
                             int holeAttempt)
        : GameModeShotEvent(std::move(userId), shotIndex, holeIndex, holeAttempt), ApproachShotData(data) {}
    static void describe(auto& f) {
        // The shot's player and numbers are left out on purpose, since records keep them
        // elsewhere. Only what this action adds is listed.
        UserAction::describe(f), f("score", &ApproachShotData::score), f("topX", &ApproachShotData::topX);
    }
};
// Built like ApproachShotSetDataEvent, with GIRData as the base that holds the values. Those
// members can be read directly from the event.
struct GIRShotSetDataEvent final : UserAction<GIRShotSetDataEvent, "GIRShotDataUpdate">, GameModeShotEvent, GIRData {
    GIRShotSetDataEvent() = default;
    GIRShotSetDataEvent(std::string userId, int shotIndex, const GIRData& data, int holeIndex, int holeAttempt)
        : GameModeShotEvent(std::move(userId), shotIndex, holeIndex, holeAttempt), GIRData(data) {}
    static void describe(auto& f) {
        // A field added to GIRData is not picked up by itself; it must be named here to be
        // described.
        UserAction::describe(f), f("tieBreakerScore", &GIRData::tieBreakerScore), f("gir", &GIRData::gir);
    }
};

}
