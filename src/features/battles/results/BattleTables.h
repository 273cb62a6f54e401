#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Picture.h"
#include "features/battles/BattleMatchEvents.h"
#include "features/battles/BattleServiceApi.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/social/PlayerRow.h"
#include "ui/lists/ListViewController.h"
#include "ui/lists/ScrollToUserInList.h"

namespace Game {

// A row of a stage's table: a player, or the line below the last one who goes through.
struct BattleStandingsItemData final : ListViewItemData {
    using ListViewItemData::ListViewItemData;
    BattleStageLeaderboard::Row row;
    bool isUserRow = false;
    bool advanced = false, lastStage = false, stageComplete = false;
};

// A word and a sign tell who goes through and who does not, as soon as it is certain.
class BattleStandingsItem final : public PlayerRow<BattleStandingsItemData> {
public:
    static void describe(Fields<BattleStandingsItem>& f);

private:
    void UpdateImmediateData() override;

    Ref<Face> userRow;  // the row's ground; the line has none of these
    Ref<Label> rankField, resultField, scoreField;
    Ref<Picture> resultSign;
};
using BattleStandingsList = ListViewController<BattleStandingsItemData, BattleStandingsItem>;

// The table of a stage. It opens at the player's own row. When its figures change, it stays where it was.
class BattleStageTable final : public Component {
public:
    struct Stage {
        int index = 0;
        bool isLast = false, isComplete = false;
    };
    void show(const BattleStageLeaderboard& table, const Stage& stage);
    void clear();  // says that there is no table

    void created() override;
    static void describe(Fields<BattleStageTable>& f);

private:
    std::optional<int> positioned;  // the stage that was opened at the player's row
    Ref<BattleStandingsList> list;
    Ref<ScrollView> scrollRect;
    Ref<CanvasGroup> scrollGroup;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<Node> noPlayerDataText;
};

// How the clubs stand in a stage, the player's own among them. Each stage is asked for once, after a failure again.
class BattleClubTable final : public Component {
public:
    void show(const std::string& battleId, int stageIndex);
    const BattleGuildLeaderboardResult* known(int stageIndex) const;  // or none
    static void describe(Fields<BattleClubTable>& f);

private:
    void fill(const BattleGuildLeaderboardResult& clubs);

    std::map<int, BattleGuildLeaderboardResult> stageGuildLeaderboards;
    int shownStage = 0;
    Ref<ClubOverviewList> clubs;
    Ref<Node> noClubDataText, fetchingClubs;
};

}
