#include "play/states/GolfGameState.h"

#include "play/modes/GameModeApis.h"

namespace Game {

void GolfGameState::setGolfer(Golfer& newGolfer) {
    golfer = newGolfer;
    ball = newGolfer.ball;
}

void GolfGameState::internal_load() {
    GameState::internal_load();
    auto* owner = dynamic_cast<IContainsGolfer*>(objectData.get());
    golfer = owner ? owner->getGolfer() : nullptr;
    ball = golfer ? golfer->ball : nullptr;
    courseMgr = CourseManager::instance();
    cameraMgr = GolfCameraManager::instance();
}

}
