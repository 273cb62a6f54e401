#include "features/battles/BattleStageStates.h"

#include "camera/sequences/AimingCameraSequence.h"
#include "core/Failures.h"
#include "features/battles/BattleScreens.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<BattleStageLoadingState> battleStageLoadingStateClass("BattleStageLoadingState");
static const ComponentClass<BattleStageIntroState> battleStageIntroStateClass("BattleStageIntroState");
static const ComponentClass<BattleTimesUpState> battleTimesUpStateClass("BattleTimesUpState");

static constexpr Seconds coveredFor = 1s;

// --- before a stage

const char* BattleStageLoadingState::screenPath() const { return battleStageLoadingScreen; }
void BattleStageLoadingState::onEnterState() {
    GameModeLoadingState::onEnterState();
    pause = callLater(this, coveredFor, [this] { raiseDoneEvent(); }).onRealTime();
}
void BattleStageLoadingState::shutDown(Leaving how) {
    pause.kill();
    GameModeLoadingState::shutDown(how);
}

void BattleStageIntroState::setData(const BattleStageIntro& data) {
    intro = data;
    eventBus().Publish(BattleStageIntroSetDataEvent(data));
}
void BattleStageIntroState::onEnterState() {
    GolfGameState::onEnterState();
    auto* camera = cameraMgr->CreateSequence<AimingCameraSequence>("PreAimingCamera");
    if (camera) camera->transitionType = CamTransitionType::FADEIN;
    startCamera(camera, [this, number = entry()] {
        if (isCurrentEntry(number)) raiseDoneEvent();
    });
    openScreen(loadWindow(battleRoundIntroModal, intro)).catchError(reportFailure);
}
void BattleStageIntroState::shutDown(Leaving how) {
    closeScreen();
    GolfGameState::shutDown(how);
}

// --- after a stage

void BattleTimesUpState::onEnterState() {
    GolfGameState::onEnterState();
    openScreen(loadWindow(battleStageOverModal, over))
        .catchError(this, [this, number = entry()](const Failure& failure) {
            if (isCurrentEntry(number)) reportFailure(failure);  // else the results came at once, and closed it
        });
}
void BattleTimesUpState::shutDown(Leaving how) {
    closeScreen();
    GolfGameState::shutDown(how);
}

}
