/*
 * Runs the choice of pins: the places on the bag, the tabs for stat and prop pins with their
 * filters, and the window about a single pin. A change of tab or filter ends in populate, which
 * tells the owner through onUpdateList and fills the controller's own list if it has one. Tapping
 * a card or a place opens a window, and its answer leads to equipPin or selectPin, which send the
 * change to the inventory service and then redraw the places from the bag. show has to come first,
 * since it sets the inventory, mode and division that the rest reads.
 */
#include "features/equipment/pins/PinSelectController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/PinWindows.h"
#include "features/equipment/pins/PinFilter.h"
#include "features/equipment/service/PinRules.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueUserData.h"
#include "models/GameDataServiceApi.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "ui/localization/LocManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<PinSelectController> pinSelectControllerClass("PinSelectController");
constexpr const char* SELECT_PIN_LOCK = "SELECT_PIN_LOCK";
constexpr SpecialPin practicePin = SpecialPin::PRACTICE_PIN;
const std::string practicePinId(enumText(practicePin));  // in lists, beside the ids of other pins

void refuse(const char* title, const std::string& message) {
    UIManager::instance()->openGenericPopup(translate("pins", title), message, false, translate("common", "ok"));
}

}

void PinSelectController::describe(Fields<PinSelectController>& f) {
    f("pinsPropsTabGroup", &PinSelectController::pinsPropsTabGroup);
    // Optional because an owner such as PinChangeController can list the pins itself; each use of
    // this field therefore checks for null.
    f.optional("bagInventoryPinList", &PinSelectController::bagInventoryPinList);
    f("emptyPins", &PinSelectController::emptyPins);
    f("noPinsText", &PinSelectController::noPinsText);
    f("sortFilterDropdown", &PinSelectController::sortFilterDropdown);
    f("pinSlotControllers", &PinSelectController::pinSlotControllers);
    f.event("onPinsTab", &PinSelectController::onPinsTab);
    f.event("onPropsTab", &PinSelectController::onPropsTab);
    f.method("OnSortFilterDropdownChanged", &PinSelectController::OnSortFilterDropdownChanged);
}

void PinSelectController::created() {
    pinsPropsTabGroup->onSelected.subscribe(this, [this](int index) { handleTabSelected(index); });
    if (bagInventoryPinList)
        bagInventoryPinList->fill = [this](InventoryItemController& card, const std::string& id) {
            fillCard(card, id);
        };
    if (auto* texts = LocManager::instance())
        texts->onLocalizationUpdated.subscribe(this, [this] { updateActiveList(); });
}

const Inventory& PinSelectController::inventory() const {
    return activeInventory ? *activeInventory : *player().inventory;
}

void PinSelectController::show(const Inventory* usingInventory, std::function<void()> updateAction,
                               std::optional<GameModeRequired> gameMode, std::optional<int> maxDivisionUnlocked) {
    // Inventory, mode and division are stored before the calls below, because the places and the
    // lists are worked out from them.
    activeInventory = usingInventory;
    gameModeRequired = gameMode;
    userMaxDivisionReached = maxDivisionUnlocked.value_or(player().leagueUserData->maxDivisionIdReached);
    updateEquippedPins();
    pinsPropsTabGroup->select(int(currentSubTab));
    updateActiveTab();
    // Stored last, so a first show does not call the new action while filling the list; the caller
    // does its own first update. Without an action, the one from an earlier show stays.
    if (updateAction) onUpdateList = std::move(updateAction);
}

// --- the places

// A mode leaves the place of a prop pin empty, since it pays at the end and does not change a shot. It is shown all the
// same if it pays in this mode.
void PinSelectController::updateEquippedPins(std::optional<std::vector<std::string>> selectedPinIds) {
    const auto& onBag = inventory().selectedBag().selectedPinIds;
    shownPinIds = selectedPinIds.value_or(onBag);
    // Take a bag with A and P, and selected ids of A and an empty one. If P is a prop pin that
    // pays in this mode, the second place shows P, otherwise it stays empty.
    if (selectedPinIds && gameModeRequired)
        for (std::size_t i = 0; i < std::min(shownPinIds.size(), onBag.size()); ++i) {
            const OwnedPin worn = shownPinIds[i].empty() ? pinOf(onBag[i]) : nullptr;
            if (worn && worn->propConfig && worn->propConfig->appliesToGameMode(*gameModeRequired))
                shownPinIds[i] = onBag[i];
        }
    // Places beyond the end of the ids are drawn as empty, so a short list cannot leave an old pin
    // on show.
    for (std::size_t i = 0; i < pinSlotControllers.size(); ++i)
        updateSlot(*pinSlotControllers[i], i < shownPinIds.size() ? shownPinIds[i] : "");
    // Has to follow the change of shownPinIds, from which each card takes its selected mark.
    if (bagInventoryPinList) bagInventoryPinList->redrawAll();
}

void PinSelectController::updateSlot(PinSlotItem& slot, const std::string& pinId) {
    const std::string division = lockingDivision(slot.pinSlotIndex);
    slot.setupWithPin(pinOf(pinId));
    // An empty division name stands for an open place, here and in lockingDivision.
    slot.setLocked(!division.empty());
    slot.initialize(division, [this](int index) { onTapPinSlot(index); });
}

