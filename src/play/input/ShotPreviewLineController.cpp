/*
 * Turns an aimed set-up into a line of points on the ground marks, and keeps the power for that
 * aim current. `AimedShotLine` notices a changed set-up, orders a power estimate and parks the
 * result in `waiting`. `drawWaiting` then hands it to the controller, which simulates the shot and
 * stores the line, and `lateUpdate` passes that on to the `GroundMarks`.
 */
#include "play/input/ShotPreviewLineController.h"

#include "physics/course/CourseManager.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/Tolerance.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/ShotSetupManager.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<ShotPreviewLineController> shotPreviewLineControllerClass("ShotPreviewLineController");

ShotPreviewLineController* ShotPreviewLineController::current() {
    return CourseManager::partOf<ShotPreviewLineController>(&CourseManager::shotPreviewLine);
}

// The last snapshot to show, when only a share of the way after the first bounce is shown.
static std::size_t lastShown(const ShotReplayDataModel& replay, float share) {
    const SnapshotList& all = replay.getSnapshots();
    // Without a collision there is no bounce to measure from, so the whole way is shown. The list
    // must not be empty here; the caller checks that.
    if (replay.getCollisionCount() == 0 || share >= 1) return all.size() - 1;
    std::vector<float> lengths{0};  // of the way up to each snapshot
    for (std::size_t i = 1; i < all.size(); ++i)
        lengths.push_back(lengths.back() + glm::distance(all[i]->position, all[i - 1]->position));
    std::size_t last = std::size_t(std::max(replay.getSnapshotIndexAtTime(replay.getFirstCollision()->time), 0));
    // With 300 feet up to the first bounce, 400 in all and a share of 0.25, `end` is 325, and the
    // loop stops at the first snapshot that far or farther.
    const float end = lengths[last] + share * (lengths.back() - lengths[last]);
    while (last + 1 < all.size() && lengths[last + 1] < end) ++last;
    return last;
}

void ShotPreviewLineController::renderShotPreviewLine(const Vec3& startingPos, const Vec3& holePos,
                                                      const ShotSetupDataModel& shotSetupData,
                                                      std::shared_ptr<ShotRecorder> recorder) {
    constexpr float fidelity = 0.02f;  // feet
    isObstructed = false;
    if (!recorder) {
        recorder = std::make_shared<ShotRecorder>(fidelity);
        auto setup = std::make_shared<ShotSetupDataModel>(shotSetupData);
        // The wind is cleared on a copy, so the caller's set-up keeps its own.
        setup->wind = Wind();
        BallSimConfig config = BallSimConfig::createDefault();
        config.ignoreOpenCup = true;
        SimulationManager::instance()->simulateImmediately(
            "ShotPreviewLine", config, setup, startingPos, holePos, recorder.get(),
            [this](BallSimulation& sim, const BallSimulationCollide& collide) {
                isObstructed |= sim.curState.bounceCount == 1 && collide.layer == GolfGameLayers::trunks();
            },
            [this](BallSimulation& sim) { isObstructed |= sim.curState.foliage; });
    }
    line.clear();
    const ShotReplayDataModel& replay = *recorder->replay;
    if (replay.snapshotCount() > 0) {
        const std::size_t last = lastShown(replay, renderPercentageAfterFirstBounce);
        for (std::size_t i = 0; i <= last; ++i) {
            const Vec3& place = replay.getSnapshots()[i]->position;
            // Snapshots that nearly coincide with the last kept point are left out.
            if (line.empty() || !isNear(place, line.back())) line.push_back(place);
        }
    }
    visible = isNew = true;
}

void ShotPreviewLineController::lateUpdate() {
    GroundMarks* marks = visible ? groundMarks() : nullptr;
    // The way is written again when the line is new, or when the marks hold none.
    if (!marks || (marks->way && !isNew)) return;
    marks->way = GroundMarks::Way{line, isObstructed};
    isNew = false;
}

void ShotPreviewLineController::reset() {
    visible = false;
    line.clear();
    // Cleared here because `lateUpdate` leaves the marks alone while nothing is visible.
    if (GroundMarks* marks = groundMarks()) marks->way.reset();
}

void AimedShotLine::reset() {
    if (auto* preview = ShotPreviewLineController::current()) preview->reset();
    renderLineShotSetupData = waiting = nullptr;
}

bool AimedShotLine::hasShotSetupDataChanged(const ShotSetupDataModel& now) const {
    return !renderLineShotSetupData || !now.isEquals(*renderLineShotSetupData);
}

void AimedShotLine::renderShotPreviewLine(Golfer& golfer) {
    auto* setups = ShotSetupManager::instance();
    auto* preview = ShotPreviewLineController::current();
    ShotSetupDataModel& aimed = *golfer.shotSetupData;
    if (!setups || !preview || !hasShotSetupDataChanged(aimed)) return;
    aimed.playerParameters.pushPull = 0;
    preview->setAmountToRenderAfterFirstBounce(golfer.getClubStat(ClubStatType::BallGuide) / 100);
    renderLineShotSetupData = std::make_shared<ShotSetupDataModel>(aimed);
    // Stops the former estimate before its source is replaced; afterwards its token could no
    // longer be reached from here.
    if (estimate) estimate->request_stop();
    estimate.emplace();
    auto takePower = [self = Ref<AimedShotLine>(this), player = Ref<Golfer>(golfer)](
                         const std::shared_ptr<ShotSetupDataModel>& setup, float power) {
        if (!self || !player) return;
        // `setup` is the object that `renderLineShotSetupData` points to. Writing the power to
        // both keeps them from differing in it, which could otherwise pass for a new aim.
        player->shotSetupData->playerParameters.power = setup->playerParameters.power = power;
        self->estimate.reset();
        self->waiting = setup;
    };
    setups->computePowerAndRenderPreviewLine(renderLineShotSetupData, golfer.ball->position(), estimate->get_token(),
                                             std::move(takePower));
}

void AimedShotLine::drawWaiting(const Ball& ball) {
    auto* preview = ShotPreviewLineController::current();
    // The exchange empties `waiting`, so a set-up is drawn at most once.
    if (const auto setup = std::exchange(waiting, nullptr); setup && preview)
        preview->renderShotPreviewLine(ball.position(), ball.holePosition, *setup);
}

void AimedShotLine::stopRenderStepper() {
    if (estimate) estimate->request_stop();
    estimate.reset();
    waiting = nullptr;
}

void AimedShotLine::settlePower(Golfer& golfer) const {
    // Without a pending estimate the power stays as it is. Call this before `stopRenderStepper`,
    // which drops the estimate and so would make this do nothing.
    if (!estimate) return;
    ShotSetupDataModel& aimed = *golfer.shotSetupData;
    aimed.playerParameters.power = ShotSetupManager::computePowerNow(aimed, golfer.ball->position());
}

}
