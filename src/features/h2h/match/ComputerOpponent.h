#pragma once
#include "features/h2h/H2HMatchSession.h"
#include "physics/finders/GolferBase.h"

namespace Game {

class CPUGolferController;
class Golfer;

// An opponent whom this device plays for the server. It works out all the opponent's shots of a hole beside the
// player's game, and sends them as one list. The server sends them back one by one, like those of a person.
class ComputerOpponent final : public Object {
public:
    enum class State {  // the numbers are told to analytics
        NONE,
        WAIT_FOR_SHOT_INSTRUCTIONS,
        WAIT_FOR_HOLE_LOAD,
        SIMULATE_SHOTS,
        SEND_SHOTS,
        WAIT_FOR_HOLE_END,
        DONE,
        ERROR,
    };
    struct Report {  // of a hole that was thought out
        bool isSuccess = false;
        int holeIndex = 0;
        double seconds = 0;
        const std::vector<BallSimulationShotData>& shots;
    };

    explicit ComputerOpponent(Golfer& golfer);
    ~ComputerOpponent() override;

    std::function<void(int holeIndex)> onThinking;
    std::function<void(const Report&)> onThought;  // also one that went wrong
    std::function<void(const std::string&)> onSendFailure;

    void step(const H2HMatchSession& session);  // each frame
    void holeIsThere(int index);                // with the balls in their places

    State state() const { return currentState; }
    int holeIndex() const { return currentHoleIndex; }
    const std::vector<BallSimulationShotData>& shots() const { return shotList; }
    double secondsThought() const { return thoughtFor; }

private:
    void begin(const H2HMatchSession& session);
    void think(const H2HMatchSession& session);
    void take(std::vector<BallSimulationShotData> found, bool isSuccess);
    void send(const H2HMatchSession& session);

    Golfer& golfer;
    Ref<CPUGolferController> mind;
    State currentState = State::NONE;
    int currentHoleIndex = 0;
    std::optional<int> holeThere;  // for some seconds still the one before currentHoleIndex
    std::vector<BallSimulationShotData> shotList;
    Instant began{};
    double thoughtFor = 0;
};

}
