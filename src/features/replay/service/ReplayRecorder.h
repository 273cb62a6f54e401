#pragma once
#include <typeindex>

#include "core/events/EventBus.h"
#include "engine/tween/Tween.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/record/ReplayUserActions.h"

namespace Game {

class UserServiceApi;

// Seconds since a recording began, without those for which the game was put aside. Takes the world's real time.
class RecordingClock {
public:
    void start(double now) { began = now, pausedAt.reset(); }
    // Until the next reading; of two without one between them the later counts.
    void pause(double now) { pausedAt = now; }
    std::optional<float> read(double now) {  // none before it has started
        if (began && pausedAt) *began += now - *pausedAt;
        pausedAt.reset();
        return began ? std::optional(float(now - *began)) : std::nullopt;
    }

private:
    std::optional<double> began, pausedAt;
};

// Writes down what the local player does and sees in each of his shots. It listens to the events of modes, input and
// interface alone, so nobody has to know it.
//
// What goes on in every frame, such as a finger that pulls the ball, would fill a record within seconds. Of each such kind
// it gets ten steps a second, and always the last one before something else happens. Turns and pinches are summed up.
class ReplayRecorder final : public Object {
public:
    static constexpr int shotVersion = 10;  // of the format

    explicit ReplayRecorder(UserServiceApi& users) : users(users) {}

    void startup(std::shared_ptr<const ReplayGameModeData> mode);
    void startRecording(const std::string& userId);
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
    void followSteadily(void (*fill)(const Event& event, Action& action), bool (*counts)() = [] { return true; });
    void followShots();
    void followInput();
    void followGear();

    void open(const GameModeShotEvent& event);
    void finishFlight(const GameModeShotSetupEvent& event);
    void noteBall(const std::string& ballId);
    Recording* present();
    std::shared_ptr<ReplayShotData> newRecord(const ShotOfRound& shot) const;

    void add(std::shared_ptr<ReplayUserAction> action);
    template <class Action>
    void addSteadily(std::shared_ptr<Action> action);
    void releaseWaiting();
    static void append(Recording& recording, std::shared_ptr<ReplayUserAction> action);

    UserServiceApi& users;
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
