#pragma once
#include "engine/interface/Label.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/season/ClubTitles.h"
#include "features/social/ProfilePicController.h"
#include "models/RewardGrants.h"
#include "models/User.h"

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

// Shows the result of a season: how the club has done, the player's titles, and what it brings. Without a trophy or a
// banner it shows the club's own logo.
class GuildSeasonCompleteWidget : public Component {
public:
    // The last of the grants is that of the season. The prizes of all of them are collected with it.
    using Grants = std::vector<std::shared_ptr<GuildSeasonRewardGrant>>;
    void setData(const Grants& grants, const GuildSeasonConfig& config, const GuildUserData::SeasonRecord& record,
                 const std::string& logo);
    static void describe(Fields<GuildSeasonCompleteWidget>& f);

private:
    void showPrizes(const Grants& grants, const GuildSeasonConfig& config);
    void showResult(const GuildSeasonConfig& config, const GuildUserData::SeasonRecord& record,
                    const std::string& logo);
    void showBonus(const GuildSeasonConfig& config, GuildSeasonDivision division);
    Ref<Label> prizes;
    Ref<Label> finalResultsSeasonName, trophyName, rewardPosition, bonusPerksLevelLabel, currencyReward, cashBonusLabel;
    Ref<Picture> rewardImage;
    Ref<ClubPicController> clubPic;
    Ref<Node> passiveReward, titlesRow;
    std::vector<Ref<ClubTitleReward>> rewardTitles;
};

// Shows the result of a stage: whether the club goes on, and in which division.
class GuildSeasonStageCompleteWidget : public Component {
public:
    // `division`: none when the club is not in the stage that begins.
    void SetData(const std::string& seasonId, GuildSeasonStage current, GuildSeasonStage previous,
                 std::optional<GuildSeasonDivision> division, bool hasMissed, const GuildSeasonConfig& config,
                 const std::string& logo);
    static void describe(Fields<GuildSeasonStageCompleteWidget>& f);

private:
    Ref<Label> seasonName, seasonSubName, qualified, divisionFront, stageTitle, descriptionText;
    Ref<Picture> trophy;
    Ref<ClubPicController> clubPic;
};

}
