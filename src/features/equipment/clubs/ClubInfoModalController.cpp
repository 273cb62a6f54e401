/*
 * Shows a single club, or compares the selected club of a type with another one that the player
 * may switch to. beginLoad decides between the two layouts, and isComparing then steers the
 * analytics and the upgrade updates. In a comparison club1 holds the selected club and club2 the
 * one asked for; selecting, reporting and recolouring all rely on those roles. A successful
 * selection publishes the new bag, closes the modal and then tells the opener.
 */
#include "features/equipment/clubs/ClubInfoModalController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GearAttributes.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"

namespace Game {

static const ComponentClass<ClubInfoModalController> clubInfoModalClass("ClubInfoModalController");

void ClubInfoModalController::describe(Fields<ClubInfoModalController>& f) {
    using M = ClubInfoModalController;
    f.inherit<UIScreen>();
    f("title", &M::title), f("alone", &M::alone), f("comparison", &M::comparison);
    f("club1", &M::club1), f("club2", &M::club2), f("labelContainer", &M::labelContainer);
}

void ClubInfoModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    const auto* wanted = data.as<LoadData>();
    // Bad data rejects the promise before any panel is touched, and the base class never starts
    // loading.
    if (!wanted || !wanted->clubProgressionItem)
        return loadPromise.reject(std::invalid_argument("There is no club to show"));
    // A copy is kept because the select callback and didShow read it long after this call has
    // returned.
    shown = *wanted;
    const ClubPreviewData preview{.overrideInventory = shown.overrideInventory};
    const OwnedClub selected = clubRules().getSelectedClub(preview.inventory(), shown.clubProgressionItem->clubType);
    // A comparison needs a selected club of this type, with a config, that differs from the one
    // asked for. Asking for the club already in use shows it alone.
    isComparing = selected && selected->config && selected->clubId != shown.clubProgressionItem->clubId;
    alone->node().setActive(!isComparing);
    comparison->setActive(isComparing);
    title->setText(translate("inventory", isComparing ? "club.compare" : "club.selected",
                             {{"type", shown.clubProgressionItem->getClubTypeName()}}));
    if (isComparing)
        compare(selected->config);
    else
        showAlone(selected && selected->config ? selected->config : shown.clubProgressionItem);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void ClubInfoModalController::showAlone(const std::shared_ptr<ClubProgressionItem>& selected) {
    alone->load({.club = selected,
                 .showRowLabels = true,
                 .whereUpgraded = shown.whereUpgraded,
                 .overrideInventory = shown.overrideInventory});
}

void ClubInfoModalController::compare(const std::shared_ptr<ClubProgressionItem>& selected) {
    // Only club1 is told what it is compared to, and only club2 gets a select callback, since
    // club1 is already in use.
    club1->load({.club = selected,
                 .whereUpgraded = shown.whereUpgraded,
                 .comparedToClub = shown.clubProgressionItem,
                 .overrideInventory = shown.overrideInventory});
    club2->load({.club = shown.clubProgressionItem,
                 .selectCallback = [this] { select(); },
                 .whereUpgraded = shown.whereUpgraded,
                 .overrideInventory = shown.overrideInventory});
    // The labels are read from the rows of club1, so it must be loaded by now.
    showLabels();
    hear<InventoryClubUpdatedEvent>(this, [this](const InventoryClubUpdatedEvent& event) {
        if (event.inventoryClubs.size() != 1 || !event.inventoryClubs.front()) return;  // the first tells of all clubs
        // The card that did not change is the one recoloured: an update of club1's club refreshes
        // club2. Any other id refreshes club1, even if neither card shows it.
        const std::string& id = event.inventoryClubs.front()->clubId;
        (id == club1->getClubProgressionItem()->clubId ? club2 : club1)->refreshColors();
    });
}

void ClubInfoModalController::showLabels() {
    const auto& rows = club1->figures();
    // Stops at the shorter list, so surplus labels keep their state and surplus rows get no label.
    for (std::size_t i = 0; i < std::min(rows.size(), labelContainer.size()); ++i) {
        labelContainer[i]->node().setActive(rows[i]->isShown());
        labelContainer[i]->setText(getLabelForClubAttribute(rows[i]->attribute()));
    }
}

void ClubInfoModalController::afterLoad() {
    UIScreen::afterLoad();
    if (isComparing) tellComparison();
}

void ClubInfoModalController::didShow() {
    UIScreen::didShow();
    // Set after the base class has run, so its didShow can't overwrite the value.
    if (shown.disableInteraction) canvasGroup->blocksRaycasts = false;
}

void ClubInfoModalController::select() {
    // This check holds even if the callback is reached by some way other than a tap.
    if (shown.disableInteraction) return;
    // Both clubs are taken before the request and captured, so the reply reports this pair
    // whatever the cards hold by then.
    const auto before = club1->clubAsOwned(), chosen = club2->clubAsOwned();
    lockedWhile("SELECT_CLUB_LOCK", getService<InventoryServiceApi>().selectClub(player(), chosen->clubId))
        .then(this,
              [this, before, chosen](const InventoryBag& bag) {
                  // The ids come from the bag that the service returned, so listeners hear of the
                  // change only once it has succeeded.
                  eventBus().Publish(ClubInfoSelectEvent(bag.selectedClubIds));
                  dismiss();
                  if (shown.inventoryUpdatedCB) shown.inventoryUpdatedCB();
                  AnalyticsUtils::post("change-club", {{"NEW_CLUB", chosen->clubId},
                                                       {"OLD_CLUB", before->clubId},
                                                       {"COMPARISON_LEVEL", chosen->level},
                                                       {"CURRENT_LEVEL", before->level},
                                                       {"CLUB_TYPE", std::string(enumText(before->clubType))}});
              })
        .catchError(tellFailure);  // it stays open, for another try
}

void ClubInfoModalController::tellComparison() const {
    // Reads both cards, so it may run only in a comparison; afterLoad checks that.
    const auto current = club1->clubAsOwned(), other = club2->clubAsOwned();
    AnalyticsUtils::post("compare-clubs", {{"CURRENT_CLUB", current->clubId},
                                           {"COMPARISON_CLUB", other->clubId},
                                           {"CURRENT_LEVEL", current->level},
                                           {"COMPARISON_LEVEL", other->level},
                                           {"CLUB_TYPE", current->getClubTypeName()}});
}

void ClubInfoModalController::dismiss() {
    // A modal dismissed while it isn't showing publishes no toggle event.
    if (isShowing) eventBus().Publish(ClubInfoToggleEvent("", false));
    UIScreen::dismiss();
}

void ClubInfoModalController::handleClubUpgrade(const OwnedClub& club) {
    // A lone card takes the update without a check of the id.
    if (!isComparing) return alone->manualDisplayUpdateClub(club);
    // An empty club counts as not in play and goes to club2, as does one whose id differs from
    // club1's.
    const bool isInPlay = club && club1->getClubProgressionItem()->clubId == club->clubId;
    (isInPlay ? club1 : club2)->manualDisplayUpdateClub(club);
}

}
