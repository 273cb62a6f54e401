/*
 * Shows one line of a course's card and sends its claim to the mastery service. show() ties the
 * view to a model and leaves a callback in it, through which later changes to the model come back
 * into updateVisuals(). A press on the button marks the model as claimed and asks for the points
 * or for the tier's reward, with both requests under the same input lock. The answers work on the
 * model they were sent for, since the view may show another one by then.
 */
#include "features/equipment/mastery/CourseMasteryMissionRow.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/store/BagOpening.h"
#include "features/store/LateBag.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<CourseMasteryMissionRow> courseMasteryMissionRowClass("CourseMasteryMissionRow");

static constexpr const char* CLAIM_MASTERY_LOCK = "CLAIM_MASTERY_LOCK";

void CourseMasteryMissionRow::describe(Fields<CourseMasteryMissionRow>& f) {
    using R = CourseMasteryMissionRow;
    f("isTitleRow", &R::isTitleRow), f("rewardFadeDurationScale", &R::rewardFadeDurationScale);
    // fewestIcons must not be above mostIcons, because std::clamp needs its bounds in order.
    f("fewestIcons", &R::fewestIcons), f("mostIcons", &R::mostIcons);
    f("rowLabel", &R::rowLabel);
    f.optional("coursePointsReward", &R::coursePointsReward);  // heads of tiers have only their name
    f.optional("missionProgressBar", &R::missionProgressBar);
    f.optional("background", &R::background);
    f.optional("rewardImage", &R::rewardImage);
    f.optional("flyingPoint", &R::flyingPoint);
    f.method("onClaimBtn", &R::onClaimBtn);
}

void CourseMasteryMissionRow::show(Model& row) {
    rowData = row.shared_from_this();
    // The callback stays in the model when the view goes on to another one. It therefore checks
    // that the view still exists and still shows this very row; otherwise an old model would
    // redraw a view that is no longer its own.
    row.onDataUpdated = [this, self = Ref<CourseMasteryMissionRow>(*this), &row](std::optional<float> oldProgress) {
        if (self && rowData.get() == &row) updateVisuals(oldProgress);
    };
    updateVisuals({});
}

// Without an old value the bar is set at once; with one it grows from there. Progress is rounded
// down, so 2.9 of 3 shows as 2 and not as done.
void CourseMasteryMissionRow::updateVisuals(std::optional<float> oldProgress) {
    rowLabel->setText(rowData->label);
    // The head of a tier may lack the parts used below, so it has to stop here.
    if (isTitleRow) return;
    background->setColor(rowData->rowBgColor);
    // The first match wins. A claimed row is still claimable, so hasBeenClaimed is asked first;
    // isNext only tells claimable rows apart.
    setState(node(), rowData->hasBeenClaimed ? "claimed"
                     : !rowData->claimable   ? ""
                     : rowData->isNext       ? "next"
                                             : "ready");
    (void)missionProgressBar->setFillAmount(std::floor(rowData->progress), rowData->maxProgress,
                                            oldProgress.value_or(0), !oldProgress);
    if (!rowData->isRewardRow) {
        rewardImage->setToDefaultImage();
        return coursePointsReward->setText(toText(rowData->coursePointsReward, NumberFormat::Thousands));
    }
    // The tier's text in lower case serves twice: as the end of the picture's path and as the key
    // for the name of the bag.
    const std::string tier = inLowerCase(enumText(rowData->tier));
    rewardImage->setResourceImageDefaultOnFail("Images/bags/pinBag_" + tier);
    coursePointsReward->setText(translate("bagType", tier));
}

void CourseMasteryMissionRow::onClaimBtn() {
    if (!rowData->claimable || rowData->hasBeenClaimed) return;
    // Set before the request goes out, so that a second press is dropped by the test above while
    // the first is under way.
    rowData->hasBeenClaimed = true;
    rowData->isRewardRow ? claimTierReward() : claimPoints();
}

// Tells the model that its claim has failed: another row may show it by then.
static void claimFailed(CourseMasteryMissionRowDataModel& row, const Failure& failure) {
    // claimable was left as it was, so the player can press again after a failure.
    row.hasBeenClaimed = false;
    row.onDataUpdated({});
    tellFailure(failure);
}

void CourseMasteryMissionRow::claimTierReward() {
    // Kept apart from rowData, which may point to another model when the answer comes.
    const std::shared_ptr<Model> row = rowData;
    lockedWhile(CLAIM_MASTERY_LOCK,
                getService<CourseMasteryServiceApi>().claimCourseMasteryTierCompletionReward(row->courseId, row->tier))
        .then(detached([row, asker = Asker(UIManager::instance())](const RewardedItem& reward) {
            // hasBeenClaimed is already set, so this draws the row as claimed; onClaimed() then
            // lets the card move the flag to the next row.
            row->onDataUpdated({});
            row->onClaimed();
            OpenMysteryRewardsLoadData bag;
            // The number of the tier is taken over as the type of bag, so both enums must keep the
            // same numbers for the tiers.
            bag.mysteryBagType = BagType(int(row->tier));
            bag.storeItemType = "pinPack";
            bag.rewardedItems = {reward};
            bag.locationOpened = "course-mastery", bag.rewardSource = "mastery";
            if (asker.shows(bag)) showClosedBag(std::move(bag));
        }))
        .catchError(detached([row](const Failure& failure) { claimFailed(*row, failure); }));
}

void CourseMasteryMissionRow::claimPoints() {
    const std::shared_ptr<Model> row = rowData;
    const Ref<CourseMasteryMissionRow> self(*this);
    lockedWhile(CLAIM_MASTERY_LOCK, getService<CourseMasteryServiceApi>().claimCourseMasteryChallengePoints(
                                        row->courseId, row->challengeId, row->tier))
        .then(detached([self, row](int points) {
            UISounds::playSfx("UI_ClaimReward");
            row->onDataUpdated({});
            row->onClaimed();
            if (self && self->rowData == row) self->showClaimedPoints(points);  // or it shows another one by now
        }))
        .catchError(detached([row](const Failure& failure) { claimFailed(*row, failure); }));
}

// The points fly from the row to the bar of the course, which grows with the new progress.
void CourseMasteryMissionRow::showClaimedPoints(int pointsClaimed) {
    // The points are already claimed here; without a picture or a bar only the flight is left out.
    if (!rewardImage || !rowData->courseProgressBar) return;
    static constexpr const char* rolling = "UI_BagCashCoinsRollup";
    UISounds::playSfx(rolling);
    const Promise<> landed;
    // Attached before the flight begins: the animation is given this promise, and the rolling
    // sound ends when it is fulfilled.
    landed.then(detached([] { UISounds::stopSfx(rolling); }));
    // One icon more than there are points, within the bounds: by default 10 points send 11 icons,
    // and 100 points send 35.
    GolfUIUtil::playAnimationAndDismiss(landed, rewardImage->image->sprite(), flyingPoint,
                                        rewardImage->node().position(), rowData->courseProgressBar->node().position(),
                                        std::clamp(pointsClaimed + 1, fewestIcons, mostIcons), rewardFadeDurationScale,
                                        rowData->hud.get());
}

}
