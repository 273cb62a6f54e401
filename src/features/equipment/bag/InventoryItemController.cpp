/*
 * Fills one card with a ball, a club or a pin, and is made to be used again for another item. A
 * card is filled in two steps: setProgressionItem clears it and shows the definition, then
 * setInventoryData adds what the player has. The second step relies on the first, which would wipe
 * out its amounts, level and lock. Below the name stands either a text or the level bar, switched
 * by showBelow, and the count of upgrade points can run as an animation that later changes have to
 * stop.
 */
#include "features/equipment/bag/InventoryItemController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "ui/widgets/GolfUIUtil.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {

const ComponentClass<InventoryItemController> inventoryItemClass("InventoryItemController");
constexpr Seconds earnedTime = 0.5s;  // how long new cards stand out
constexpr float ballScale = 0.88f;    // of its picture, which it fills to the rim

std::string grouped(int number) { return toText(number, NumberFormat::Thousands); }

bool canBeBought(const std::string& ballId) { return getService<StoreServiceApi>().isBallCurrentlyPurchasable(ballId); }

}

void InventoryItemController::describe(Fields<InventoryItemController>& f) {
    using C = InventoryItemController;
    f("itemButton", &C::itemButton), f("itemBackground", &C::itemBackground), f("rarity", &C::rarity);
    f("itemImage", &C::itemImage), f("itemField", &C::itemField), f("bottomLabel", &C::bottomLabel);
    f("clubShadow", &C::clubShadow), f("lockedSceneNode", &C::lockedSceneNode), f("selectedImage", &C::selectedImage);
    f("levelShield", &C::levelShield), f("levelField", &C::levelField), f("glowArrow", &C::glowArrow);
    f("levelBarContainer", &C::levelBarContainer), f("upgradeBarFill", &C::upgradeBarFill);
    f("progressField", &C::progressField), f("buyButton", &C::buyButton), f("canvasGroup", &C::canvasGroup);
    // These parts may be missing from a card, so the code tests them before use.
    f.optional("clubTypeButton", &C::clubTypeButton), f.optional("clubTypeGround", &C::clubTypeGround);
    f.optional("detailsField", &C::detailsField);
}

void InventoryItemController::created() {
    itemButton->onClick.subscribe(this, [this] {
        // Calls a copy, because setAction during the call replaces the member, which would
        // otherwise destroy the function while it runs. An empty action does nothing.
        if (const Action now = action) now(*this);  // it may fill the card anew
    });
    if (clubTypeButton)
        clubTypeButton->onClick.subscribe(this, [this] {
            if (const Action now = clubTypeAction) now(*this);
        });
}

// --- what it is

// Clears everything that the card showed before.
void InventoryItemController::begin(CardType cardType, const std::string& name) {
    ownedClub = nullptr, ownedBall = nullptr, ownedPin = nullptr, club = nullptr, ball = nullptr;
    // Stops a count that is still running, or it would go on writing the former club's points into
    // progressField. The actions and the selected mark are not cleared here; callers set them.
    count.kill();
    node().setActive(true);
    setVisibility(true);
    const RarityPaint paint = paintOf(cardType);
    itemBackground->secondColor = paint.lower;
    itemBackground->setColor(paint.upper);
    itemBackground->changed();
    rarity->show(cardType);
    itemField->setText(name);
    // Undoes the smaller scale that a ball may have left on the picture.
    itemImage->node().setLocalScale(Vec3(1));
    clubShadow->setActive(false);
    levelShield->node().setActive(false);
    buyButton->setActive(false);
    // Balls and pins stay this way; the overload for clubs locks the card again until an owned
    // club is set.
    setOwned(true);
}

void InventoryItemController::setProgressionItem(const std::shared_ptr<BallProgressionItem>& newBall,
                                                 bool displayShadow, bool isInventory) {
    // No definition switches the whole card off; begin switches it on again with the next item.
    if (!newBall) return node().setActive(false);
    begin(newBall->cardType, newBall->getName());
    ball = newBall;
    (void)GolfUIUtil::loadBallImageSetDefaultOnFail(ball->ballId, itemImage.get());
    itemImage->node().setLocalScale(Vec3(ballScale));
    clubShadow->setActive(displayShadow);
    // Outside the inventory the card shows the ball alone, without amount or buy button.
    if (!isInventory) return showBelow(Below::Nothing);
    // Stands for a ball the player does not have. setInventoryData replaces the amount and decides
    // anew about the buy button.
    showQuantity(0, ball->refillType);
    buyButton->setActive(ball->refillType != RefillType::unlimited && canBeBought(ball->ballId));
}

