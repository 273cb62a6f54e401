#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "ui/lists/ListViewController.h"

namespace Game {

enum class ClubPointSortTypes { currentSeason, allTime };  // whose points a club's profile shows

// A club in a list: with its summary, or by its id, for which the row asks itself. Or the line between two groups.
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
    std::optional<int> participatingMembers;  // in place of how many there are
    std::optional<int> guildPoints;           // in place of those of its summary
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
    int request = 0;  // an answer for another club comes too late

    Ref<Label> nameField, membersField, dateField, pointsField, divisionField, rankField;
    Ref<Graphic> ground;
    Ref<Node> rankBox, upArrow, downArrow, pointsIcon;
    Ref<Picture> flagImage;
    Ref<ClubPicController> clubPic;
    Ref<Button> button;
    Event<> onHideLastDivisionColumn, onHideClubPointsSprite;
};

// The line between those who go on and those who do not.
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
    // At once, to the last row of which this is true; to the start without one.
    void jumpTo(const std::function<bool(const ClubOverviewItemData&)>& isWanted);
    static void describe(Fields<ClubOverviewList>& f) { f.inherit<ListViewControllerBase>(); }

private:
    Data clubOverviewItemDataList;
};

// The flag of a club's place on a picture, which hides without one.
void showClubFlag(Picture& picture, const std::string& location);

}
