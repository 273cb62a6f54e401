/*
 * Moves the season bar through a queue of steps and reports earned points to analytics.
 * updateSeasonProgress compares the player's new place with the last one shown and queues the
 * steps between them. updateProgressAmount plays the front step, drops it when the bar arrives and
 * goes on until the queue is empty. showEnded bypasses the queue. The reports keep their own last
 * place in `told`, so they do not depend on what the bar has shown.
 */
#include "features/progression/season/SeasonProgressBarController.h"

#include "analytics/AnalyticsUtils.h"
#include "core/text/Translation.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<SeasonProgressBarController> seasonProgressBarClass("SeasonProgressBarController");

static constexpr float grown = 1.15f;  // how much larger the rank becomes for a moment when it is new
static constexpr int manyPoints = 100;
static constexpr int ranksOnTheWay = 2;  // if more ranks were passed at once, only the last ones are shown

void SeasonProgressBarController::describe(Fields<SeasonProgressBarController>& f) {
    f("progressBar", &SeasonProgressBarController::progressBar);
    f("currentStageLabel", &SeasonProgressBarController::currentStageLabel);
}

// The caller must have checked that there is an active entry. With 20 ranks, all unlocked, the
// stage is 20, one past the last index, and this is how a finished track is recognised.
SeasonProgressBarController::Place SeasonProgressBarController::placeOf(const RewardSeasonUserData& data) {
    const Entry& entry = *data.activeEntry;
    const auto* stage = entry.getCurrentStage();
    return {entry.seasonId, stage ? stage->stage : int(entry.stages.size()), data.points};
}
// Gives 0 for a stage without a config, so callers must not divide by it unguarded.
int SeasonProgressBarController::requiredFor(const Entry& entry, int stage) {
    const auto* config = entry.getStageConfig(stage);
    return config ? config->pointsRequired : 0;
}

// Forgets the shown place and rank as well as the queue, so the next update counts as the first
// and plays neither movement nor level-up sound.
void SeasonProgressBarController::begin() {
    progressFillDataQueue.clear();
    shown.reset(), currentStageValue.reset();
}

void SeasonProgressBarController::showEnded(const Entry& entry) {
    begin();
    const int ranks = int(entry.stages.size());
    const int reached = int(std::ranges::count(entry.stages, true, &Entry::Stage::unlocked));
    currentStageLabel->setText(
        translate("missions", "rank-of", {{"rank", std::to_string(reached)}, {"ranks", std::to_string(ranks)}}));
    (void)progressBar->setFillAmount(float(reached), float(ranks));
    progressBar->setProgressText(
        translate("missions", "label.waiting", {{"amount", std::to_string(entry.rewardsToClaim())}}));
}

// Adds a step for each rank that was passed, and one to the present place.
void SeasonProgressBarController::updateSeasonProgress(const RewardSeasonUserData* data) {
    if (!data || !data->activeEntry) {
        begin();
        currentStageLabel->setText("0");
        progressBar->setFillAmountInstant(0, 1);
        return progressBar->setProgressText(translate("missions", "label.unavailable"));
    }
    const Entry& entry = *data->activeEntry;
    const Place now = placeOf(*data);
    // Repeated calls with the same place end here and leave a running movement alone.
    if (shown == now) return;
    // A lower rank than the shown one also starts afresh, because the steps below can only lead
    // upwards.
    const bool isFirst = !shown || shown->seasonId != now.seasonId || shown->stage > now.stage;
    const int stages = int(entry.stages.size());
    const bool isComplete = now.stage >= stages;
    const auto add = [&](int stage, int starting, int ending) {
        // At least 1, so that the bar never gets an empty range. The end is capped to it, so
        // surplus points show as a full bar.
        const float max = float(std::max(requiredFor(entry, stage), 1));
        progressFillDataQueue.push_back(
            {stage, stages, float(starting), std::min(float(ending), max), max, stage >= stages});
    };
    if (isFirst) {
        begin();
        // Start and end are equal, so updateProgressAmount sets the bar directly instead of moving
        // it.
        add(now.stage, now.points, now.points);
        shown = now;
        return updateProgressAmount();
    }
    // Must be read before steps are added. The front step stays in the queue while the bar moves,
    // so a queue with steps means that the running movement will reach the new ones by itself;
    // starting it again would play the front step twice.
    const bool isIdle = progressFillDataQueue.empty();
    // From stage 1 to stage 5 this gives max(1, 5 - 2) = 3, so stages 3, 4 and 5 get a step and 1
    // and 2 are skipped.
    const int first = std::max(shown->stage, now.stage - ranksOnTheWay);
    // The old points only count if the rank they belong to is still among the steps; a later rank
    // starts from 0.
    int starting = first == shown->stage ? shown->points : 0;
    // From stage 2 with 30 of 50 points to stage 3 with 10, this adds 30 to 50 for stage 2, and
    // the line below adds 0 to 10 for stage 3.
    for (int stage = first; stage < now.stage; ++stage, starting = 0) add(stage, starting, requiredFor(entry, stage));
    add(now.stage, isComplete ? 0 : starting, now.points);
    shown = now;
    if (isIdle) updateProgressAmount();
}