void InventoryItemController::setProgressionItem(const std::shared_ptr<ClubProgressionItem>& newClub) {
    if (!newClub) return node().setActive(false);
    begin(newClub->cardType, newClub->getName());
    club = newClub;
    itemImage->setResourceImageDefaultOnFail("Images/clubs/" + club->clubId);
    // A club that is not owned tells the tour where it is found; the level bar or the starter
    // label takes this place later.
    showAmount(translate("common", "label.tour", {{"value", std::to_string(club->metadata.foundInTour)}}));
    setOwned(false);
}

void InventoryItemController::setProgressionItem(const std::shared_ptr<PinProgressionItem>& pin) {
    if (!pin) return node().setActive(false);
    begin(pin->cardType, pin->getName());
    GolfUIUtil::showPinImage(*pin, *itemImage);
    showAmount("0");
}

void InventoryItemController::setProgressionItem(SpecialPin specialPin) {
    begin(CardType::epic, translate("pins", "special." + inLowerCase(enumText(specialPin))));
    itemImage->setResourceImageDefaultOnFail(PinServiceApi::getSpecialPinPath(specialPin));
    showAmount("0");
}

// --- what the player has of it

void InventoryItemController::setInventoryData(const OwnedBall& owned) {
    // Stored even when null, so that the card does not keep an earlier ball. The 0 and the buy
    // button from setProgressionItem then stay.
    ownedBall = owned;
    if (!owned) return;
    // Without a definition the ball counts as refillable, so its quantity is shown as a number.
    const RefillType refill = owned->config ? owned->config->refillType : RefillType::refillable;
    showQuantity(owned->quantity, refill);
    // The button is for a ball that has run out: a quantity of 0 can bring it up, 1 hides it, and
    // an unlimited ball never has it.
    buyButton->setActive(refill != RefillType::unlimited && owned->quantity < 1 && canBeBought(owned->ballId));
}

void InventoryItemController::setInventoryData(const OwnedClub& owned, bool resultOfUpgrade) {
    // Has to be stored before setUpgradePoints, which looks up the next level through it.
    ownedClub = owned;
    if (!owned) return;
    setOwned(true);
    // Clubs that cannot be upgraded by type get a label in place of the level, without shield or
    // bar.
    if (!owned->isUpgradeableType()) return showAmount(translate("inventory", "club.starter"));
    const auto& rules = getService<InventoryServiceApi>();
    // The shield stands out only if the player can also afford the upgrade, while the bar below
    // asks just whether a further level is open.
    showLevel(owned->level, rules.isInventoryClubUpgradeableAndAffordable(*owned));
    if (rules.isInventoryClubUpgradeable(*owned))
        setUpgradePoints(owned->upgradePoints, 0, resultOfUpgrade);
    else
        setMaxLevelClub(0);
}

void InventoryItemController::setInventoryData(const OwnedPin& owned) {
    // Unlike balls and clubs, a pin without an entry or a definition takes the card away.
    if (!owned || !owned->config) return node().setActive(false);
    ownedPin = owned;
    showQuantity(owned->quantity, owned->config->refillType);
}

void InventoryItemController::setInventoryData(SpecialPin, const OwnedPin& owned) {
    ownedPin = owned;
    // A special pin is counted like a refillable one; without an entry the "0" from
    // setProgressionItem stays.
    if (owned) showQuantity(owned->quantity, RefillType::refillable);
}

void InventoryItemController::showPin(const OwnedPin& pin) {
    if (!pin) return node().setActive(false);
    // A special pin is described by its type and does not need config; other pins go by config,
    // and without one the card is switched off.
    if (pin->specialPinType) {
        setProgressionItem(*pin->specialPinType);
        setInventoryData(*pin->specialPinType, pin);
    } else {
        setProgressionItem(pin->config);
        setInventoryData(pin);
    }
}

void InventoryItemController::refreshInventoryAmount() {
    // Works for cards that show a ball; others are left as they are.
    if (!ball) return;
    ownedBall = getService<InventoryServiceApi>().getUserInventoryBall(player(), ball->ballId);
    showQuantity(ownedBall ? ownedBall->quantity : 0, ball->refillType);
}

void InventoryItemController::setOwned(bool isOwned) {
    lockedSceneNode->setActive(!isOwned);
    if (itemImage->image) itemImage->image->setGreyed(!isOwned);
}

// --- below its name

void InventoryItemController::showBelow(Below what) {
    // The text and the level bar are never on together, and Below::Nothing hides both.
    bottomLabel->node().setActive(what == Below::Amount);
    levelBarContainer->setActive(what == Below::Level);
}

