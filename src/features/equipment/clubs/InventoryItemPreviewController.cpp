/*
 * Drives one club's card with its attribute rows, buttons and upgrade. load stores the data and
 * refreshUI draws it, while an upgrade goes from onUpgrade through spend to upgrade, whose reply
 * leads to showUpgrade and its animation. The club's level is read anew from the inventory each
 * time, since data.club may be of an older level. A club must have been loaded before the drawing
 * and upgrading methods run, because they read its id. With overrideInventory set, onUpgrade does
 * nothing, and changes come in through manualDisplayUpdateClub.
 */
#include "features/equipment/clubs/InventoryItemPreviewController.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/store/Purchase.h"
#include "features/store/Spending.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/InputLockManager.h"

namespace Game {

namespace {

const ComponentClass<InventoryItemPreviewController> clubPreviewClass("InventoryItemPreviewController");

// Null for a club that is not owned, for one without a config and at the last level, so callers
// need only one check.
std::shared_ptr<ClubProgressionItem> nextOf(const OwnedClub& owned) {
    return owned && owned->config ? owned->config->nextLevelClubProgressionItem.lock() : nullptr;
}
bool canRise(const OwnedClub& owned) { return owned && clubRules().isInventoryClubUpgradeableAndAffordable(*owned); }

}

void InventoryItemPreviewController::describe(Fields<InventoryItemPreviewController>& f) {
    using C = InventoryItemPreviewController;
    f("inventoryItem", &C::inventoryItem), f("rows", &C::rows), f("upgradeButton", &C::upgradeButton);
    f("upgradePrice", &C::upgradePrice), f.optional("selectButton", &C::selectButton);
    f("detailsLabel", &C::detailsLabel), f.optional("levelLabel", &C::levelLabel);
    f.method("onUpgrade", &C::onUpgrade), f.method("onSelect", &C::onSelect);
}

void InventoryItemPreviewController::load(ClubPreviewData newData) {
    data = std::move(newData);
    node().setActive(data.club != nullptr);
    if (!data.club) return;
    for (auto& row : rows) row->load(data);
    refreshUI();
}

OwnedClub InventoryItemPreviewController::owned() const { return data.ownedOf(data.club->clubId); }

std::shared_ptr<ClubProgressionItem> InventoryItemPreviewController::clubAsOwned() const {
    return data.atOwnLevel(data.club);
}

void InventoryItemPreviewController::refreshUI() {
    // Otherwise a sequence still under way would go on to redraw the card and rows with its final
    // step.
    upgradeSequence.kill();
    showButtons(owned());
    showCard(false);
    for (auto& row : rows) row->refreshUI(ClubInfoRow::Show::AtOnce);
}

void InventoryItemPreviewController::showCard(bool resultOfUpgrade) {
    inventoryItem->setProgressionItem(clubAsOwned());
    inventoryItem->setInventoryData(owned(), resultOfUpgrade);
}

// The figures that are better grow one after the other. Then there is what the next level would add.
void InventoryItemPreviewController::showUpgrade() {
    upgradeSequence.kill();
    showButtons(owned());
    upgradeSequence = Sequence();
    Seconds offset{0};
    for (auto& row : rows) {
        // The rows still hold the old figures at this point, which is how they can tell whether
        // they rose.
        if (!row->hasStatImproved()) continue;
        // Captures the row itself and not the loop variable, which is gone by the time the cue
        // runs.
        upgradeSequence.cue(this, offset, [&row = *row] { row.refreshUI(ClubInfoRow::Show::Growing); });
        offset += barAnimOffset;
    }
    // offset has moved one step past the last growing row: with three of them it is three times
    // barAnimOffset. The length of one bar animation is added so that the last row can finish.
    // With no growing row, only that length is waited.
    upgradeSequence.wait(offset + ClubInfoRow::barFillAnimationLength).onRealTime().onComplete(this, [this] {
        showCard(true);
        for (auto& row : rows) row->refreshUI(ClubInfoRow::Show::Grown);
    });
}

void InventoryItemPreviewController::refreshColors() {
    for (auto& row : rows) row->refreshColors();
}

void InventoryItemPreviewController::showButtons(const OwnedClub& club) {
    const OwnedClub selected = clubRules().getSelectedClub(data.inventory(), data.club->clubType);
    const bool isInTheBag = selected && selected->clubId == data.club->clubId;
    // A substituted inventory is only for viewing, so the upgrade button stays hidden there.
    const bool isUpgradeable = canRise(club) && !data.overrideInventory;
    inventoryItem->setSelected(isInTheBag);
    upgradeButton->node().setActive(isUpgradeable);
    if (selectButton) {
        // For a club that is not owned the button can still appear, but it does not respond.
        selectButton->node().setActive(!isInTheBag && data.selectCallback);
        selectButton->setInteractable(club != nullptr);
    }
    if (levelLabel) {
        levelLabel->node().setActive(club && club->isUpgradeableType());
        if (club) levelLabel->setText(translate("inventory", "level", {{"value", std::to_string(club->level)}}));
    }
    detailsLabel->setText(detailsOf(club));
    const auto next = nextOf(club);
    if (!isUpgradeable || !next) return;
    upgradePrice->setText(toText(next->cost, NumberFormat::Thousands));
    // The button stays visible when the currency falls short: a price of 500 with 400 in hand
    // gives the tooDear state.
    const bool isAffordable = getService<UserServiceApi>().getCurrency(CurrencyType::Virtual) >= next->cost;
    setState(upgradeButton->node(), isAffordable ? "" : "tooDear");
}

std::string InventoryItemPreviewController::detailsOf(const OwnedClub& club) const {
    if (!club)
        return translate("inventory", "details.found", {{"value", std::to_string(data.club->metadata.foundInTour)}});
    if (!club->isUpgradeableType()) return translate("inventory", "club.starter");
    if (canRise(club)) return translate("inventory", "details.upgrade");
    const auto next = nextOf(club);
    if (!next) return translate("inventory", "details.max");
    // With 20 instances needed and 12 points gathered, 8 are left to collect.
    return translate("inventory", "details.collect",
                     {{"quantity", toText(next->instances - club->upgradePoints, NumberFormat::Thousands)}});
}

void InventoryItemPreviewController::onSelect() {
    if (data.selectCallback) data.selectCallback();
}

void InventoryItemPreviewController::onUpgrade() {
    const OwnedClub club = owned();
    const auto next = nextOf(club);
    if (!next || data.overrideInventory) return;
    spend(this, {float(next->cost), CurrencyType::Virtual},
          {.on = club->clubId, .type = "upgrade", .where = data.whereUpgraded})
        .then(this, [this, level = club->level + 1] { upgrade(level); })
        .orTold();  // the player has changed their mind
}

void InventoryItemPreviewController::upgrade(int level) {
    const OwnedClub before = owned();
    const auto next = nextOf(before);
    // From level 3 the target is 4. If the club has reached 4 by now, next is 5 and the request is
    // dropped, so that one consent does not pay for a further level.
    if (!next || next->level != level) return;  // the level has risen meanwhile
    lockedWhile("CLUB_UPGRADE_LOCK", getService<InventoryServiceApi>().upgradeClub(player(), data.club->clubId, level))
        .then(this,
              [this, level](const OwnedClub& club) {
                  // Comes before the check, so the display follows the inventory whatever level
                  // the reply holds. The event goes out only if the requested level was reached.
                  showUpgrade();
                  if (!club || club->level < level) return showTransactionError();  // the server said no
                  eventBus().Publish(ClubInfoUpgradeEvent(*club));
              })
        .catchError(showTransactionError);
    tellAnalytics(*before->config, *next);
}

void InventoryItemPreviewController::tellAnalytics(const ClubProgressionItem& from,
                                                   const ClubProgressionItem& to) const {
    AnalyticsUtils::post("upgrade-club", {{"WHERE", data.whereUpgraded},
                                          {"CLUB_ID", from.clubId},
                                          {"CLUB_TYPE", from.getClubTypeName()},
                                          {"INITIAL_LEVEL", from.level},
                                          {"NEW_LEVEL", to.level},
                                          {"COST_VC", to.cost},
                                          {"COST_PC", 0},
                                          {"PLAYER_DIVISION", AnalyticsUtils::getPlayerCurrentDivision()},
                                          {"PLAYER_DIVISION_NAME", AnalyticsUtils::getPlayerCurrentDivisionName()}});
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The settings may be absent or lack this part, and the one-time event is then skipped.
    const auto* config = gameData && gameData->analyticsClientConfig ? &*gameData->analyticsClientConfig : nullptr;
    if (config && to.level >= config->upgradeClubAdjustThreshold)
        AnalyticsUtils::sendOneTimeEventIfNecessary("upgrade-club-adjust");
}

void InventoryItemPreviewController::manualDisplayUpdateClub(const OwnedClub& club) {
    if (!club) return;
    // showUpgrade reads the inventory, so the new club must be stored first. The rows find the
    // rise by comparing it with what they last showed.
    clubRules().updateClub(club, data.inventory());
    showUpgrade();
}

}
