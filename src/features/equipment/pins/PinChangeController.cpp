#include "features/equipment/pins/PinChangeController.h"

#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryEvents.h"
#include "features/equipment/pins/PinSelectModalController.h"
#include "play/modes/GameModeApis.h"
#include "play/modes/GearInPlay.h"
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

static const ComponentClass<PinChangeController> pinChangeControllerClass("PinChangeController");

void PinChangeController::describe(Fields<PinChangeController>& f) {
    f.inherit<UIView>();
    f("pinSelectController", &PinChangeController::pinSelectController);
    f("pinChangeList", &PinChangeController::pinChangeList);
    f("pages", &PinChangeController::pages);
}

void PinChangeController::created() {
    UIView::created();
    pinChangeList->cardsInRow = MAX_PINS_PER_PAGE;
    pinChangeList->fill = [this](InventoryItemController& card, const std::string& pinId) {
        pinSelectController->fillCard(card, pinId);
    };
    pinChangeList->node().get<ScrollView>()->onValueChanged.subscribe(this, [this](Vec2 position) {
        if (isShowing) eventBus().Publish(PinScrollUpdatedEvent(position.x));
    });
}

void PinChangeController::afterLoad() {
    UIView::afterLoad();
    hear<SelectedGamePlayPinEvent>(
        this, [this](const SelectedGamePlayPinEvent& event) { handleSelectedGamePlayPinEvent(event); });
    hear<InventoryPinUpdatedEvent>(this, [this](const InventoryPinUpdatedEvent&) {
        pinSelectController->updateEquippedPins(lockedPinIds);
        updateUI();
    });
}

// Which prop pins pay in this mode.
static std::optional<PinSelectController::GameModeRequired> requirementOf(const GameModeBaseDriver* mode) {
    using Required = PinSelectController::GameModeRequired;
    if (!mode) return {};
    if (isBattle(mode->kind())) return Required::Battle;
    switch (mode->kind()) {
        case GameModeKind::HeadToHead: return Required::H2H;
        case GameModeKind::Tournament:
        case GameModeKind::ReplayTournament: return Required::Tournament;
        default: return {};
    }
}

void PinChangeController::show(bool reverseAnimation) {
    shown = true;
    const auto* mode = GolfGameModeBaseDriver::running();
    const auto* another = dynamic_cast<const IPlaysForAnother*>(mode);
    pinSelectController->show(
        mode ? mode->inventory() : nullptr, [this] { updateUI(); }, requirementOf(mode),
        another ? another->maxDivisionReached() : std::nullopt);
    if (lockedPinIds) pinSelectController->updateEquippedPins(lockedPinIds);
    updateUI();
    UIView::show(reverseAnimation);
}

void PinChangeController::updateUI() {
    if (!shown || !isActive()) return;
    auto pinIds = PinSelectController::idsOf(pinSelectController->getPinsFromCurrentSettings());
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

void PinChangeController::handleSelectedGamePlayPinEvent(const SelectedGamePlayPinEvent& event) {
    lockedPinIds = event.lockedIn ? event.getPinIds() : std::nullopt;
    pinSelectController->setGearLockedStatus(event.lockedIn);
    pinSelectController->updateEquippedPins(event.getPinIds());
    updateUI();
}

// --- in a replay

void PinChangeController::handleScrollRectPos(float position) {
    pinChangeList->node().get<ScrollView>()->setNormalizedPosition({position, 0});
}

void PinChangeController::handleSort(int sortFilterIndex, int tabSelected) {
    pinSelectController->setTabSelected(tabSelected);
    pinSelectController->setSortFilter(sortFilterIndex);
    updateUI();
}

void PinChangeController::handlePinPreview(const std::string& pinId, bool opening) {
    if (!opening) {
        pinInfoModalView.then(this, [](const Ref<UIView>& view) {
            if (auto* window = dynamic_cast<PinSelectModalController*>(view.get())) window->dismiss();
        });
        return;
    }
    const auto* mode = GolfGameModeBaseDriver::running();
    const auto* pin = mode && mode->inventory() ? mode->inventory()->pins.get(pinId) : nullptr;
    if (pin) pinInfoModalView = pinSelectController->showExpandedInfoPopup(*pin);
}

}
