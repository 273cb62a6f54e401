#pragma once
#include "features/equipment/bag/InventoryItemController.h"
#include "features/equipment/clubs/ClubInfoRow.h"

namespace Game {

// A column of the club windows: a club's card, its figures, and what can be done with it. It runs the upgrade.
class InventoryItemPreviewController : public Component {
public:
    static constexpr Seconds barAnimOffset = 0.25s;  // from one figure that grows to the next

    void load(ClubPreviewData data);
    void refreshUI();
    void refreshColors();  // the club beside it has changed
    void onUpgrade();
    void onSelect();
    void manualDisplayUpdateClub(const OwnedClub& club);  // in a replay: shows an upgrade without making one

    const std::shared_ptr<ClubProgressionItem>& getClubProgressionItem() const { return data.club; }
    std::shared_ptr<ClubProgressionItem> clubAsOwned() const;  // at the player's level
    const std::vector<Ref<ClubInfoRow>>& figures() const { return rows; }

    void destroyed() override { upgradeSequence.kill(); }
    static void describe(Fields<InventoryItemPreviewController>& f);

private:
    void showCard(bool resultOfUpgrade);
    void showButtons(const OwnedClub& owned);
    void showUpgrade();
    std::string detailsOf(const OwnedClub& owned) const;
    OwnedClub owned() const;
    void upgrade(int level);
    void tellAnalytics(const ClubProgressionItem& from, const ClubProgressionItem& to) const;

    Ref<InventoryItemController> inventoryItem;
    std::vector<Ref<ClubInfoRow>> rows;
    Ref<Button> upgradeButton, selectButton;  // the second one may be missing
    Ref<Label> upgradePrice, detailsLabel, levelLabel;
    ClubPreviewData data;
    Sequence upgradeSequence;
};

}