void InventoryItemController::hideBottomUI() { showBelow(Below::Nothing); }

void InventoryItemController::showAmount(const std::string& text) {
    bottomLabel->setText(text);
    showBelow(Below::Amount);
}

void InventoryItemController::showQuantity(int quantity, RefillType refill) {
    // For an unlimited item the quantity does not matter.
    showAmount(refill == RefillType::unlimited ? translate("inventory", "unlimited")
                                               : toBigRounded(quantity, NumberFormat::Thousands));
}

void InventoryItemController::showLevel(int level, bool canRise) {
    levelShield->node().setActive(true);
    levelShield->setColor(canRise ? Palette::brass : Palette::pine);
    levelField->setColor(canRise ? Palette::ink : Palette::cream);
    levelField->setText(grouped(level));
    glowArrow->setActive(canRise);
    showBelow(Below::Level);
}

void InventoryItemController::setUpgradePoints(int upgradePoints, float animLength, bool resultOfUpgrade) {
    // The next level is held weakly, so it is locked for use. A club without a definition or a
    // next level is shown as fully upgraded.
    const auto next = ownedClub && ownedClub->config ? ownedClub->config->nextLevelClubProgressionItem.lock() : nullptr;
    if (!next) return setMaxLevelClub(animLength);
    // With 30 points of 40 the bar is at 0.75. With 50 of 40 it stops at 1, while the text still
    // says 50/40. The lower bound of 1 avoids a division by zero.
    const float share = std::clamp(float(upgradePoints) / float(std::max(next->instances, 1)), 0.0f, 1.0f);
    const std::string needed = "/" + grouped(next->instances);
    count.kill();
    // Either argument asks for movement. After an upgrade without a length of its own, the count
    // takes earnedTime.
    if (animLength > 0 || resultOfUpgrade) {
        upgradeBarFill->setShare(share);
        // Counts from the number shown last, into a text such as "{0}/40".
        count = UIUtil::tweenBetweenValues(currentUpgradePointsDisplayed, upgradePoints,
                                           animLength > 0 ? Seconds(animLength) : earnedTime, *progressField,
                                           "{0}" + needed);
    } else {
        upgradeBarFill->setShareAtOnce(share);
        progressField->setText(grouped(upgradePoints) + needed);
    }
    // Not cleared by begin, so a card that is filled again after an upgrade can count on from its
    // former number.
    currentUpgradePointsDisplayed = upgradePoints;
}

void InventoryItemController::setMaxLevelClub(float animLength) {
    // A running count would write over the text that follows.
    count.kill();
    progressField->setText(translate("inventory", "club.max-level"));
    if (animLength > 0)
        upgradeBarFill->setShare(1);
    else
        upgradeBarFill->setShareAtOnce(1);
}

void InventoryItemController::animateProgressField() {
    // Ends an earlier pulse, so that two do not set the colour in turn. The field comes to rest in
    // ink.
    pulse.kill();
    pulse = tween(this, Palette::darkBrass, Palette::ink, earnedTime, [this](Color color) {
                progressField->setColor(color);
            }).onRealTime();
}

// --- around it

void InventoryItemController::setSelected(bool isSelected) { selectedImage->setActive(isSelected); }
bool InventoryItemController::isSelected() const { return selectedImage->isActive(); }

void InventoryItemController::setInTheBag(bool isInTheBag) {
    // A card without the type button has nothing to show here.
    if (!clubTypeButton) return;
    clubTypeButton->node().setActive(isInTheBag);
    // Needs the club from setProgressionItem, so this is to be called after it.
    if (detailsField && club) detailsField->setText(club->getClubTypeName());
}

void InventoryItemController::setClubTypeSelected(bool isSelected) {
    if (clubTypeGround) clubTypeGround->setColor(isSelected ? Palette::cream : Palette::ink.withAlpha(0.55f));
    if (detailsField) detailsField->setColor(isSelected ? Palette::ink : Palette::cream);
}

// Works through the canvas group and leaves the node active. Raycasts go off too, so that an
// unseen card takes no taps; begin makes the card visible again.
void InventoryItemController::setVisibility(bool isVisible) {
    canvasGroup->setAlpha(isVisible ? 1 : 0);
    canvasGroup->blocksRaycasts = isVisible;
}

void InventoryItemController::setAction(Action newAction) { action = std::move(newAction); }
void InventoryItemController::setClubTypeAction(Action newAction) { clubTypeAction = std::move(newAction); }

}
