#pragma once
#include "features/equipment/ClubWindows.h"
#include "models/Inventory.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/TabPages.h"

namespace Game {

class BagInventoryClubController;

// The player's bag, with a tab each for clubs, balls and pins. During a round it opens above the course.
class BagInventoryScreenController : public MenuScreen, public BagInventoryApi {
public:
    void leave();  // home, or back to the round
    void dismiss() override;
    Promise<> onBackButton() override;

    void handleClubScrollRectPos(float scrollPos) override;
    void handleToggleClubInfo(const std::string& clubId, bool open) override;
    void handleClubSelect(const std::set<std::string>& selectedClubIds) override;
    void handleClubUpgrade(const std::shared_ptr<InventoryClub>& updatedInventoryClub) override;

    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    static void describe(Fields<BagInventoryScreenController>& f);

private:
    void handleTabSelected(int index);
    void updateTabs();

    bool isInRound = false;
    bool disableInteraction = false;
    Ref<ToggleGroup> tabGroup;
    Ref<BagInventoryClubController> clubView;
};

}
