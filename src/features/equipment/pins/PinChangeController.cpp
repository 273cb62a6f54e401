/*
 * Shows the pins for the running game mode as cards, leaving the places, tabs, filters and pin
 * windows to a PinSelectController. That controller calls updateUI whenever its list changes, and
 * updateUI asks it for the pins and redraws or replaces the cards. Events bring in pins that are
 * locked for the shot, and the handle methods let a caller drive scrolling, sorting and previews
 * from outside. Nothing is listed until show has run once.
 */
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/pins/PinSelectController.h"
#include "play/modes/GameModeApis.h"
#include "play/modes/GearInPlay.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/PanelApis.h"
#include "ui/scrolling/PageTurner.h"

namespace Game {

namespace {

// Which prop pins pay in this mode.
std::optional<PinSelectController::GameModeRequired> requirementOf(const GameModeBaseDriver* mode) {
    using Required = PinSelectController::GameModeRequired;
    // An empty result means no requirement, so the prop pins are not narrowed down by mode.
    if (!mode) return {};
    // Asked before the switch, so a kind that counts as a battle gives Battle whatever the cases
    // below say.
    if (isBattle(mode->kind())) return Required::Battle;
    switch (mode->kind()) {
        case GameModeKind::HeadToHead: return Required::H2H;
        case GameModeKind::Tournament:
        case GameModeKind::ReplayTournament: return Required::Tournament;
        default: return {};
    }
}

// The page of pins in the window before a shot: PinSelectController above pages of cards. It shows the pins that the
// running mode plays with.
class PinChangeController : public UIView, public PinChangeApi {
public:
    static constexpr int MAX_PINS_PER_PAGE = 7;

    void showController() override { show(false); }

    void show(bool reverseAnimation) override {
        // Set before anything else, since updateUI returns at once without it and the steps below
        // depend on updateUI.
        shown = true;
        const auto* mode = GolfGameModeBaseDriver::running();
        const auto* another = dynamic_cast<const IPlaysForAnother*>(mode);
        // A null inventory makes PinSelectController fall back on the player's own, and an empty
        // division does the same for the division reached.
        pinSelectController->show(
            mode ? mode->inventory() : nullptr, [this] { updateUI(); }, requirementOf(mode),
            another ? another->maxDivisionReached() : std::nullopt);
        // The show call above has just reset the places to what is on the bag, so the locked pins
        // must be put back after it.
        if (lockedPinIds) pinSelectController->updateEquippedPins(lockedPinIds);
        updateUI();
        UIView::show(reverseAnimation);
    }

    using UIView::show;

    void updateUI() {
        if (!shown || !isActive()) return;
        auto pinIds = PinSelectController::idsOf(pinSelectController->getPinsFromCurrentSettings());
        // The ids are compared in order, so a new sorting counts as a change. With the same ids in
        // the same order only the cards are redrawn, for instance to move the selected mark.
        if (pinIds == listedPinIds) {
            pinChangeList->redrawAll();
        } else {
            pinChangeList->showItems(pinIds, true);
            listedPinIds = std::move(pinIds);
        }
        const bool isProps = pinSelectController->getCurrentSubTab() == PinSelectController::SubTab::PropsList;
        pinSelectController->setEmptyPinsText(listedPinIds.empty(),
                                              translate("pins", isProps ? "prop-empty" : "stat-empty"));
    }

    void handleScrollRectPos(float position) override {
        pinChangeList->node().get<ScrollView>()->setNormalizedPosition({position, 0});
    }

    void handleSort(int sortFilterIndex, int tabSelected) override {
        // The tab goes first because setSortFilter stores the index for whichever tab is current;
        // the other way round, the filter would land on the old tab.
        pinSelectController->setTabSelected(tabSelected);
        pinSelectController->setSortFilter(sortFilterIndex);
        updateUI();
    }

    void handlePinPreview(const std::string& pinId, bool opening) override {
        if (!opening) {
            // Waits on the promise of the window, so the window is dismissed once it is there. A
            // view that is not a UIScreen is left alone.
            pinInfoModalView.then(this, [](const Ref<UIView>& view) {
                if (auto* window = dynamic_cast<UIScreen*>(view.get())) window->dismiss();
            });
            return;
        }
        const auto* mode = GolfGameModeBaseDriver::running();
        // The pin is looked up in the inventory of the running mode. With no mode, no inventory or
        // no such pin, no window opens.
        const auto* pin = mode && mode->inventory() ? mode->inventory()->pins.get(pinId) : nullptr;
        if (pin) pinInfoModalView = pinSelectController->showExpandedInfoPopup(*pin);
    }

    void created() override {
        UIView::created();
        pinChangeList->cardsInRow = MAX_PINS_PER_PAGE;
        pinChangeList->fill = [this](InventoryItemController& card, const std::string& pinId) {
            pinSelectController->fillCard(card, pinId);
        };
        pinChangeList->node().get<ScrollView>()->onValueChanged.subscribe(this, [this](Vec2 position) {
            // Scrolling is announced only while the page is showing. handleScrollRectPos takes the
            // same horizontal position back in.
            if (isShowing) eventBus().Publish(PinScrollUpdatedEvent(position.x));
        });
    }

    void afterLoad() override {
        UIView::afterLoad();
        hear<SelectedGamePlayPinEvent>(
            this, [this](const SelectedGamePlayPinEvent& event) { handleSelectedGamePlayPinEvent(event); });
        hear<InventoryPinUpdatedEvent>(this, [this](const InventoryPinUpdatedEvent&) {
            // Locked pins stay in their places through an inventory change. Without them the
            // argument is empty and the places show the bag again.
            pinSelectController->updateEquippedPins(lockedPinIds);
            updateUI();
        });
    }

    static void describe(Fields<PinChangeController>& f) {
        f.inherit<UIView>();
        f("pinSelectController", &PinChangeController::pinSelectController);
        f("pinChangeList", &PinChangeController::pinChangeList);
        f("pages", &PinChangeController::pages);
    }

private:
    void handleSelectedGamePlayPinEvent(const SelectedGamePlayPinEvent& event) {
        // Remembered only when locked in, so an event that is not locked also clears the earlier
        // ids. The event's own pins are shown below in both cases.
        lockedPinIds = event.lockedIn ? event.getPinIds() : std::nullopt;
        pinSelectController->setGearLockedStatus(event.lockedIn);
        pinSelectController->updateEquippedPins(event.getPinIds());
        updateUI();
    }

    Ref<PinSelectController> pinSelectController;
    Ref<InventoryList> pinChangeList;
    Ref<PageTurner> pages;
    bool shown = false;
    std::vector<std::string> listedPinIds;
    // There only while the pins are settled.
    std::optional<std::vector<std::string>> lockedPinIds;
    ViewPromise pinInfoModalView;  // opened by a replay
};
const ComponentClass<PinChangeController> pinChangeControllerClass("PinChangeController");

}

}
