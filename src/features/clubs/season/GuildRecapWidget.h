#pragma once
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// A member, and what they have earned since the player was here last.
class ClubRecapPlayerActivityListItem : public Component {
public:
    void Setup(const std::string& userId, std::int64_t points);
    static void describe(Fields<ClubRecapPlayerActivityListItem>& f);

private:
    Ref<Label> nameField, pointsField;
    Ref<ProfilePicController> profilePic;
};

// What has happened in the club since the player was here last.
class GuildRecapWidget : public Component {
public:
    void setData(const GuildSnapshot& snapshot, const GuildInfo& club, const GuildInfo::GuildSeasonInstance& season,
                 const GuildSeasonConfig& config, const ClubOverviewItemData::ClickAction& rowAction);
    static void describe(Fields<GuildRecapWidget>& f);

private:
    void showClubs(const std::vector<GuildSeasonCohort::LeaderboardEntry>& entries);
    Ref<Label> seasonNameLabel, seasonDivisionLabel, scrollViewTitleLabel;
    Ref<Node> emptyRankingActivity, noRecentActivity;
    Ref<ClubOverviewList> clubRanksList;
    std::vector<Ref<ClubRecapPlayerActivityListItem>> clubRecapPlayerActivityItems;
    std::string ownClub, seasonId;
    ClubOverviewItemData::ClickAction rowAction;
};

}
