#pragma once
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/season/ClubSeasonsList.h"
#include "features/clubs/season/GuildSeasonGraphs.h"
#include "features/clubs/widgets/ClubMemberList.h"
#include "features/clubs/widgets/PlacesBefore.h"
#include "models/RewardGrants.h"
#include "ui/views/UIView.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

class ClubChatView;
class ClubHouseScreenController;
class GuildRecapWidget;
class GuildSeasonCompleteWidget;
class GuildSeasonStageCompleteWidget;

// The player's own club: its chat, its members and its seasons. First it shows what the player has missed: the end of a
// season with its rewards, what the other members have earned, and the end of a stage.
class ClubsHubScreenController : public UIView {
public:
    enum class ScreenState {
        ChatTab,
        MembersTab,
        SeasonsTab,
        SeasonDivisionTabClubs,  // one season, up to the playoffs
        SeasonPlayoffsTab,
        SeasonFinalsTab,
        SeasonChallenges,
        Recap,
        SeasonResultsTrophy,
        SeasonResultsNoTrophy,
        SeasonStageResults
    };
    using Season = GuildInfo::GuildSeasonInstance;

    // --- for the club house
    void setup(ClubHouseScreenController* clubHouse);
    Promise<> setupWithClub(GuildInfoPointer club);  // resolves when it is known whether something was missed
    void setShowingSeasonInstance(const Season& season) { seasonInstanceShowing = season; }
    void setInitialScreen(ScreenState state) { initialScreenState = state; }
    void returnToScreen(std::optional<ScreenState> state = {});  // without a state, to the initial one
    void showScreen();
    void hideScreen();  // it keeps working while it is hidden
    ScreenState getCurrentScreen() const { return currentScreen; }
    bool currentScreenHidesHudAndMenu() const { return hidesMenu(currentScreen); }
    bool isProcessingRewards() const { return isCheckingRewards || isShowingRewards; }
    bool hasRewardsToShow() const { return isShowingRewards; }  // they are the player's, also without the club
    void setClubsSeen();  // for a player who has just joined: there is nothing to look back on
    void onGuildInfoUpdated(GuildInfoPointer club);
    void cleanupAfterLeave();

    static void describe(Fields<ClubsHubScreenController>& f);

private:
    static bool hidesMenu(ScreenState state) { return state >= ScreenState::Recap; }
    void enter(ScreenState state, std::string newTitle, std::function<void()> back = {});
    void show();
    void onMainTab(int tab);
    void onSeasonTab(int tab);

    // --- chat and members
    void onChatTabBtn();
    void gotoChatState();
    void gotoMembersState();
    void onClubMemberDropdown(int value);
    void sortAndPopulateClubMembersList();
    void updateClubHeaderInfo();

    // --- seasons: ClubsHubSeasons.cpp
    void gotoSeasonsState();
    void showSeasonRows();
    void fetchAward(const std::shared_ptr<ClubSeasonsListItemData>& row);
    void gotoClubSeasons(const std::string& seasonId, ScreenState page);
    void gotoSeasonSummaryTab();
    void gotoStandings(ScreenState state);
    void updateAdvancedClubsList();
    void showNoStandings(bool hasFailed);
    void showPointsGraph();
    void onSeasonPointsDropdown(int value);
    void updateSeasonCountdown();
    void gotoSeasonChallenge(const ClubSeasonsListItemData& row);
    void openChallenge(const std::string& seasonId, GuildSeasonTitle type, const std::string& holder);
    void openDivisionBoard();
    void onOpenClub(const GuildSummary& club, ClubPointSortTypes sortType, const std::string& seasonId);
    std::string seasonTitle() const {
        return seasonInstanceShowing ? seasonInstanceShowing->localizedSeasonTitle() : "";
    }

    // --- what the player has missed: ClubsHubResults.cpp
    Promise<> processGlobalRewardsToClaim();
    Promise<bool> checkForValidRewards();
    void showARewardGrant();
    void gotoRecapScreen(const GuildSnapshot& snapshot);
    bool gotoSeasonStageResultsIfNecessary();
    void onContinueBtn();
    Promise<> showClaimedItems();
    void leaveResults();

    Ref<ClubHouseScreenController> house;
    Ref<ToggleGroup> mainTabs, seasonTabs;
    Ref<Node> seasonTabsRow, header, chatPage, membersPage, seasonsPage, summaryPage, standingsPage, challengesPage,
        recapPage, resultsPage, stagePage, continueButton, countdown;
    Ref<Label> clubName, clubDate, clubMembers, noSeasonsText, countdownType, countdownTime, noAdvancedDataText,
        continueText;
    Ref<ClubPicController> clubLogo;
    Ref<ClubChatView> clubChatView;
    Ref<ClubMemberList> clubMemberList;
    Ref<TextDropdown> memberSortDropdown, seasonPointsDropdown;
    Ref<ClubSeasonsList> seasonsList;
    Ref<GuildSeasonHeaderTrophyWidget> headerTrophyWidget;
    Ref<GuildSeasonDivisionGraphWidget> seasonDivisionGraph;
    Ref<GuildSeasonPointsGraphWidget> seasonPointsGraph;
    Ref<ClubOverviewList> advancedClubList;
    Ref<GuildChallengeRowsWidget> challengeRowsWidget;
    Ref<GuildRecapWidget> recapWidget;
    Ref<GuildSeasonCompleteWidget> seasonCompleteWidget;
    Ref<GuildSeasonStageCompleteWidget> seasonStageCompleteWidget;

    ScreenState currentScreen = ScreenState::SeasonsTab, initialScreenState = ScreenState::SeasonsTab;
    std::string title;
    std::function<void()> backAction;
    bool screenHidden = true;
    GuildInfoPointer userClubInfo;
    PlacesBefore placesBefore;
    enum class MemberSortBy { currentSeason, allTime, playoffs, finals } memberSortBy{};
    GuildSeasonPointsGraphWidget::SeasonDivisionGraphOption selectedSeasonDivisionGraphOption{};

    ClubSeasonsList::Data clubSeasonDataList;
    std::optional<std::string> openSeasonId;  // empty: all are closed; none: the first one is open
    std::optional<Season> seasonInstanceShowing;
    std::shared_ptr<const GuildSeasonConfig> seasonConfigShowing;
    std::vector<SeasonScoreSnapshot> seasonInstanceShowingAvgPoints;
    int standingsRequest = 0;  // only the latest one counts

    struct SeasonReward {
        std::shared_ptr<GuildSeasonRewardGrant> grant;
        std::shared_ptr<const GuildSeasonConfig> config;
    };
    std::vector<SeasonReward> rewardGrants;
    std::set<std::int64_t> alreadyClaimedRewardGrantIDs;
    bool isSetUp = false, isCheckingRewards = false, isShowingRewards = false;
};

}