void SeasonProgressBarController::updateProgressAmount() {
    if (progressFillDataQueue.empty()) return;
    // A copy, because the step is popped further down while its values may still be needed.
    const ProgressFillData step = progressFillDataQueue.front();
    showStage(step);
    // Nothing to move through: the track is finished, the place is shown for the first time, or
    // the points did not grow. The step is set and dropped, and the next one follows in the same
    // call.
    if (step.isComplete || step.starting >= step.ending) {
        (void)progressBar->setFillAmount(step.isComplete ? 1 : step.ending, step.isComplete ? 1 : step.max);
        if (step.isComplete) progressBar->setProgressText(translate("missions", "label.complete"));
        progressFillDataQueue.pop_front();
        return updateProgressAmount();
    }
    progressBar->setFillAmount(step.ending, step.max, step.starting, false, Ease::linear).then(this, [this] {
        // begin() may have emptied the queue while the bar was moving.
        if (!progressFillDataQueue.empty()) progressFillDataQueue.pop_front();
        updateProgressAmount();
    });
}

void SeasonProgressBarController::showStage(const ProgressFillData& step) {
    // Without a previous value, as after begin(), the rank is not new to the player and gets no
    // effect.
    if (currentStageValue && step.stage > *currentStageValue) {
        UISounds::playSfx("sfx_UI_rewards_levelUp");
        Node& label = currentStageLabel->node();
        // Ends an earlier pulse, so that two tweens do not set the scale of the same label.
        levelUp.kill();
        levelUp = tween(this, 0.0f, 1.0f, 0.5s,
                        [&label](float t) { label.setLocalScale(Vec3(1 + (grown - 1) * std::sin(t * 3.14159f))); });
    }
    currentStageValue = step.stage;
    currentStageLabel->setText(translate(
        "missions", "rank-of", {{"rank", std::to_string(step.stage)}, {"ranks", std::to_string(step.stages)}}));
}

void SeasonProgressBarController::onSeasonPointsUpdated(const RewardSeasonUserData* data) {
    if (!data || !data->activeEntry) return;
    const Place now = placeOf(*data);
    // Stored before the checks below, so the same points are not counted again by the next call.
    // The first call, another season or a lower rank only sets the new starting place.
    const auto before = std::exchange(told, now);
    if (!before || before->seasonId != now.seasonId || before->stage > now.stage) return;
    int earned = now.points - before->points;
    // Points start again at each rank, so the full cost of every passed rank is added. From stage
    // 2 with 30 of 50 to stage 3 with 10, that is 10 - 30 + 50 = 30 earned.
    for (int stage = before->stage; stage < now.stage; ++stage) earned += requiredFor(*data->activeEntry, stage);
    if (earned < 1) return;
    AnalyticsUtils::post("season-points-flow-client", {{"SEASON_POINTS_FLOW", earned}});
    if (data->getTotalSeasonPoints() >= manyPoints)
        AnalyticsUtils::sendOneTimeEventIfNecessary("season-points-earned-100");
}

}
