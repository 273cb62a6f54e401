/*
 * Turns the golfer's set-up into a preview line in two steps. renderShotPreviewLine copies a
 * changed set-up and starts an estimate of its power; the answer stores the power and leaves the
 * set-up in `waiting`, from where drawWaiting draws it.
 */
#include "play/states/AimedShotLine.h"

#include "play/input/ShotPreviewLineController.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

void AimedShotLine::reset() {
    if (auto* preview = ShotPreviewLineController::current()) preview->reset();
    renderLineShotSetupData = waiting = nullptr;
}

bool AimedShotLine::hasShotSetupDataChanged(const ShotSetupDataModel& now) const {
    // After reset there is no copy, so any set-up counts as changed.
    return !renderLineShotSetupData || !now.isEquals(*renderLineShotSetupData);
}

void AimedShotLine::renderShotPreviewLine(Golfer& golfer) {
    auto* setups = ShotSetupManager::instance();
    auto* preview = ShotPreviewLineController::current();
    ShotSetupDataModel& aimed = *golfer.shotSetupData;
    if (!setups || !preview || !hasShotSetupDataChanged(aimed)) return;
    // Cleared before the copy is made, so both hold the same value.
    aimed.playerParameters.pushPull = 0;
    preview->setAmountToRenderAfterFirstBounce(golfer.getClubStat(ClubStatType::BallGuide) / 100);
    renderLineShotSetupData = std::make_shared<ShotSetupDataModel>(aimed);
    // A newer aim makes the running estimate useless; the new source gives the next one its own
    // token.
    if (estimate) estimate->request_stop();
    estimate.emplace();
    auto takePower = [self = Ref<AimedShotLine>(this), player = Ref<Golfer>(golfer)](
                         const std::shared_ptr<ShotSetupDataModel>& setup, float power) {
        // The line or the golfer may be gone when the answer comes.
        if (!self || !player) return;
        player->shotSetupData->playerParameters.power = setup->playerParameters.power = power;
        self->estimate.reset();
        self->waiting = setup;
    };
    setups->computePowerAndRenderPreviewLine(renderLineShotSetupData, golfer.ball->position(), estimate->get_token(),
                                             std::move(takePower));
}

void AimedShotLine::drawWaiting(const Ball& ball) {
    auto* preview = ShotPreviewLineController::current();
    // Taken out as it is read, so each line is drawn once.
    if (const auto setup = std::exchange(waiting, nullptr); setup && preview)
        preview->renderShotPreviewLine(ball.position(), ball.holePosition, *setup);
}

void AimedShotLine::stopRenderStepper() {
    if (estimate) estimate->request_stop();
    estimate.reset();
    waiting = nullptr;
}

void AimedShotLine::settlePower(Golfer& golfer) const {
    // No running estimate means that there is no newer power to wait for.
    if (!estimate) return;
    ShotSetupDataModel& aimed = *golfer.shotSetupData;
    aimed.playerParameters.power = ShotSetupManager::computePowerNow(aimed, golfer.ball->position());
}

}
