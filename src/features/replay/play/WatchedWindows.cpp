/*
 * Mirrors the player's windows from the actions that perform receives. Each window has a slot that
 * holds the promise of its view, not the view itself, so opening, changing and closing work in
 * order even while the window is still loading. An action either fills or empties a slot, or is
 * passed on to the bag if that is open.
 */
#include "features/replay/play/WatchedWindows.h"

#include "core/text/Translation.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/PinWindows.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

void WatchedWindows::open(Shown& window, const ViewPromise& loading) {
    // Whatever the slot held is dismissed first, or it would stay on the screen with nothing left
    // to close it.
    close(window);
    window = loading;
    window->orTold();
}

void WatchedWindows::close(Shown& window) {
    // The slot is emptied at once, so a second close does nothing. A window still loading is
    // dismissed as soon as it is there.
    if (const Shown open = std::exchange(window, std::nullopt))
        open->then(this,
                   [](const Ref<UIView>& view) {
                       if (auto* screen = dynamic_cast<UIScreen*>(view.get())) screen->dismiss();
                   })
            .orTold();
}

void WatchedWindows::close() {
    close(bag);
    close(practicePins);
    close(practiceIsOver);
}

void WatchedWindows::tellPracticeIsOver() {
    auto message = std::make_shared<GenericModalData>(translate("pins", "practice.stop-message-title"),
                                                      translate("pins", "practice.stop-message-body"), false);
    message->addButton("1", translate("common", "continue"));
    // Kept in a slot like the others, so that close() also takes the message away if the watcher
    // has not pressed the button.
    open(practiceIsOver, loadWindow(genericModal, message));
}

void WatchedWindows::perform(const ReplayUserAction& action, const std::shared_ptr<Inventory>& inventory,
                             bool isPractice) {
    // Steps for a bag that is not open are dropped; steps for one still loading run when it has
    // come. That may be after perform has returned, so the lambdas below hold copies of what they
    // need from the action.
    const auto inBag = [this](std::function<void(BagInventoryApi&)> does) {
        if (!bag) return;
        bag->then(this,
                  [does = std::move(does)](const Ref<UIView>& view) {
                      if (auto* screen = dynamic_cast<BagInventoryApi*>(view.get())) does(*screen);
                  })
            .orTold();
    };
    if (const auto* toggled = dynamic_cast<const ClubScreenToggleEvent*>(&action)) {
        if (!toggled->open) return close(bag);
        // The bag is filled from the player's inventory, and the watcher can only look at it.
        open(bag, loadWindow(bagInventoryInGame, {.overrideInventory = inventory, .disableInteraction = true}));
    } else if (const auto* scrolled = dynamic_cast<const ClubScrollUpdatedEvent*>(&action)) {
        inBag([to = scrolled->pageScroll](BagInventoryApi& screen) { screen.handleClubScrollRectPos(to); });
    } else if (const auto* info = dynamic_cast<const ClubInfoToggleEvent*>(&action)) {
        inBag([step = *info](BagInventoryApi& screen) { screen.handleToggleClubInfo(step.clubId, step.open); });
    } else if (const auto* chosen = dynamic_cast<const ClubInfoSelectEvent*>(&action)) {
        inBag([step = *chosen](BagInventoryApi& screen) { screen.handleClubSelect(step.selectedClubIds); });
    } else if (const auto* upgraded = dynamic_cast<const ClubInfoUpgradeEvent*>(&action)) {
        inBag([step = *upgraded](BagInventoryApi& screen) { screen.handleClubUpgrade(step.updatedInventoryClub); });
    } else if (const auto* pins = dynamic_cast<const PracticePinToggleModelEvent*>(&action)) {
        if (!pins->showing) return close(practicePins);
        // The inventory is dereferenced here, so it must not be null when this action comes.
        const int owned = inventory->specialPins.valueOr(SpecialPin::PRACTICE_PIN);
        // During a practice pins can be selected even if none are owned. Otherwise it depends on
        // the number: with 0 selection is off, with 2 it is on.
        open(practicePins, loadWindow(specialPinModal, {.specialPinType = SpecialPin::PRACTICE_PIN,
                                                        .pinCount = owned,
                                                        .allowSelect = isPractice || owned > 0,
                                                        .isPracticeEnabled = isPractice}));
    }
}

}
