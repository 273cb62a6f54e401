#pragma once
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/service/OngoingSteps.h"
#include "features/replay/service/RoundRecorder.h"

namespace Game {

class UserServiceApi;

// Writes down what the local player does and sees in each shot: all that is told as a ReplayUserAction, so nobody has to
// know this recorder.
class ReplayRecorder final : public Object {
public:
    static constexpr int shotVersion = 10;  // of the format

    ReplayRecorder(UserServiceApi& users, SpectatorServiceApi& spectators) : users(users), round(spectators) {}

    void startup(std::shared_ptr<const ReplayGameModeData> mode);
    void startRecording(const std::string& userId);
    void streamRound(const RoundStart& start) { round.start(localUserId, start); }
    void pause();
    void shutdown();

    std::shared_ptr<ReplayShotData> find(const ShotOfRound& shot) const;
    void forget(const ShotOfRound& shot);  // and those before it on its hole
    void forgetAll();

private:
    struct Recording {
        std::shared_ptr<ReplayShotData> data;
        RecordingClock clock;
    };

    bool open(const ShotStartedEvent& event);  // false if it is not the player's, or cannot be recorded
    void beginAim(const SetupInitialShotEvent& event);
    void finishFlight(const GameModeShotSetupEvent& event);
    void noteBall(const std::string& ballId);
    Recording* present();
    std::shared_ptr<ReplayShotData> newRecord(const ShotOfRound& shot) const;

    void take(const std::shared_ptr<ReplayUserAction>& action);
    void add(const std::shared_ptr<ReplayUserAction>& action);
    void append(const std::shared_ptr<ReplayUserAction>& action);

    UserServiceApi& users;
    RoundRecorder round;
    std::shared_ptr<ReplayGameModeData> mode;  // none: nothing is recorded
    std::string localUserId;                   // none between recordings
    std::vector<Recording> recordings;
    std::optional<ShotOfRound> shot;  // that is being played
    std::string presentBallId;
    OngoingSteps ongoing{[this](const std::shared_ptr<ReplayUserAction>& step) { append(step); }};
};

}
