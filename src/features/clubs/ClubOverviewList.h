#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "ui/lists/ListViewController.h"

namespace Game {

enum class ClubPointSortTypes { currentSeason, allTime };  // which points a club's profile shows

// A row of the list: a club, by its summary or by an id with which the row fetches that; or a line between two groups.
struct ClubOverviewItemData : ListViewItemData {
    using ClickAction =
        std::function<void(const GuildSummary& club, ClubPointSortTypes sortType, const std::string& seasonId)>;
    explicit ClubOverviewItemData(std::string templateName = "ClubRowItem")
        : ListViewItemData(std::move(templateName)) {}

    std::string guildId;
    std::optional<GuildSummary> guildSummary;
    bool isOddRow = false;
    std::optional<bool> rankMovement;  // up, down, or neither
    std::optional<int> rank;
    bool showRankOrdinal = false;
    bool isUserGuild = false, isSelectedGuild = false;
    bool showLastDivisionColumn = true, showClubPointsIcon = true;
    std::optional<int> participatingMembers;  // in place of the number of members
    std::optional<int> guildPoints;           // in place of the summary's points
    bool isDividerRow = false, dividerUpDir = true;
    std::string dividerTitle, dividerPoints;
    ClickAction onClickAction;
    std::string seasonId;
    ClubPointSortTypes clubPointSortType = ClubPointSortTypes::allTime;
};

class ClubOverviewItem : public ListViewItem<ClubOverviewItemData> {
public:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void Cleanup() override;
    void onRowClicked();
    static void describe(Fields<ClubOverviewItem>& f);

private:
    void showFetching();
    void fill();
    std::optional<GuildSummary> guildSummary;
    int request = 0;  // counts up; an answer for another club is ignored

    Ref<Label> nameField, membersField, dateField, pointsField, divisionField, rankField;
    Ref<Graphic> ground;
    Ref<Node> rankBox, upArrow, downArrow, pointsIcon;
    Ref<Picture> flagImage;
    Ref<ClubPicController> clubPic;
    Ref<Button> button;
    Event<> onHideLastDivisionColumn, onHideClubPointsSprite;
};

// The line between clubs that go on to the next stage and those that do not.
class ClubOverviewDividerItem : public Component {
public:
    Color upColor = Palette::lightBrass, downColor = Palette::cream;
    void setData(const std::string& pointsText, const std::string& divisionText, bool up);
    static void describe(Fields<ClubOverviewDividerItem>& f);

private:
    Ref<Label> pointsField, divisionField;
    std::vector<Ref<Graphic>> arrows;
};

class ClubOverviewList : public ListViewController<ClubOverviewItemData, ClubOverviewItem> {
public:
    using Row = std::shared_ptr<ClubOverviewItemData>;
    using Base = ListViewController<ClubOverviewItemData, ClubOverviewItem>;
    void Add(Row row) { clubOverviewItemDataList.push_back(std::move(row)); }
    void Insert(int index, Row row) {
        clubOverviewItemDataList.insert(clubOverviewItemDataList.begin() + index, std::move(row));
    }
    void Clear() { clubOverviewItemDataList.clear(); }
    Row& operator[](int index) { return clubOverviewItemDataList.at(std::size_t(index)); }
    int Count() const { return int(clubOverviewItemDataList.size()); }
    const Data& rows() const { return clubOverviewItemDataList; }
    void setData(Data rows) { clubOverviewItemDataList = std::move(rows), setData(); }
    void setData() { Base::setData(clubOverviewItemDataList, false, true); }  // shows what was added
    // Jumps at once to the last row for which this is true, or to the start without such a row.
    void jumpTo(const std::function<bool(const ClubOverviewItemData&)>& isWanted);
    static void describe(Fields<ClubOverviewList>& f) { f.inherit<ListViewControllerBase>(); }

private:
    Data clubOverviewItemDataList;
};

// Shows the flag of a club's location on a picture, which hides when there is none.
void showClubFlag(Picture& picture, const std::string& location);

}
