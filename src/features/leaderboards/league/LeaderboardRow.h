/*
 * Describes what one list of standings can hold, and the two kinds of rows that draw it.
 * LeaderboardItemData carries either a league entry, a trophy entry or a zone, and its template
 * name selects the matching row. Both rows share the base LeaderboardItem, which lets players and
 * dividing lines stand in the same list. They do their drawing in UpdateImmediateData, so the
 * later update step only reports that it is complete.
 */
#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ScrollToUserInList.h"

namespace Game {

enum class ZoneType { PROMOTION, RELEGATION };

// A row of any standings: a place in a league or on the board of trophies, or the line where a zone begins.
class LeaderboardItemData final : public ListViewItemData, public IScrollToUserItem {
public:
    // A league entry does not set the rank, which stays 0 until the code that builds the list
    // assigns it; the trophy entry below brings its own.
    explicit LeaderboardItemData(const LeagueLeaderboardEntry& entry) : LeaderboardItemData("LeaderboardRow") {
        leagueLeaderboardEntry = entry;
    }
    explicit LeaderboardItemData(const LeaderboardEntry& entry) : LeaderboardItemData("LeaderboardRow") {
        leaderboardEntry = entry;
        rank = entry.rank;
    }
    // A dividing line has no entry of either kind, so userId must not be called on it.
    explicit LeaderboardItemData(ZoneType zone) : LeaderboardItemData("GroupDividerRow") { zoneType = zone; }
    explicit LeaderboardItemData(const char* templateName) : ListViewItemData(templateName) {}

    std::optional<LeagueLeaderboardEntry> leagueLeaderboardEntry;
    std::optional<LeaderboardEntry> leaderboardEntry;
    std::optional<ZoneType> zoneType;
    int rank = 0;  // from 1
    bool isUserRow = false;
    std::optional<BagType> bagTypeReward;  // that this place wins

    // Needs one of the two entries; the league entry goes first. The reference points into this
    // object and lives no longer than it does.
    const std::string& userId() const {
        return leagueLeaderboardEntry ? leagueLeaderboardEntry->userId : leaderboardEntry->userId;
    }
    void setAllowDisplay(bool isAllowed) override;
    bool getAllowDisplay() const override { return allowDisplay; }

private:
    // Kept here and not in the row, because rows are cleaned up and reused while the data stays.
    bool allowDisplay = true;
};

class LeaderboardItem : public ListViewItem<LeaderboardItemData> {};
using LeaderboardList = ListViewController<LeaderboardItemData, LeaderboardItem>;

class LeaderboardRow : public LeaderboardItem {
public:
    // For the copy of a row that travels to its new place.
    void setRank(int rank);
    // Changes only the text on the row; the rank in the data remains as it is.
    void countRank(int from, int to);
    void Cleanup() override;
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    static void describe(Fields<LeaderboardRow>& f);

private:
    void showPlayer(const SocialUserInfo& player);
    int request = 0;  // a late answer for the player shown before is dropped

    Ref<CanvasGroup> canvasGroup;
    Ref<Face> ground;
    Ref<Label> rankField, userNameField, prizeField;
    Ref<Node> coinSign, trophySign;
    Ref<ProfilePicController> profilePic;
    Ref<WebImage> prizeImage;
};

class LeaderGroupDividerRow : public LeaderboardItem {
public:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    static void describe(Fields<LeaderGroupDividerRow>& f);

private:
    Ref<Label> titleField;
    // Raised on each fill, one or the other, after the title has been set.
    Event<> onPromotion, onRelegation;
};

}
