#pragma once
#include <vector>

#include "engine/async/Promise.h"
#include "models/GameDataVocabulary.h"

namespace Game {

using namespace engine;

struct Inventory;
struct ReplayCatalog;
struct ReplayGameData;
struct ReplayGameModeData;
struct ReplayShotData;

// Which shot of a round: all three count from 0.
struct ShotOfRound {
    int holeIndex = 0, holeAttempt = 0, shotIndex = 0;
    bool operator==(const ShotOfRound&) const = default;
};

// What those who watch a round have to know of its beginning.
struct RoundStart {
    RoundStart() = default;
    RoundStart(std::shared_ptr<Inventory> inventory, int maxTrophyCount, DivisionType division, int stage);

    std::string startingBallId;
    std::shared_ptr<Inventory> inventory;
    std::vector<std::string> startingPinIds;
    int maxTrophyCount = 0;
    DivisionType division{};
    int stage = 0;
    int manifestId = 0;  // of the content that the holes are loaded from; 0: the newest
};

// Records the local player's shots, each from its first message until the ball rests, and keeps those that the player
// likes on the server. It listens to what happens (GameModeEvents.h and the events of input and interface); a mode only
// says when.
class ReplayServiceApi {
public:
    virtual ~ReplayServiceApi() = default;

    // --- for the modes, from the beginning of one to its end
    virtual void startup(std::shared_ptr<const ReplayGameModeData> gameModeData) = 0;  // none: nothing is recorded
    virtual void startRecording(const std::string& localUserId) = 0;                   // forgets the shots so far
    // From here until the mode ends, all that the player does and sees also goes to those who watch. Call this before
    // GameModeStartedEvent, which begins the round.
    virtual void streamRound(const RoundStart& start) = 0;
    virtual void pauseRecording() = 0;  // time stands still until something happens again
    virtual void shutdown() = 0;

    // A shot of the present recording, or none.
    virtual std::shared_ptr<ReplayShotData> getRecordedData(const ShotOfRound& shot) const = 0;
    virtual void deleteLocalReplayShot(const ShotOfRound& shot) = 0;  // and those before it on its hole
    virtual void deleteAllLocalShots() = 0;

    // --- what is kept. Failures are NonFatalExceptions; for a record with too many steps, the message is `tooLarge`.
    static constexpr const char* tooLarge = "DATA_TOO_LARGE";

    // Everybody who asks gets the same list until it changes. Rename and mark edit its summaries, too.
    virtual Promise<std::shared_ptr<ReplayCatalog>> getReplayCatalog(bool force) = 0;
    virtual Promise<std::string> saveShotReplay(std::shared_ptr<ReplayShotData> shot) = 0;  // its new id
    virtual Promise<std::shared_ptr<ReplayShotData>> getReplayShot(const std::string& replayId) = 0;
    virtual Promise<std::shared_ptr<ReplayGameData>> getReplayGame(const std::string& replayId) = 0;  // a whole round
    virtual Promise<std::string> saveShotReplayToVault(const std::string& replayId) = 0;
    virtual Promise<> deleteSavedShotReplay(const std::string& replayId) = 0;
    virtual Promise<> renameShotReplay(const std::string& replayId, const std::string& newName) = 0;
    virtual Promise<> setFavoriteShotReplay(const std::string& replayId, bool isFavorite) = 0;
};

}
