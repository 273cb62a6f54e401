/*
 * Points a spotlight at the slot of one mystery bag and explains in a text box what to do with it.
 * The load data gives the slot and its state, which picks the text. Once loaded, the view rewrites
 * its texts when bags or the language change, and passes taps on to the slot. It closes when one
 * of three lesson steps is completed, or when `update` finds the slot or the need for the lesson
 * gone.
 */
#include "features/progression/lessons/TapMysteryBagFTUEController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "ui/localization/LocManager.h"

namespace Game {

static const ComponentClass<TapMysteryBagFTUEController> tapMysteryBagClass("TapMysteryBagFTUEController");

void TapMysteryBagFTUEController::describe(Fields<TapMysteryBagFTUEController>& f) {
    using M = TapMysteryBagFTUEController;
    f.inherit<UIScreen>();
    f("spotlight", &M::spotlight), f("tutorialBox", &M::tutorialBox), f("hint", &M::hint);
    f.method("onFtueClick", &M::onFtueClick);
}

void TapMysteryBagFTUEController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    const auto* given = data.as<LoadData>();
    // Without a slot the load is rejected before anything is stored, and the base class never
    // starts loading.
    if (!given || !given->mysteryBoxSlot) return loadPromise.reject(std::invalid_argument("No bag to point at"));
    lesson = *given;
    targetRect = lesson.mysteryBoxSlot->container();
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void TapMysteryBagFTUEController::afterLoad() {
    UIScreen::afterLoad();
    spotlight->spotlightOnRect(targetRect.get());
    hear<MysteryBoxUpdatedEvent>(this, [this](const MysteryBoxUpdatedEvent&) { writeTexts(); });
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { writeTexts(); });
    // The events above only report later changes, so the first texts are written here.
    writeTexts();
    auto* lessons = GolfFTUEManager::instance();
    if (!lessons) return;
    lessons->onTutorialStepComplete.subscribe(this, [this](const FTUEStep& step) { stepCompleted(step); });
}

void TapMysteryBagFTUEController::writeTexts() {
    // The hint belongs to the unlocking state alone; in the others it is hidden, and its text is
    // left as it was.
    hint->setActive(lesson.state == MysteryBoxSlotState::UNLOCKING);
    if (lesson.state == MysteryBoxSlotState::READY) {
        tutorialBox->setBodyText(translate("ftue", "mysterybox.open-up"));
    } else if (lesson.state == MysteryBoxSlotState::UNLOCKING) {
        tutorialBox->setBodyText(translate("ftue", "mysterybox.speed-up"));
        tutorialBox->setHintText(translate("ftue", "mysterybox.tap-bag"));
    } else if (lesson.state == MysteryBoxSlotState::LOCKED && lesson.userEntry) {
        // The name of the bag is translated first and then put into the sentence as `bag`. The bag
        // type comes from `userEntry`, which is why the branch asks for it.
        const std::string bag = translate("common", "mystery-bag",
                                          {{"bagType", BagTypeUtil::getBagTypeDisplayName(lesson.userEntry->bagType)}});
        tutorialBox->setBodyText(translate("ftue", "mysterybox.earned", {{"bag", bag}}));
    }
}

// The lesson may have ended before this view could listen, or the bag may be gone. Then there is nothing to point at.
void TapMysteryBagFTUEController::update() {
    if (loadState != LoadState::DONE_LOADING) return;
    // `targetRect` is tested before its node is touched, since the slot can disappear while the
    // view is open.
    const bool isThere = targetRect && targetRect->node().isActiveInTree();
    const bool isOver =
        slotStateOf(lesson.userEntry.get()) == MysteryBoxSlotState::EMPTY || GolfFTUEManager::knowsAll();
    if (!isThere || isOver) dismiss();
}

void TapMysteryBagFTUEController::beginShow() {
    UIScreen::beginShow();
    tutorialBox->show();
}
void TapMysteryBagFTUEController::beginHide() {
    UIScreen::beginHide();
    tutorialBox->hide();
}

void TapMysteryBagFTUEController::onFtueClick() {
    if (lesson.mysteryBoxSlot) lesson.mysteryBoxSlot->onButtonPress();
}

void TapMysteryBagFTUEController::stepCompleted(const FTUEStep& step) {
    // Each step completed while this view listens is reported, even one that does not close it.
    // Tapping the unlocked bag also reports the end of the whole tutorial.
    AnalyticsUtils::post("ftue-step-complete", {{"WHAT", step.id}, {"MODE", "ftue"}});
    if (step.id == GolfFTUEManager::TAP_UNLOCKED_MYSTERY_BOX) AnalyticsUtils::post("ftue-complete");
    if (step.id == GolfFTUEManager::TAP_LOCKED_MYSTERY_BOX || step.id == GolfFTUEManager::TAP_UNLOCKED_MYSTERY_BOX ||
        step.id == GolfFTUEManager::OPEN_MYSERY_BOX)
        dismiss();
}

}
