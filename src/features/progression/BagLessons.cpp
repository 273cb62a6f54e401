/*
 * Finds out which bag lesson fits the bags the player has now and opens it, or marks lessons as
 * over when nothing is left to teach them with. ready() holds the screen back until canBegin()
 * agrees; begin() then runs look() at once and again after each popup that closes. look() works
 * only on the present bags and on the marks that GolfFTUEManager keeps, so it can be repeated at
 * any time.
 */
#include "features/progression/BagLessons.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/lessons/TapMysteryBagFTUEController.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/Spending.h"
#include "net/PeriodicPing.h"

namespace Game {

using Lessons = GolfFTUEManager;
using State = MysteryBoxSlotState;

static constexpr Seconds afterPopup = 0.5s;

// Sorted by slot index, so the "first" bag elsewhere is the one with the lowest index. If the node
// is gone the list is empty, and areAllEmpty() is then true.
std::vector<BagLessons::Slot*> BagLessons::slotsInOrder() const {
    auto all = slots ? slots->findAllBelow<Slot>() : std::vector<Slot*>();
    std::ranges::sort(all, {}, &Slot::slotIndex);
    return all;
}

std::shared_ptr<MysteryBoxEntry> BagLessons::bagIn(const Slot& slot) {
    return player().mysteryBoxUserData->inSlot(slot.slotIndex);
}

// slotStateOf() is also asked about empty slots, with a null bag.
BagLessons::Slot* BagLessons::firstIn(State state) const {
    for (Slot* slot : slotsInOrder())
        if (slotStateOf(bagIn(*slot).get()) == state) return slot;
    return nullptr;
}

bool BagLessons::areAllEmpty() const {
    return std::ranges::none_of(slotsInOrder(), [](Slot* slot) { return bagIn(*slot) != nullptr; });
}

// False only while bags are there but none suits an unfinished lesson. For example, with
// TAP_LOCKED_MYSTERY_BOX over and a single bag that is still locked, the screen has to wait until
// that bag changes.
bool BagLessons::canBegin() const {
    const auto* lessons = Lessons::instance();
    if (!lessons || lessons->isTutorialStepComplete(Lessons::OPEN_MYSERY_BOX) || areAllEmpty()) return true;
    return (!lessons->isTutorialStepComplete(Lessons::TAP_LOCKED_MYSTERY_BOX) && firstIn(State::LOCKED)) ||
           (!lessons->isTutorialStepComplete(Lessons::TAP_UNLOCKED_MYSTERY_BOX) && firstIn(State::UNLOCKING)) ||
           firstIn(State::READY);
}

Promise<> BagLessons::ready() {
    if (canBegin()) return Promise<>::resolved();
    // Calls made while one is waiting share the same promise.
    if (!waiting) {
        waiting.emplace("a bag to teach with");
        auto lookAgain = [this] {
            // Emptied before it resolves, so a callback that calls ready() again does not meet the
            // old promise.
            if (waiting && canBegin()) std::exchange(waiting, std::nullopt)->resolve();
        };
        // `waiting` can be filled many times, but the events must be subscribed to only once.
        if (!std::exchange(isListening, true)) {
            hear<MysteryBoxUpdatedEvent>(this, [lookAgain](const MysteryBoxUpdatedEvent&) { lookAgain(); });
            hear<PeriodicPingEvent>(this, [lookAgain](const PeriodicPingEvent&) { lookAgain(); });
        }
    }
    return *waiting;
}

void BagLessons::begin() {
    UIManager::instance()->getUILayer(LayerType::Popups)->onViewDidHide.subscribe(this, [this](UIView*) {
        lookSoon();
    });
    look();
}

void BagLessons::lookSoon() {
    // Popups that close shortly after each other lead to one look, half a second after the last.
    soon.kill();
    soon = callLater(this, afterPopup, [this] { look(); });
    soon.onRealTime();
}

void BagLessons::point(const char* step, Slot& slot) {
    auto bag = bagIn(slot);
    // The braces are evaluated from left to right, so the state is read before the bag is moved
    // away.
    Lessons::instance()->openFtueStep(
        step, TapMysteryBagFTUEController::LoadData{&slot, slotStateOf(bag.get()), std::move(bag)});
}

void BagLessons::look() {
    auto* lessons = Lessons::instance();
    auto* interface = UIManager::instance();
    if (!lessons || !interface || !slots || !slots->isActiveInTree()) return;
    // Something covers the bags. When it closes, this function is called again.
    for (LayerType above : {LayerType::FTUE, LayerType::Popups})
        if (interface->getUILayer(above)->getCurrentView()) return;
    auto isOver = [&](const char* step) { return lessons->isTutorialStepComplete(step); };
    auto mark = [&](std::initializer_list<const char*> steps) {
        for (const char* step : steps) lessons->markTutorialStepComplete(step, Lessons::Notify::No);
    };
    // Opening a bag is the last thing to learn, so the lessons before it end with it, without
    // notice to listeners.
    if (isOver(Lessons::OPEN_MYSERY_BOX))
        return mark({Lessons::TAP_LOCKED_MYSTERY_BOX, Lessons::UNLOCK_MYSTERY_BOX, Lessons::SPEEDUP_MYSTERY_BOX,
                     Lessons::TAP_UNLOCKED_MYSTERY_BOX});
    // The first bag comes with the first match that is won. Whoever has won one and has no bag left has opened it, even
    // if the game was killed before it could note that.
    if (areAllEmpty() && player().h2hUserData->getTotalWins() == 0) return;
    if (!isOver(Lessons::TAP_LOCKED_MYSTERY_BOX)) {
        Slot* locked = firstIn(State::UNLOCKING) ? nullptr : firstIn(State::LOCKED);  // only one can wait at a time
        if (locked) return point(Lessons::TAP_LOCKED_MYSTERY_BOX, *locked);
        // No bag is locked, or one is unlocking already, so there is no use in teaching how to
        // start one.
        mark({Lessons::TAP_LOCKED_MYSTERY_BOX, Lessons::UNLOCK_MYSTERY_BOX});
    }
    if (!isOver(Lessons::TAP_UNLOCKED_MYSTERY_BOX)) {
        // If speeding up is too dear, the lesson is passed over and a bag that is ready may still
        // be taught below.
        Slot* unlocking = firstIn(State::UNLOCKING);
        if (!unlocking)
            mark({Lessons::TAP_UNLOCKED_MYSTERY_BOX, Lessons::SPEEDUP_MYSTERY_BOX});
        else if (!isTooDear(getService<MysteryBoxServiceApi>().getSpeedUpCost(*bagIn(*unlocking))))
            return point(Lessons::TAP_UNLOCKED_MYSTERY_BOX, *unlocking);
    }
    if (Slot* ready = firstIn(State::READY)) return point(Lessons::OPEN_MYSERY_BOX, *ready);
    // Also reached by a player who has won but has no bag: every lesson is then over.
    mark({Lessons::TAP_UNLOCKED_MYSTERY_BOX, Lessons::SPEEDUP_MYSTERY_BOX, Lessons::OPEN_MYSERY_BOX});
}

}
