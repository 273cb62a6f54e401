#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/widgets/ClubMemberList.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

// The six titles that single members can win in a season.
namespace Game {

struct SeasonChallengeUser {  // who has a title, or leads
    std::string userId;
    int points = 0;
    Instant dateAchieved{};
    bool isComplete = false;
};
using SeasonChallengeUsers = Map<GuildSeasonTitle, SeasonChallengeUser>;
SeasonChallengeUsers titleUsersOf(const GuildInfo::GuildSeasonInstance& season, Instant seasonEnd);

std::string titleDescription(GuildSeasonTitle title, int requiredPoints);  // -1: most points win it
void showTitlePicture(Picture& picture, GuildSeasonTitle title);

// Stands on a season's card. It shows how many members hold or lead titles, and each of these titles in turn.
class GuildChallengeButtonWidget : public Component {
public:
    void SetData(SeasonChallengeUsers users, bool isOngoing);
    void created() override;
    static void describe(Fields<GuildChallengeButtonWidget>& f);

private:
    void showLeaderFrom(std::size_t first);
    Ref<Label> membersField, membersDescField, challengeLeaderText;
    Ref<Picture> challengeBadgeImage;
    Ref<ProfilePicController> challengeLeaderPic;
    SeasonChallengeUsers titleUsers;
    std::size_t currentTitle = 0;
    int secondsShown = 0;
};

class ClubChallengeRow : public Component {
public:
    std::function<void()> action;  // what a tap does
    void SetData(GuildSeasonTitle title, int requiredPoints, const SeasonChallengeUser* owner, GuildRole role);
    void onRowClicked() {
        if (action) action();
    }
    static void describe(Fields<ClubChallengeRow>& f);

private:
    Ref<Label> rowTitle, topPlayerName, topPlayerRole, pointsField, dateField;
    Ref<Node> checkmark;
    Ref<Picture> challengeImage;
    Ref<ProfilePicController> topPlayerProfilePic;
};

class GuildChallengeRowsWidget : public Component {
public:
    using Action = std::function<void(GuildSeasonTitle title, const std::string& titleHolder)>;
    void setup(const SeasonChallengeUsers& users, const GuildSeasonConfig* config, const GuildInfo& club,
               const Action& action);
    static void describe(auto& f) { f("rows", &GuildChallengeRowsWidget::rows); }

private:
    std::vector<Ref<ClubChallengeRow>> rows;  // in the order of the titles
};

// Lists the club's members by their points for one title.
class ClubChallengeLeaderboardController : public UIScreen {
public:
    struct LoadData {
        GuildSeasonTitle type{};
        GuildInfoPointer guildInfo;
        std::shared_ptr<const GuildSeasonConfig> guildSeasonConfig;
        std::string seasonId;
        std::string titleHolder;  // stands first, whatever their points; may be empty
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ClubChallengeLeaderboardController>& f);

private:
    void showTime();
    ClubMemberList::Data rows() const;
    Ref<Label> title, description, timeRemaining;
    Ref<Picture> challengeIcon;
    Ref<ClubMemberList> clubMemberList;
    LoadData loadData;
};
inline constexpr Window<ClubChallengeLeaderboardController::LoadData> clubChallengeLeaderboard{
    "Blueprints/Screens/CountryClubs/ClubChallengeLeaderboard"};

// The picture of a title, grey until somebody has it.
class ClubTitleReward : public Component {
public:
    void Setup(GuildSeasonTitle title, bool isWon);
    static void describe(auto& f) { f("challengeWebImage", &ClubTitleReward::challengeWebImage); }

private:
    Ref<Picture> challengeWebImage;
};

// How often a member has won each title.
class ClubTitlesPreviewController : public UIScreen {
public:
    struct LoadData {
        Map<GuildSeasonTitle, int> titleCounts;
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ClubTitlesPreviewController>& f);

private:
    struct TitleVisual {  // in the order of the titles
        Ref<ClubTitleReward> titleImage;
        Ref<Label> titleCountText, titleName;
        static void describe(Fields<TitleVisual>& f);
    };
    std::vector<TitleVisual> titleTexts;
};
inline constexpr Window<ClubTitlesPreviewController::LoadData> clubLifetimeChallengeTitles{
    "Blueprints/Screens/CountryClubs/LifetimeChallengeTitles"};

}
