#include "play/computer/HiddenGolfer.h"

namespace Game {

HiddenGolfer& HiddenGolfer::standInFor(const Golfer& visible) {
    auto& golfer = Node::create("hidden golfer", &visible.node()).add<HiddenGolfer>();
    golfer.ingamePlayerType = InGamePlayerType::CPU_SIM;
    golfer.playerIndex = visible.playerIndex;
    golfer.totalMaxTrophies = visible.totalMaxTrophies;
    golfer.clubBag = visible.clubBag;
    golfer.allInventoryPins = visible.allInventoryPins;
    golfer.equippedPins = visible.equippedPins;
    // A copy, so that searches can change power and aim without touching the shot the visible
    // golfer has set up.
    golfer.shotSetupData = std::make_shared<ShotSetupDataModel>(*visible.shotSetupData);

    Ball& ball = *Ball::createDummyBall();
    // Below the golfer's node, the ball goes when cleanup destroys that node, and needs no removal
    // of its own.
    ball.node().setParent(&golfer.node());
    golfer.ball = &ball;
    golfer.setBall(visible.inventoryBall, false);
    if (visible.inventoryBall && visible.inventoryBall->config)
        golfer.shotSetupData->ballParameters.updateBallConfig(visible.inventoryBall->ballId,
                                                              visible.inventoryBall->config->corMult);
    if (auto pins = golfer.getEquippedPinIds()) golfer.shotSetupData->pinParameters.updatePinConfig(std::move(*pins));
    ball.holePosition = visible.ball->holePosition;
    ball.placeBallAtPosition(visible.ball->position());
    *ball.shotResultsData = *visible.ball->shotResultsData;
    return golfer;
}

bool HiddenGolfer::playsWithoutFlag() const {
    constexpr float shortPutt = 15;  // feet
    return isPutting() && ball->distanceToHole() <= shortPutt;
}

}
