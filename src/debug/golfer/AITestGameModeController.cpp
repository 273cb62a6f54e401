/*
 * Lets a computer golfer play a hole, and holds back a newly selected ball or pin until the
 * derived mode accepts it. The event handlers only fill two slots. `update` offers their content
 * once the golfer and the hole exist, and empties a slot when the change was applied.
 */
#include "debug/golfer/AITestGameModeController.h"

#include "core/events/Hear.h"
#include "features/ads/BannerAdsChannel.h"
#include "physics/course/CourseManager.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

void AITestGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    BannerAdsChannel::set("");
    // Subscribed before the base class begins to load, so a selection sent during the load waits
    // in its slot instead of being missed.
    hear<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) { pendingBall = event; });
    hear<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) { pendingPins = event; });
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
}

void AITestGameModeController::makeGolfers() {
    HoleGameMode::makeGolfers();
    golfer->node().rename("ai golfer");
    cpuGolfer = golfer->node().add<CPUGolferController>();
}

void AITestGameModeController::reset() {
    HoleGameMode::reset();
    if (const auto test = getCurrentTest()) test->handleInit();
}

void AITestGameModeController::update() {
    HoleGameMode::update();
    if (!golfer || !courseMgr || !courseMgr->CurrentHole) return;
    if (pendingBall && handleSelectedGamePlayBallEvent(*pendingBall)) pendingBall.reset();
    if (pendingPins && handleSelectedGamePlayPinEvent(*pendingPins)) pendingPins.reset();
}

void AITestGameModeController::leave() {
    if (cpuGolfer) cpuGolfer->stopPlayingHole();
    if (auto* simulations = SimulationManager::instance()) simulations->cancelAll();
    HoleGameMode::leave();
}

}
