#pragma once
#include "HoleWorld.h"
#include "engine/random/Random.h"
#include "play/computer/CPUGolferSim.h"

namespace Game::shotmaker {

// Reads a shot as the computer golfer does, and then swings as people do: a little beside, too soft or too hard. Of
// what the wind does to a long shot, they make up for a part.
class ErringGolfer final : CPUGolferSim {
public:
    // Plays from where the visible golfer's ball lies, with their clubs. The same luck plays the same.
    ErringGolfer(HoleWorld& place, float skill, std::uint64_t luck);
    ~ErringGolfer() override;

    using Shots = std::vector<BallSimulationShotData>;
    Shots playHole(int mostStrokes);  // the last one drops, unless they needed more than these

    // One shot from where the golfer stands, read once for all of them. `error`: 0 goes where it is meant to, 1 is common.
    std::optional<BallSimulationShotData> tryShot(float error);

private:
    void readShot(bool isFirst, float dropsWithin);
    void aimAgainstWind();
    void err(float share);

    HoleWorld& place;
    float skill;
    Random luck;
    std::shared_ptr<ShotSetupDataModel> read;
};

}
