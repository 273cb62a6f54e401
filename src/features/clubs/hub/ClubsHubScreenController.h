#pragma once
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/hub/ClubSeasonsPage.h"
#include "features/clubs/hub/SeasonPages.h"
#include "features/clubs/season/GuildSeasonGraphs.h"
#include "ui/views/UIView.h"

namespace Game {

class ClubChatView;
class ClubHouseScreenController;
class ClubMembersPage;
class ClubNewsPages;
class ClubSeasonsPage;

// The player's own club: its chat, its members and its seasons. It decides which page shows, with which title, and what
// "back" does there. First comes what the player has missed.
class ClubsHubScreenController : public UIView {
public:
    // The blueprint says what shows in each of them.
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

    // --- for the club house
    void setup(ClubHouseScreenController* clubHouse);
    Promise<> setupWithClub(GuildInfoPointer club);  // resolves when it is known whether something was missed
    void setShowingSeasonInstance(const GuildInfo::GuildSeasonInstance& season) { seasonShowing = {season}; }
    void setInitialScreen(ScreenState state) { initialScreenState = state; }
    void returnToScreen(std::optional<ScreenState> state = {});  // without a state, to the initial one
    void showScreen();
    void hideScreen();  // it keeps working while it is hidden
    ScreenState getCurrentScreen() const { return currentScreen; }
    bool currentScreenHidesHudAndMenu() const { return currentScreen >= ScreenState::Recap; }
    bool isProcessingRewards() const;
    bool hasRewardsToShow() const {  // they are the player's, also without the club
        return currentScreen == ScreenState::SeasonResultsTrophy || currentScreen == ScreenState::SeasonResultsNoTrophy;
    }
    void setClubsSeen();  // for a player who has just joined: there is nothing to look back on
    void onGuildInfoUpdated(GuildInfoPointer club);
    void cleanupAfterLeave();

    // --- for its pages
    const GuildInfoPointer& club() const { return userClubInfo; }  // none without one
    void enter(ScreenState state, std::string newTitle, std::function<void()> back = {});
    void gotoClubSeasons(const std::string& seasonId, ScreenState page = ScreenState::SeasonDivisionTabClubs);
    void gotoPresentStage();
    void gotoSeasonChallenge(const GuildInfo::GuildSeasonInstance& season);
    void leaveNews();  // to the page that the player wanted to see
    void onOpenClub(const GuildSummary& club, ClubPointSortTypes sortType, const std::string& seasonId);

    static void describe(Fields<ClubsHubScreenController>& f);

private:
    static bool isSeasonPage(ScreenState state) {
        return state >= ScreenState::SeasonDivisionTabClubs && state <= ScreenState::SeasonFinalsTab;
    }
    void show();
    void onMainTab(int tab);
    void onSeasonTab(int tab);
    void onChatTabBtn();
    void gotoChatState();
    void gotoMembersState();
    void gotoSeasonsState();
    void gotoSeasonPage(ScreenState page);
    using SeasonConfig = std::shared_ptr<const GuildSeasonConfig>;
    void showSeasonChallenge(const GuildInfo::GuildSeasonInstance& season, const SeasonConfig& config);
    void openDivisionBoard();
    void updateClubHeaderInfo();

    Ref<ClubHouseScreenController> house;
    Ref<ToggleGroup> mainTabs, seasonTabs;
    Ref<Label> clubName, clubDate, clubMembers;
    Ref<ClubPicController> clubLogo;
    Ref<ClubChatView> clubChatView;
    Ref<ClubMembersPage> membersPage;
    Ref<ClubSeasonsPage> seasonsPage;
    Ref<SeasonCountdown> countdown;
    Ref<GuildSeasonDivisionGraphWidget> seasonDivisionGraph;
    Ref<GuildSeasonPointsGraphWidget> seasonPointsGraph;
    Ref<SeasonStandingsPage> standingsPage;
    Ref<GuildChallengeRowsWidget> challengeRowsWidget;
    Ref<ClubNewsPages> clubNewsPages;

    ScreenState currentScreen = ScreenState::SeasonsTab, initialScreenState = ScreenState::SeasonsTab;
    std::string title;
    std::function<void()> backAction;
    bool screenHidden = true, isSetUp = false;
    GuildInfoPointer userClubInfo;
    std::optional<ClubSeasonShown> seasonShowing;
};

}
