#pragma once
#include "features/equipment/ClubWindows.h"
#include "features/equipment/clubs/InventoryItemPreviewController.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The window about a club from the bag. A club that is not in play stands beside the one of its type that is, and can
// take its place.
class ClubInfoModalController : public UIScreen {
public:
    using LoadData = ClubInfoLoadData;

    void handleClubUpgrade(const OwnedClub& updatedInventoryClub);  // in a replay

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void dismiss() override;
    static void describe(Fields<ClubInfoModalController>& f);

private:
    void showAlone(const std::shared_ptr<ClubProgressionItem>& selected);
    void compare(const std::shared_ptr<ClubProgressionItem>& selected);
    void showLabels();
    void select();
    void tellComparison() const;

    LoadData shown;
    bool isComparing = false;
    Ref<Label> title;
    Ref<InventoryItemPreviewController> alone, club1, club2;  // by itself; the one in play, and the other
    Ref<Node> comparison;
    std::vector<Ref<Label>> labelContainer;  // the names of the figures, one beside each row
};

}
