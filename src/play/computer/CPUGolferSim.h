#pragma once
#include "physics/finders/GolferBase.h"
#include "physics/finders/ShotFinder.h"
#include "play/input/Golfer.h"

namespace Game {

// What the simulations of a computer golfer share: they ask for a search, play the shot that it found with the golfer's
// ball, and record it.
class CPUGolferSim : public Object {
protected:
    // Puts the shot that the search found into `simToUse`, or else the best one it had. There is none when the search
    // had nothing, or when another hole was loaded, which silences all searches.
    Routine takeAnswer(SimulationManager::FoundShot search);
    void simulateAsSetUp();  // the shot towards the present aim, with the power that carries it there
    void simulate();         // the shot as it is
    BallSimulationShotData playShot(std::shared_ptr<ShotContext> context);  // `simToUse`, with the golfer's ball
    void letBallRest(const BallSimulationShotData& shot);                   // where it came to lie

    Ref<Golfer> golfer;  // none when idle
    std::shared_ptr<BallSimulation> simToUse;
    bool wasFound = false;  // false: `simToUse` is only the best that the search had
    bool wasCancelled = false;
};

}
