#pragma once
#include <functional>

#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/clubs/GuildInfo.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// A club member with their rank, or the line below the last member who counts.
struct ClubMemberItemData : ListViewItemData {
    using TitleCounts = Map<GuildSeasonTitle, int>;
    explicit ClubMemberItemData(GuildInfo::GuildMember member)
        : ListViewItemData("ClubMemberRow"), memberInfo(std::move(member)) {}
    explicit ClubMemberItemData(std::string dividerText)
        : ListViewItemData("ClubMemberDividerRow"), dividerRowText(std::move(dividerText)) {}

    GuildInfo::GuildMember memberInfo;
    int points = 0, rank = 0;
    bool isLocalPlayer = false, isFormerMember = false;
    bool canChangeRole = false;  // by the player, from this row
    bool showZebraStripe = false;
    std::optional<bool> rankMovement;  // up, down, or neither
    GuildInfo::PointsSpecialization pointsSpecialization{};
    TitleCounts titleCounts;
    std::function<void(const TitleCounts& counts)> openTitles;  // a tap on the titles
    std::string dividerRowText;
    bool isDividerRow() const { return templateName == "ClubMemberDividerRow"; }
};

class ClubMemberRowBase : public ListViewItem<ClubMemberItemData> {
public:
    void UpdateDirtyData() override { OnUpdateComplete(); }
};

class ClubMemberItem : public ClubMemberRowBase {
public:
    void UpdateImmediateData() override;
    void onTitlesBtn();
    void onRoleBtn();
    void onRowClicked();
    static void describe(Fields<ClubMemberItem>& f);

private:
    Ref<Label> userNameField, roleField, classField, pointsField, rankField, titlesField;
    Ref<Graphic> roleImage, ground;
    Ref<Node> upArrow, downArrow, titles, roleButton;
    Ref<ProfilePicController> profilePic;
};

class ClubMemberDividerItem : public ClubMemberRowBase {
public:
    void UpdateImmediateData() override { text->setText(data()->dividerRowText); }
    static void describe(auto& f) { f("text", &ClubMemberDividerItem::text); }

private:
    Ref<Label> text;
};

using ClubMemberList = ListViewController<ClubMemberItemData, ClubMemberRowBase>;

// Members by their points, the best first, and after them former members who left with points; numbered and striped.
using PointsOfMember = std::function<int(const std::string& userId)>;
ClubMemberList::Data rowsOfClub(const GuildInfo& club, const PointsOfMember& pointsOf, bool withFormerMembers,
                                const std::function<void(const ClubMemberItemData::TitleCounts&)>& openTitles);
// Sorts rows by points, the best first; equal ones stay in their order. Numbers them from 1 and stripes them.
void rankMembers(ClubMemberList::Data& rows);
std::string clubPointsText(std::int64_t points);  // in full as long as that is short

}
