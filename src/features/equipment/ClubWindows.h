#pragma once
#include <functional>
#include <set>

#include "models/Inventory.h"
#include "models/StoreItemDefn.h"
#include "ui/views/Window.h"

// What the windows of clubs open with, and the bag itself.
namespace Game {

// A club, beside the one of its type that is in play.
struct ClubInfoLoadData {
    // Any level of it will do.
    std::shared_ptr<ClubProgressionItem> clubProgressionItem;
    std::function<void()> inventoryUpdatedCB{};      // called when it was put into the bag
    std::string whereUpgraded = "Bag";               // for analytics
    std::shared_ptr<Inventory> overrideInventory{};  // another player's, or that of a replay
    bool disableInteraction = false;                 // only to look at
};
inline constexpr Window<ClubInfoLoadData> clubInfoModal{"Blueprints/Modals/ClubInfo/ClubInfoModal"};

// The store's offer of the day.
struct ClubUpgradeLoadData {
    std::shared_ptr<StoreItemDefn> storeItemDefn;  // a DailyClubStoreItemDefn
};
inline constexpr Window<ClubUpgradeLoadData> clubUpgradeModal{"Blueprints/Modals/ClubInfo/ClubUpgradeModal"};

// The bag, between matches and on a hole.
struct BagInventoryLoadData {
    std::shared_ptr<Inventory> overrideInventory{};
    bool disableInteraction = false;
};
inline constexpr Window<OrNone<BagInventoryLoadData>> bagInventoryScreen{
    "Blueprints/Screens/BagInventory/BagInventoryScreen", LayerType::Screen};
inline constexpr Window<OrNone<BagInventoryLoadData>> bagInventoryInGame{
    "Blueprints/Screens/BagInventory/BagInventoryInGame"};

// The bag's screen as a replay uses it, to do in it what the player did.
class BagInventoryApi {
public:
    virtual ~BagInventoryApi() = default;
    virtual void handleClubScrollRectPos(float scrollPos) = 0;
    virtual void handleToggleClubInfo(const std::string& clubId, bool open) = 0;
    virtual void handleClubSelect(const std::set<std::string>& selectedClubIds) = 0;
    virtual void handleClubUpgrade(const std::shared_ptr<InventoryClub>& updatedInventoryClub) = 0;
};

}
