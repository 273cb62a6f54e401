#pragma once
#include <typeindex>

#include "core/events/EventBus.h"
#include "engine/tween/Tween.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/record/ReplayUserActions.h"
#include "features/replay/service/RoundRecorder.h"

namespace Game {

class UserServiceApi;

// Writes down what the local player does and sees in each shot. It only listens to the events of modes, input and
// interface, so nobody has to know it.
//
// What goes on in every frame, such as a finger that pulls the ball, would fill a record within seconds. Of each such
// kind, the record gets ten steps a second, and always the last one before something else happens. Turns and pinches
// are summed up.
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
    struct Steady {  // a kind that goes on in every frame
        std::type_index kind;
        double recordedAt;  // real time
        std::shared_ptr<ReplayUserAction> latest{};
        bool isWaiting = false;  // the latest is not recorded yet
    };

    template <class Event, class Action>
    void follow(void (*fill)(const Event& event, Action& action) = [](const Event&, Action&) {});
    template <class Event, class Action>
    void followSteadily(
        void (*fill)(const Event& event, Action& action), bool (*counts)() = [] { return true; });
    void followShots();
    void followInput();
    void followGear();

    void open(const GameModeShotEvent& event);
    void beginAim(const SetupInitialShotEvent& event);
    void finishFlight(const GameModeShotSetupEvent& event);
    void noteBall(const std::string& ballId);
    Recording* present();
    std::shared_ptr<ReplayShotData> newRecord(const ShotOfRound& shot) const;

    void add(std::shared_ptr<ReplayUserAction> action);
    template <class Action>
    void addSteadily(std::shared_ptr<Action> action);
    void releaseWaiting();
    void append(Recording& recording, std::shared_ptr<ReplayUserAction> action);

    UserServiceApi& users;
    RoundRecorder round;
    std::shared_ptr<ReplayGameModeData> mode;  // none: nothing is recorded
    std::vector<SubscriptionToken> tokens;
    std::string localUserId;  // none between recordings
    std::vector<Recording> recordings;
    std::optional<ShotOfRound> shot;  // that is being played
    std::string presentBallId;
    std::vector<Steady> steady;
    Tween release;
};

}
