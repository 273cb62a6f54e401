/*
 * Starts one recorded simulation per pass of a loop and leaves the launching to each flight's
 * completion callback, which is subscribed with `owner`. The player's `ball` and `shotSetupData`
 * must be set, as both are dereferenced at once.
 */
#include "debug/SimulatedShots.h"

#include "engine/random/Random.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"
#include "play/modes/RemoteShotManager.h"

namespace Game {

// No player has such an id.
static constexpr const char* nobodies[] = {"-1001", "-1002", "-1003", "-1004", "-1005"};
static constexpr float harderEachTime = 0.005f;  // share of full power
static constexpr float recordedWithin = 0.1f;    // feet

void simulateRemoteShots(Object* owner, const Golfer& player) {
    const Ball& ball = *player.ball;
    Random& chance = World::current().part<Random>();
    for (int number = 1; number <= int(std::size(nobodies)); ++number) {
        // A copy of the data, not of the pointer, so the changes below leave the player's own
        // setup alone.
        auto setup = std::make_shared<ShotSetupDataModel>(*player.shotSetupData);
        setup->shot = std::make_shared<ShotDefault>(ball.position(), setup->aimPosition);
        // Adds 0.005 for the first shot and up to 0.025 for the fifth.
        setup->playerParameters.power += float(number) * harderEachTime;
        const auto flight = SimulationManager::instance()->simulate("a simulated player's shot",
                                                                    ball.setupBallSimConfig(*setup, SimType::SimRecord),
                                                                    setup, ball.initPos, ball.holePosition);
        const auto recorder = std::make_shared<ShotRecorder>(recordedWithin);
        recorder->hookSim(*flight);
        const std::string who = nobodies[chance.between(0, int(std::size(nobodies)))];
        // Capturing `recorder` keeps it alive during the flight; its `replay` is read at the end.
        flight->onComplete.subscribe(owner, [who, setup, recorder](BallSimulation&) {
            if (auto* ghosts = RemoteShotManager::instance())
                ghosts->launchBall({who, setup, recorder->replay}, RemoteShotManager::Avatar::Shown);
        });
    }
}

}