std::string PinSelectController::lockingDivision(int place) const {
    const auto division = divisionThatOpens(*getService<GameDataServiceApi>().getCachedGlobalGameData(), place);
    // A place that opens at division 4 gives that division's name while the player has reached 3,
    // and an empty text from 4 on. A place that needs no division gives an empty text too.
    return division && userMaxDivisionReached < *division ? divisionNameOf(*division) : "";
}

PinSlotItem* PinSelectController::getOpenPinSlot() const {
    // Takes the first open place in the order of the slots, so pins fill the bag from the front.
    const auto open = std::ranges::find_if(pinSlotControllers, [](auto& slot) { return slot->canEquipPin(); });
    return open == pinSlotControllers.end() ? nullptr : open->get();
}

void PinSelectController::setGearLockedStatus(bool isLocked) { isGearLocked = isLocked; }

// --- the pins to choose from

void PinSelectController::handleTabSelected(int index) {
    currentSubTab = SubTab(index);
    updateActiveTab();
    eventBus().Publish(PinSortUpdateEvent(sortOption(), index));
}

void PinSelectController::setTabSelected(int index) {
    // Choosing the current tab again does nothing, which saves refilling the list and posting
    // another menu entry.
    if (SubTab(index) == currentSubTab) return;
    currentSubTab = SubTab(index);
    pinsPropsTabGroup->select(index);
    updateActiveTab();
}

void PinSelectController::updateActiveTab() {
    updateActiveList();
    const bool isProps = currentSubTab == SubTab::PropsList;
    isProps ? onPropsTab() : onPinsTab();
    AnalyticsUtils::post("enter-menu", {{"MENU", "PINS"}, {"WHAT", isProps ? "PROPS" : "STATS"}});
}

void PinSelectController::updateActiveList() {
    const auto& mastery = getService<CourseMasteryServiceApi>();
    // Each tab has its own set of options, so the dropdown is refilled together with the list,
    // using the choice stored for that tab.
    sortFilterDropdown->setOptions(currentSubTab == SubTab::PropsList ? mastery.getLocalizedPinPropFilterOptions()
                                                                      : mastery.getLocalizedPinStatFilterOptions(),
                                   sortOption());
    populate();
}

void PinSelectController::OnSortFilterDropdownChanged(int index) {
    // sortOption() returns a reference, so this stores the choice. It must happen before populate,
    // which builds the list from it.
    sortOption() = index;
    populate();
    eventBus().Publish(PinSortUpdateEvent(index, int(currentSubTab)));
}

void PinSelectController::setSortFilter(int sortIndex) {
    // Set silently because the handler is called by hand on the next line; it would otherwise risk
    // running twice for one change.
    sortFilterDropdown->setValueSilently(sortIndex);
    OnSortFilterDropdownChanged(sortIndex);
}

void PinSelectController::populate() {
    // Comes before the check for a list, so an owner with its own list still hears of each change.
    if (onUpdateList) onUpdateList();
    if (!bagInventoryPinList) return;
    const auto pins = getPinsFromCurrentSettings();
    bagInventoryPinList->showItems(idsOf(pins));
    setEmptyPinsText(pins.empty(), translate("pins", currentSubTab == SubTab::PropsList ? "prop-empty" : "stat-empty"));
}

void PinSelectController::setEmptyPinsText(bool show, const std::string& text) {
    emptyPins->setActive(show);
    if (show) noPinsText->setText(text);
}

std::vector<OwnedPin> PinSelectController::getPinsFromCurrentSettings() const {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The index from the dropdown is cast straight to the filter, so the option texts have to
    // stand in the same order as the enum.
    if (currentSubTab == SubTab::StatsList) return statPinsOf(inventory(), *gameData, StatFilterOption(statOption));
    auto pins = propPinsOf(inventory(), *gameData, PropFilterOption(propOption), gameModeRequired);
    const bool isForTournaments = !gameModeRequired || gameModeRequired == GameModeRequired::Tournament;
    const OwnedPin practice = pinOf(practicePinId);
    // The practice pin goes to the front whatever filter is chosen, as long as the player has one
    // and the mode is a tournament or not given.
    if (isForTournaments && practice->quantity > 0) pins.insert(pins.begin(), practice);
    return pins;
}

std::vector<std::string> PinSelectController::idsOf(const std::vector<OwnedPin>& pins) {
    std::vector<std::string> ids;
    for (auto& pin : pins) ids.push_back(pin->pinId);
    return ids;
}

OwnedPin PinSelectController::pinOf(const std::string& pinId) const {
    if (pinId != practicePinId) return inventory().pins.valueOr(pinId);
    // Practice pins are counted among specialPins, so an entry is made up for them here. Each call
    // gives a new object, which is why pins are compared by pinId and not by pointer.
    auto pin = std::make_shared<InventoryPin>();
    pin->pinId = practicePinId;
    pin->specialPinType = practicePin;
    pin->quantity = inventory().specialPins.valueOr(practicePin);
    return pin;
}

