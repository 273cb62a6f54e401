/*
 * Shows one slot for a bag and follows that bag from waiting to opened. follow looks up the slot's
 * entry on loading and after each MysteryBoxUpdatedEvent; refreshState turns it into a state, and
 * on a change exitState fades out the old look and enterState brings in the new one. Between
 * changes, pings keep the time and the price current through updateUI, which leaves the words
 * alone while a transition is under way.
 */
#include "features/store/boxes/MysteryBoxSlot.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/StoreUIUtil.h"
#include "models/PlayerFacts.h"
#include "net/PeriodicPing.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<MysteryBoxSlot> mysteryBoxSlotClass("MysteryBoxSlot");

// The row of slots is a plain view.
struct MysteryBoxesController final : UIView {
    static void describe(Fields<MysteryBoxesController>& f) { f.inherit<UIView>(); }
};
const ComponentClass<MysteryBoxesController> mysteryBoxesClass("MysteryBoxesController");

constexpr Seconds outTime = 0.12s, inTime = 0.18s;

}

std::string waitText(const MysteryBoxEntry& bag) {
    // A bag whose config has no duration counts as having no wait.
    const auto whole = getService<MysteryBoxServiceApi>().getMysteryBoxConfig(bag).durationToOpen.value_or(Period());
    const Duration wait = getService<UserServiceApi>().getDurationToOpenBag(whole.duration());
    // The cast drops everything below an hour, so equality means whole hours. 3 h stays 3 h and
    // takes the hours format; 2 h 30 min becomes 2 h, differs, and takes the other one.
    const auto hours = std::chrono::duration_cast<std::chrono::hours>(wait);
    return hours == wait ? TimeUtilFormatter::getHoursShortRemaining(hours.count())
                         : TimeUtilFormatter::timeRemainingFormatShort(wait);
}

Promise<BagOpening::Rewards> endLessons(const Promise<BagOpening::Rewards>& opened) {
    // An answer without rewards leaves the lessons as they are. A failure skips this step and
    // reaches the caller's own error handling.
    return opened.then([](const BagOpening::Rewards& rewards) {
        if (!rewards.empty()) GolfFTUEManager::bagWasOpened();
        return rewards;
    });
}

void MysteryBoxSlot::describe(Fields<MysteryBoxSlot>& f) {
    using M = MysteryBoxSlot;
    f.inherit<UIView>();
    f("slotIndex", &M::slotIndex), f("emptyGroup", &M::emptyGroup), f("notEmptyGroup", &M::notEmptyGroup);
    f("emptyText", &M::emptyText), f("footText", &M::footText), f("bagImage", &M::bagImage);
    f("priceBadge", &M::priceBadge), f("priceText", &M::priceText);
    f.method("onButtonPress", &M::onButtonPress);
}

void MysteryBoxSlot::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // Which group the slot needs is not known yet, so both start hidden and enterState shows one.
    for (auto& group : {emptyGroup, notEmptyGroup}) group->setAlpha(0), group->node().setActive(false);
    // Loading depends on this promise, which enterState resolves, so the view is not done before
    // it has a look.
    firstState.emplace("a bag's first state");
    addLoadDependency(*firstState);
    hear<MysteryBoxUpdatedEvent>(this,
                                 [this](const MysteryBoxUpdatedEvent& event) { follow(*event.mysteryBoxUserData); });
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        // During a transition the state is about to change, and enterState will draw the new one.
        if (transition.stateDirty) return;
        if (getCurrentState() == MysteryBoxSlotState::UNLOCKING) updateUI();
        if (getCurrentState() == MysteryBoxSlotState::DEFAULT) refreshState();  // that instant is over
    });
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { localizeText(); });
    follow(*player().mysteryBoxUserData);
    UIView::beginLoad(loadPromise, data, restoreState);
}

void MysteryBoxSlot::follow(const MysteryBoxUserData& boxes) {
    // The entry has to be replaced first, because refreshState derives the state from it.
    userEntry = boxes.inSlot(slotIndex);
    const MysteryBoxSlotState before = getCurrentState();
    refreshState();
    // The state has not changed, so nothing is entered; but the slot may hold another bag, and the first
    // one has to be shown.
    if (!transition.stateDirty && getCurrentState() == before) enterState(before);
}

