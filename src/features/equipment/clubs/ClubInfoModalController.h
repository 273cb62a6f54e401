#pragma once
#include "features/equipment/ClubWindows.h"
#include "features/equipment/clubs/InventoryItemPreviewController.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A club from the bag: beside the one of its type that is in play, to be put there in its place; or that one alone.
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
    std::vector<Ref<Label>> labelContainer;  // the figures' names, in the order of the attributes
};

}
