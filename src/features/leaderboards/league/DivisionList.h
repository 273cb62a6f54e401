#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"
#include "ui/views/UIView.h"

namespace Game {

struct DivisionItemData {
    LeagueDivisionDefn division;
    bool isUserRow = false;  // the player is in it
};

class DivisionItem : public ListRow<DivisionItemData> {
public:
    static void describe(Fields<DivisionItem>& f);

private:
    void show(const DivisionItemData& row) override;
    Ref<Face> highlight;
    Ref<Label> divisionNameLabel, rewardPercentLabel;
    Ref<WebImage> divisionImage;
    Ref<ProfilePicController> profilePic;
};

// The ladder of all divisions, the highest on top. It opens at the player's own. At the end of a league the player's
// picture first stands in the old division, and moves to the new one from there.
class DivisionListController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<DivisionListController>& f);

private:
    void showPlayerIn(std::optional<int> divisionId);
    void openAtPlayer();
    void move();
    const ListViewItemData* rowOf(std::optional<int> divisionId) const;

    std::optional<int> divisionBefore, ownDivision;
    Ref<ListOf<DivisionItem>> list;
    Ref<Element> climber;
    Ref<ProfilePicController> climberPicture;
};

}
