#pragma once
#include "features/equipment/ClubWindows.h"
#include "features/equipment/bag/InventoryList.h"
#include "ui/views/UIView.h"

namespace Game {

// The bag's clubs: the one of each type that is in play, and below them all others by type. What the player does here
// is told by GearChangeEvents.h; a replay does it again through the handlers.
class BagInventoryClubController : public UIView {
public:
    void updateClubView();       // which clubs there are, and where
    void updateClubInventory();  // after the player has put another one into the bag
    ViewPromise openClubInfo(const std::string& clubId);

    void handleScrollRectPos(float position);
    void handleClubInfoToggle(const std::string& clubId, bool open);
    void handleClubSelect(const std::set<std::string>& selectedClubIds);
    void handleClubUpgrade(const OwnedClub& updatedInventoryClub);

    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<BagInventoryClubController>& f);

private:
    Inventory& activeInventory() const;
    std::shared_ptr<ClubProgressionItem> clubOf(const std::string& clubId) const;  // at the player's level
    void fillCard(InventoryItemController& card, const std::string& clubId);
    void bringForward(ClubType type);
    void takeUpdated(const std::vector<OwnedClub>& clubs);
    template <class F>
    void withClubInfo(F call);  // once it is there

    BagInventoryLoadData shown;
    std::vector<ClubType> orderedClubTypes;  // of the sections
    ClubType currentSelectedClubType = ClubType::Driver;
    std::optional<ViewPromise> openInfo;  // that a replay has opened
    Ref<InventoryList> clubs;
    Ref<ScrollView> scrollRect;
};

}