void PinSelectController::fillCard(InventoryItemController& card, const std::string& pinId) {
    card.showPin(pinOf(pinId));
    card.setSelected(std::ranges::count(shownPinIds, pinId) > 0);
    // The pin is asked of the card when it is tapped, so a card that has since been filled with
    // another pin opens the right window.
    card.setAction([this](InventoryItemController& tapped) { showExpandedInfoPopup(tapped.inventoryPin()); });
}

// --- the window about a pin

ViewPromise PinSelectController::showExpandedInfoPopup(const OwnedPin& pin) {
    if (!pin) return ViewPromise::rejected(NonFatalException("There is no pin to show"));
    // Special pins have a window of their own and do not pass through openPinWindow, so they are
    // not put on the bag from here.
    if (pin->specialPinType) return openSpecialPinWindow(*pin->specialPinType, pin->quantity);
    // A pin that is already worn is found by its id, and its place tells the window that it can be
    // taken off.
    const auto worn = std::ranges::find_if(pinSlotControllers, [&](auto& slot) {
        return slot->hasPinEquipped() && slot->getPinEquipped()->pinId == pin->pinId;
    });
    return openPinWindow(pin, worn == pinSlotControllers.end() ? std::nullopt : std::optional((*worn)->pinSlotIndex));
}

void PinSelectController::onTapPinSlot(int index) {
    // The index serves both as position in pinSlotControllers and as pinSlotIndex, so the two have
    // to agree.
    const PinSlotItem& slot = *pinSlotControllers[std::size_t(index)];
    if (slot.hasPinEquipped()) openPinWindow(slot.getPinEquipped(), index);
}

// `place` is where the pin is on the bag already.
ViewPromise PinSelectController::openPinWindow(const OwnedPin& pin, std::optional<int> place) {
    Promise<bool> chosen("the window about " + pin->pinId);
    // pinSlotsFull stays false for a worn pin even on a full bag, because taking a pin off needs
    // no open place.
    auto view = openWindow(pinSelectModal, {.onEnterPromise = chosen,
                                            .viewingPin = pin,
                                            .pinSlotsFull = !place && !getOpenPinSlot(),
                                            .isGearLocked = isGearLocked,
                                            .isEquipped = place.has_value()});
    eventBus().Publish(PinPreviewEvent(pin->pinId, true));
    // The pin and the place are captured by value, since the answer comes after this method has
    // returned.
    chosen.then(this, [this, pin, place](bool wasSelected) {
        eventBus().Publish(PinPreviewEvent(pin->pinId, false));
        // The lock is checked when the answer arrives, because the pins can be locked while the
        // window is open.
        if (!wasSelected || isGearLocked) return;
        // The same yes takes a worn pin off and puts any other pin on.
        if (place)
            selectPin("", *place);
        else
            equipPin(pin);
    });
    return view;
}

// --- onto the bag, and off it

void PinSelectController::equipPin(const OwnedPin& pin) {
    PinSlotItem* slot = getOpenPinSlot();
    // A pin without config, such as the practice pin made in pinOf, cannot be checked for clashes
    // and goes no further.
    if (!slot || !pin->config) return;
    std::vector<std::shared_ptr<PinProgressionItem>> worn;
    for (auto& each : pinSlotControllers)
        if (each->hasPinEquipped()) worn.push_back(each->getPinEquipped()->config);
    // Clashes are checked before charges, so a pin that clashes and has also run out is refused
    // for the clash.
    switch (clashOf(*pin->config, worn)) {
        case PinClash::BallStat: return refuse("has-stat-title", translate("pins", "has-ball-stat"));
        case PinClash::ClubStat: return refuse("has-stat-title", translate("pins", "has-club-stat"));
        case PinClash::Group:
            return refuse("has-group-title", translate("pins", "has-group-body", {{"type", pin->config->getName()}}));
        case PinClash::None: break;
    }
    if (pin->quantity <= 0 && pin->config->refillType != RefillType::unlimited)
        return refuse("no-charges-title", translate("pins", "no-charges-body"));
    // The place shows the pin at once, before the service has answered. If the request fails, the
    // redraw in selectPin takes it away again.
    slot->setupWithPin(pin);
    selectPin(pin->pinId, slot->pinSlotIndex);
}

// An empty id empties the place. Afterwards the places show what is on the bag, even after a failure.
void PinSelectController::selectPin(const std::string& pinId, int index) {
    if (pinId.empty()) pinSlotControllers[std::size_t(index)]->removePin();
    // Input stays locked while the request runs, so a second choice cannot overtake the first.
    lockedWhile(SELECT_PIN_LOCK, getService<InventoryServiceApi>().selectPin(player(), pinId, index))
        .finally(this, [this] { updateEquippedPins(); })
        .then(this,
              [pinId](const InventoryBag& bag) {
                  // Published only after a pin was put on, with the ids of the bag that the
                  // service returned; emptying a place sends no such event.
                  if (!pinId.empty()) eventBus().Publish(PinSelectedEvent(bag.selectedPinIds));
              })
        .ifPossible();
}

}
