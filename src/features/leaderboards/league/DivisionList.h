#pragma once
#include "engine/interface/Face.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "features/store/PrizeRow.h"
#include "ui/lists/ListRow.h"
#include "ui/views/AwaitedScreen.h"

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

// The ladder of all divisions, the highest on top. It opens at the player's own.
class DivisionListController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<DivisionListController>& f);

private:
    void scrollTo(const ListViewItemData& row);
    Ref<ListOf<DivisionItem>> list;
};

struct LeagueEndResultsLoadData : AwaitedLoadData {
    LeagueUserData::Entry previousLeagueEntry;
    int newDivisionId = 1;
    OpenMysteryRewardsLoadData prizes{};
};

// The player has moved to another division: which one, and what it brings.
class LeagueEndResultsModalController : public AwaitedScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginShow() override;
    static void describe(Fields<LeagueEndResultsModalController>& f);

private:
    LeagueUserData::Entry endedLeague;
    int climb = 0;
    Ref<PrizeRow> prizes;
    Ref<Label> leagueResultsTitleLabel, divisionNameLabel, rewardPercentLabel;
    Ref<WebImage> divisionImage;
    Ref<ProfilePicController> profilePic;
};

}
