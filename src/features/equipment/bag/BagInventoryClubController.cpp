/*
 * Lays out the clubs in rows, those in play on top and the others in sections by type, for the
 * player's own inventory or for one handed in with the load data. Loading sets the fill function
 * and the event handlers, then bringForward orders the sections and builds the rows through
 * updateClubView. Cards lead back into the class: a tap opens the club's window, and the type
 * button of a club in play moves its section to the top. The handlers for a replay use the same
 * functions, and reach an open window through the promise in openInfo.
 */
#include "features/equipment/bag/BagInventoryClubController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/clubs/ClubInfoModalController.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<BagInventoryClubController> bagClubsClass("BagInventoryClubController");

// In the order in which a player needs them on the way to the hole.
constexpr ClubType orderedMyClubTypes[] = {ClubType::Driver,    ClubType::Wood,  ClubType::LongIron,
                                           ClubType::ShortIron, ClubType::Wedge, ClubType::RoughIron,
                                           ClubType::SandWedge, ClubType::Putter};
// Eight clubs in play, at four a row, fill two rows.
constexpr std::size_t inBagRow = 4, inTypeRow = 3;  // cards; beside the latter stands the type

using FirstLevels = std::vector<std::shared_ptr<ClubProgressionItem>>;

// The first levels of all clubs that players can get, in their order. Clubs that are only lent by a mode have none.
FirstLevels clubsToShow() {
    FirstLevels clubs;
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Without cached game data there are no clubs to show, and the view stays empty.
    if (!gameData) return clubs;
    for (auto& [id, levels] : gameData->clubProgressionConfig)
        if (!levels.empty() && levels.front() && levels.front()->level == 1 && !levels.front()->hidden)
            clubs.push_back(levels.front());
    // Stable, so clubs with the same orderId keep the order of the table.
    std::ranges::stable_sort(clubs, {}, [](const auto& club) { return club->metadata.orderId; });
    return clubs;
}

}

void BagInventoryClubController::describe(Fields<BagInventoryClubController>& f) {
    f.inherit<UIView>();
    f("clubs", &BagInventoryClubController::clubs);
    f("scrollRect", &BagInventoryClubController::scrollRect);
}

// Gives a reference and not a copy, so handleClubSelect changes the very inventory that is shown,
// be it the override or the player's own.
Inventory& BagInventoryClubController::activeInventory() const {
    return shown.overrideInventory ? *shown.overrideInventory : *player().inventory;
}

void BagInventoryClubController::created() {
    UIView::created();
    scrollRect->onValueChanged.subscribe(this, [](Vec2 position) {
        if (EventBusRef::instance()) eventBus().Publish(ClubScrollUpdatedEvent(position.y));  // none in a preview
    });
}

void BagInventoryClubController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    // Load data of another type leaves the defaults, which means the player's own inventory.
    if (const auto* wanted = data.as<BagInventoryLoadData>()) shown = *wanted;
    // Has to be set before bringForward builds the rows. updateClubInventory also takes it as the
    // sign that the view has been loaded.
    clubs->fill = [this](InventoryItemController& card, const std::string& clubId) { fillCard(card, clubId); };
    hear<InventoryClubUpdatedEvent>(
        this, [this](const InventoryClubUpdatedEvent& event) { takeUpdated(event.inventoryClubs); });
    // A newly selected club trades places with the one in play, so the rows are laid out again.
    hear<InventoryClubSelectedEvent>(this, [this](const auto&) { updateClubView(); });
    orderedClubTypes.assign(std::begin(orderedMyClubTypes), std::end(orderedMyClubTypes));
    // The driver is in front already, so this keeps the order; it is called to set the selected
    // type and to build the first rows.
    bringForward(orderedClubTypes.front());
    UIView::beginLoad(loadPromise, data, restoreState);
}

void BagInventoryClubController::afterLoad() {
    UIView::afterLoad();
    AnalyticsUtils::post("enter-menu", {{"MENU", "GOLF_BAG"}, {"WHAT", "CLUBS"}});
}

void BagInventoryClubController::updateClubView() {
    const FirstLevels all = clubsToShow();
    const auto& inPlay = activeInventory().selectedBag().selectedClubIds;
    auto isInPlay = [&](const auto& club) { return inPlay.contains(club->clubId); };
    std::vector<std::string> bag;
    // Goes by the fixed order and not by orderedClubTypes, so the clubs in play keep their places
    // when a section is brought forward.
    for (ClubType type : orderedMyClubTypes)
        for (auto& club : all)
            if (club->clubType == type && isInPlay(club)) bag.push_back(club->clubId);
    InventoryList::Data rows;
    InventoryList::append(rows, bag, inBagRow, "BagRow");
    for (ClubType type : orderedClubTypes) {
        std::vector<std::string> others;
        for (auto& club : all)
            if (club->clubType == type && !isInPlay(club)) others.push_back(club->clubId);
        InventoryList::append(rows, others, inTypeRow, "TypeRow",
                              translate("inventory", "clubtype-" + std::string(enumText(type))));
    }
    clubs->showRows(std::move(rows));
}