void MysteryBoxSlot::exitState(MysteryBoxSlotState, MysteryBoxSlotState, Promise<> exitPromise) {
    // Before the first state both groups are hidden, so there is nothing to fade and no reason to
    // wait.
    if (firstState) return exitPromise.resolve();
    CanvasGroup& leaving = emptyGroup->node().isActive() ? *emptyGroup : *notEmptyGroup;
    fade = leaving.fadeTo(0, outTime).onComplete([exitPromise] { exitPromise.resolve(); });
}

void MysteryBoxSlot::enterState(MysteryBoxSlotState newState) {
    const bool isEmpty = newState == MysteryBoxSlotState::EMPTY;
    emptyGroup->node().setActive(isEmpty);
    notEmptyGroup->node().setActive(!isEmpty);
    if (!isEmpty && userEntry) {
        // Looked up by state, so the order must follow that of MysteryBoxSlotState.
        static constexpr const char* looks[] = {"", "", "locked", "unlocking", "ready"};
        const bool isFaster = newState == MysteryBoxSlotState::UNLOCKING && hasSeasonPass(player());
        Game::setState(notEmptyGroup->node(), isFaster ? "unlockingWithPass" : entryFor(newState, looks));
        bagImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(userEntry->bagType));
        updateUI();
    }
    CanvasGroup& shown = isEmpty ? *emptyGroup : *notEmptyGroup;
    // The first state appears at once. Later a group fades in only if it is not fully visible, so
    // a redraw of the same state at alpha 1 does not flicker.
    if (firstState)
        shown.setAlpha(1);
    else if (shown.alpha() < 1)
        fade = shown.fadeTo(1, inTime);
    // Has to come after the test above, which needs firstState. It is emptied before resolving, so
    // code that runs on the promise finds a slot that already has its state.
    if (auto first = std::exchange(firstState, std::nullopt)) first->resolve();
}

void MysteryBoxSlot::updateUI() {
    if (!userEntry || transition.stateDirty) return;
    std::string words;
    switch (getCurrentState()) {
        case MysteryBoxSlotState::UNLOCKING: {
            const Duration left = userEntry->openTime - TimeUtil::now();
            words = TimeUtilFormatter::timeRemainingFormat(left);
            const float price = getService<MysteryBoxServiceApi>().getSpeedUpCost(*userEntry).price;
            priceText->setText("<sprite name=\"gems\"> " + toBigRoundedF(price), Marks::Read);
            // At exactly 0 the slot still counts as unlocking here; at -1 s it asks for its new
            // state.
            if (left < Duration(0)) refreshState();
            break;
        }
        case MysteryBoxSlotState::LOCKED:
            words = userEntry->canAnimateHeaders ? translate("common", "label-tap-to-unlock") : waitText(*userEntry);
            break;
        case MysteryBoxSlotState::READY: words = translate("common", "open-imperative"); break;
        case MysteryBoxSlotState::EMPTY:
        case MysteryBoxSlotState::DEFAULT: break;
    }
    footText->setText(words);
    footText->node().setActive(hasWords);
    priceBadge->setActive(hasWords && getCurrentState() == MysteryBoxSlotState::UNLOCKING);
}

void MysteryBoxSlot::simplify() {
    // From now on updateUI hides the foot text and the price in whatever state the slot is.
    hasWords = false;
    emptyText->node().setActive(false);
    updateUI();
}
void MysteryBoxSlot::localizeText() { updateUI(); }

void MysteryBoxSlot::onButtonPress() {
    switch (getCurrentState()) {
        case MysteryBoxSlotState::LOCKED:
        // The window gets only the slot's number and finds the bag by itself.
        case MysteryBoxSlotState::UNLOCKING: openWindow(mysteryBoxUnlockModal, slotIndex); break;
        case MysteryBoxSlotState::READY: open(); break;
        case MysteryBoxSlotState::EMPTY:
        case MysteryBoxSlotState::DEFAULT: break;
    }
}

void MysteryBoxSlot::open() {
    // The slot may have become empty, and a second tap must not start another opening.
    if (!userEntry || opening.isUnderWay()) return;
    opening
        .open("MYSTERY_BOX_SLOT_INPUT_LOCK",
              {.mysteryBagType = userEntry->bagType, .locationOpened = "main-menu", .rewardSource = "mystery-bag"},
              [this] {
                  return endLessons(getService<MysteryBoxServiceApi>().openMysteryBox(
                      getService<UserServiceApi>().getUser(), userEntry));
              })
        .catchError(tellFailure);
}

}
