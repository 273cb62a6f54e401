#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "features/battles/BattleServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"

namespace Game {

struct BattleWallOfFameListItemData final : ListViewItemData {
    BattleWallOfFameListItemData() : ListViewItemData("BattleVIPWallOfFameRow") {}
    BattleWallOfFameEntry entry;
    int rank = 0;  // from 1
    bool useHighlight = false;
};

// Somebody who did well in a battle with featured players. A tap shows more, in the details beside the list.
class BattleWallOfFameListItem final : public ListViewItem<BattleWallOfFameListItemData> {
public:
    void onMoreInfo();
    static void describe(Fields<BattleWallOfFameListItem>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override;
    Ref<Face> highlight;
    Ref<Label> rank, username, points, date;
    Ref<ProfilePicController> profilePicController;
};

class BattleWallOfFameList final : public ListViewController<BattleWallOfFameListItemData, BattleWallOfFameListItem> {
public:
    Event<const BattleWallOfFameEntry&> onMoreInfo;
    // Shows the entries in the order of the server. `isMarked` chooses the rows that stand out.
    void show(const std::vector<BattleWallOfFameEntry>& entries,
              const std::function<bool(const BattleWallOfFameEntry&)>& isMarked);
    static void describe(Fields<BattleWallOfFameList>& f) { f.inherit<ListViewControllerBase>(); }
};

// One entry, with all that is known of it.
class BattleWallOfFamePlayerInfo final : public Component {
public:
    void setData(const BattleWallOfFameEntry& entry);
    void close();
    static void describe(Fields<BattleWallOfFamePlayerInfo>& f);

private:
    Ref<ProfilePicController> profilePicController;
    Ref<Label> username, playersDefeated, totalPlayers, division, date;
    Ref<WebImage> divisionImage, ballImage;
    int request = 0;  // an answer to an older one is ignored
};

}