void BagInventoryClubController::updateClubInventory() {
    if (clubs->fill) updateClubView();  // only the cards of the two clubs change
}

// Fills only cards that show an older object: when the bag opens, the first event tells of all clubs once more.
void BagInventoryClubController::takeUpdated(const std::vector<OwnedClub>& updated) {
    for (auto& club : updated)
        if (auto* card = club ? clubs->cardOf(club->clubId) : nullptr; card && card->inventoryClub() != club)
            fillCard(*card, club->clubId);
}

std::shared_ptr<ClubProgressionItem> BagInventoryClubController::clubOf(const std::string& clubId) const {
    const auto& rules = getService<InventoryServiceApi>();
    const OwnedClub owned = rules.getInventoryClub(activeInventory(), clubId);
    // A club that the player does not own, or whose level has no definition, is shown as at level
    // 1.
    return owned && owned->config ? owned->config : rules.getClubProgressionItem(clubId, 1);
}

void BagInventoryClubController::fillCard(InventoryItemController& card, const std::string& clubId) {
    const Inventory& inventory = activeInventory();
    const auto club = clubOf(clubId);
    // Comes first because it clears the card and shows the club as locked; setInventoryData then
    // unlocks it if the player owns it. A missing definition switches the card off, and nothing
    // more is to be filled.
    card.setProgressionItem(club);
    if (!club) return;
    card.setInventoryData(getService<InventoryServiceApi>().getInventoryClub(inventory, clubId));
    card.setSelected(false);  // those in play stand apart
    card.setInTheBag(inventory.selectedBag().selectedClubIds.contains(clubId));
    card.setClubTypeSelected(club->clubType == currentSelectedClubType);
    card.setAction([this, clubId](InventoryItemController&) { openClubInfo(clubId); });
    card.setClubTypeAction([this, type = club->clubType](InventoryItemController&) { bringForward(type); });
}

void BagInventoryClubController::bringForward(ClubType type) {
    // Moves the type to the front and keeps the order of the rest: Driver, Wood, LongIron with
    // LongIron brought forward becomes LongIron, Driver, Wood.
    std::erase(orderedClubTypes, type);
    orderedClubTypes.insert(orderedClubTypes.begin(), type);
    // Set before the rows are built, because fillCard reads it to mark the type.
    currentSelectedClubType = type;
    updateClubView();
    // Sets the mark on the clubs in play directly, so that it is right even on cards that were not
    // filled again.
    for (auto& clubId : activeInventory().selectedBag().selectedClubIds)
        if (auto* card = clubs->cardOf(clubId); card && card->clubProgressionItem())
            card->setClubTypeSelected(card->clubProgressionItem()->clubType == type);
}

ViewPromise BagInventoryClubController::openClubInfo(const std::string& clubId) {
    eventBus().Publish(ClubInfoToggleEvent(clubId, true));
    ClubInfoLoadData data{.clubProgressionItem = clubOf(clubId)};
    // Holds a Ref and tests it, because the window may report a change when this view is already
    // gone.
    data.inventoryUpdatedCB = [self = Ref<BagInventoryClubController>(this)] {
        if (self) self->updateClubInventory();
    };
    // The window gets the same inventory as this view, so that both speak of the same clubs.
    data.overrideInventory = shown.overrideInventory;
    data.disableInteraction = shown.disableInteraction;
    return openWindow(clubInfoModal, std::move(data));
}

// --- what a replay does

void BagInventoryClubController::handleScrollRectPos(float position) {
    scrollRect->setNormalizedPosition({scrollRect->normalizedPosition().x, position});
}

template <class F>
void BagInventoryClubController::withClubInfo(F call) {
    // Does nothing unless handleClubInfoToggle has opened a window. The call waits for the
    // promise, so an upgrade or a closing that arrives while the window still loads is carried out
    // once it is there.
    if (!openInfo) return;
    openInfo->then(this, [call](const Ref<UIView>& view) {
        if (auto* modal = dynamic_cast<ClubInfoModalController*>(view.get())) call(*modal);
    });
}

void BagInventoryClubController::handleClubInfoToggle(const std::string& clubId, bool open) {
    // Opening a club without a definition is passed over, and openInfo keeps what it had.
    if (open && clubOf(clubId))
        openInfo = openClubInfo(clubId);
    else if (!open)
        withClubInfo([](ClubInfoModalController& modal) { modal.dismiss(); });
}

void BagInventoryClubController::handleClubSelect(const std::set<std::string>& selectedClubIds) {
    activeInventory().selectedBag().selectedClubIds = selectedClubIds;
    updateClubInventory();
}

void BagInventoryClubController::handleClubUpgrade(const OwnedClub& club) {
    withClubInfo([club](ClubInfoModalController& modal) { modal.handleClubUpgrade(club); });
}

}
