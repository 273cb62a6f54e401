#pragma once
#include "core/events/EventBus.h"
#include "models/Inventory.h"
#include "physics/shots/ShotReplayDataModel.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "play/modes/ShotResults.h"

// Events by which the golf modes tell how a round goes, so that it can be recorded. The recorder knows no mode, and no
// mode knows the recorder.
namespace Game {

struct GameModeStartedEvent : EventBase {
    explicit GameModeStartedEvent(std::string matchId) : matchId(std::move(matchId)) {}
    std::string matchId;
};
// The running golf mode unloads: its recording ends here.
struct GameModeEndedEvent : EventBase {};

struct RoundStatsUpdateEvent : EventBase {
    RoundStatsUpdateEvent(int score, int shots, int holeOuts, float totalFeetFromPin, float averageShotTime,
                          Map<int, int> scorePercentiles)
        : score(score),
          shots(shots),
          holeOuts(holeOuts),
          totalFeetFromPin(totalFeetFromPin),
          averageShotTime(averageShotTime),
          scorePercentiles(std::move(scorePercentiles)) {}
    int score, shots, holeOuts;
    float totalFeetFromPin, averageShotTime;  // seconds
    Map<int, int> scorePercentiles;
};

// Somebody's shot on a hole; all three numbers count from 0.
struct GameModeShotEvent : EventBase {
    GameModeShotEvent(std::string userId, int shotIndex, int holeIndex, int holeAttempt)
        : userId(std::move(userId)), shotIndex(shotIndex), holeIndex(holeIndex), holeAttempt(holeAttempt) {}
    std::string userId;
    int shotIndex, holeIndex, holeAttempt;
};
// The player may aim.
struct ShotStartedEvent : GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
// The ball is hit.
struct TookShotEvent : GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
struct ShotCompleteEvent : GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
struct FlyByStartedEvent : GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};
struct FlyByCompleteEvent : GameModeShotEvent {
    using GameModeShotEvent::GameModeShotEvent;
};

// Before the first aim.
struct SetupInitialShotEvent : GameModeShotEvent {
    SetupInitialShotEvent(std::string userId, int shotIndex, int holeIndex, int pin, int tee, const Vec3& from,
                          std::shared_ptr<const ShotSetupDataModel> shotSetup, int holeAttempt)
        : GameModeShotEvent(std::move(userId), shotIndex, holeIndex, holeAttempt),
          startingPosition(from),
          pin(pin),
          tee(tee),
          setupData(std::move(shotSetup)) {}
    Vec3 startingPosition;
    int pin, tee;  // below 0 as they were
    std::shared_ptr<const ShotSetupDataModel> setupData;
};
// The flight has been computed.
struct GameModeShotSetupEvent : GameModeShotEvent {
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
    std::shared_ptr<ShotReplayDataModel> replayData;
    std::shared_ptr<ShotSetupDataModel> setupData;
    std::optional<Wind> wind;  // before the ball's resistance counts
    std::shared_ptr<Inventory> inventory;
    int maxTrophyCount, maxDivisionReached;
};
// What the flight's interface adds to the result.
struct ApproachShotSetDataEvent : GameModeShotEvent {
    ApproachShotSetDataEvent(std::string userId, int shotIndex, ApproachShotData data, int holeIndex, int holeAttempt)
        : GameModeShotEvent(std::move(userId), shotIndex, holeIndex, holeAttempt), approachShotData(data) {}
    ApproachShotData approachShotData;
};
struct GIRShotSetDataEvent : GameModeShotEvent {
    GIRShotSetDataEvent(std::string userId, int shotIndex, GIRData data, int holeIndex, int holeAttempt)
        : GameModeShotEvent(std::move(userId), shotIndex, holeIndex, holeAttempt), girShotData(data) {}
    GIRData girShotData;
};

}
