#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Look.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/collection/RarityDots.h"

namespace Game {

// The card that shows a club, a ball or a pin, the same one everywhere: Components/InventoryItem.
//
//     card->setProgressionItem(club->config);      // what it is
//     card->setInventoryData(club);                // what the player has of it; left out if they have none
//     card->setSelected(isInTheBag);
//     card->setAction([this](auto& card) { open(*card.clubProgressionItem()); });
//
// Lists use their cards again: make all of these calls each time, with what the player has now.
class InventoryItemController : public Component {
public:
    using Action = std::function<void(InventoryItemController&)>;

    // --- the thing itself. Without one the card is hidden.
    void setProgressionItem(const std::shared_ptr<BallProgressionItem>& ball, bool displayShadow = false,
                            bool isInventory = true);  // false: without a number below it
    // Shows the item in grey, as one that the player does not own.
    void setProgressionItem(const std::shared_ptr<ClubProgressionItem>& club);
    void setProgressionItem(const std::shared_ptr<PinProgressionItem>& pin);
    void setProgressionItem(SpecialPin specialPin);

    // --- what the player has of it. None changes nothing, but a pin that is gone from the game hides the card.
    void setInventoryData(const OwnedBall& ball);
    void setInventoryData(const OwnedClub& club, bool resultOfUpgrade = false);
    void setInventoryData(const OwnedPin& pin);
    void setInventoryData(SpecialPin specialPin, const OwnedPin& pin);
    void showPin(const OwnedPin& pin);  // both at once, for any kind of pin. None hides the card.
    void refreshInventoryAmount();      // of the ball that it shows

    // --- the way to a club's next level
    void setUpgradePoints(int upgradePoints, float animLength, bool resultOfUpgrade);
    void setMaxLevelClub(float animLength);
    void animateProgressField();  // cards have come

    // --- around it
    void setSelected(bool isSelected);
    bool isSelected() const;
    void setInTheBag(bool isInTheBag);  // its type stands below it, and can be tapped
    void setClubTypeSelected(bool isSelected);
    void setVisibility(bool isVisible);  // unseen it keeps its place and lets touches through
    void hideBottomUI();
    void setAction(Action action);  // what a tap does, in place of the last one
    void setClubTypeAction(Action action);

    const OwnedClub& inventoryClub() const { return ownedClub; }
    const OwnedBall& inventoryBall() const { return ownedBall; }
    const OwnedPin& inventoryPin() const { return ownedPin; }
    const std::shared_ptr<ClubProgressionItem>& clubProgressionItem() const { return club; }
    const std::shared_ptr<BallProgressionItem>& ballProgressionItem() const { return ball; }
    int getUpgradePoints() const { return ownedClub ? ownedClub->upgradePoints : 0; }

    void created() override;
    static void describe(Fields<InventoryItemController>& f);

private:
    enum class Below { Nothing, Amount, Level };  // what stands below the name
    void begin(CardType rarity, const std::string& name);
    void showBelow(Below what);
    void showAmount(const std::string& text);
    void showQuantity(int quantity, RefillType refill);
    void showLevel(int level, bool canRise);
    void setOwned(bool isOwned);

    OwnedClub ownedClub;
    OwnedBall ownedBall;
    OwnedPin ownedPin;
    std::shared_ptr<ClubProgressionItem> club;
    std::shared_ptr<BallProgressionItem> ball;
    int currentUpgradePointsDisplayed = 0;
    Tween count, pulse;
    Action action, clubTypeAction;

    Ref<Button> itemButton, clubTypeButton;
    Ref<Face> itemBackground, levelShield, clubTypeGround;
    Ref<RarityDots> rarity;
    Ref<WebImage> itemImage;
    Ref<Label> itemField, bottomLabel, progressField, levelField, detailsField;
    Ref<Node> clubShadow, lockedSceneNode, levelBarContainer, selectedImage, glowArrow, buyButton;
    Ref<BarLook> upgradeBarFill;
    Ref<CanvasGroup> canvasGroup;
};

}
