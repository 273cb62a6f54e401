#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/Window.h"

namespace Game {

class ClubsHubScreenController;
class ClubsMenuController;
class ClubsScreenController;

// The only screen of the clubs. It always holds three views: the pages for a player without a club, the hub of the
// player's own club, and the menu that lies over both. It decides which of them shows, and what "back" does.
class ClubHouseScreenController : public MenuScreen {
public:
    struct LoadData {  // without it, the screen opens afresh
        bool isCleanOpen = true;
        int lastHubScreenState = 0;  // the hub's page: a ClubsHubScreenController::ScreenState
        std::optional<GuildInfo::GuildSeasonInstance> seasonInstanceShowing{};
    };

    // --- where to
    void gotoWelcomeScreen();
    // For a club that the player has founded or joined. When only its id is given, the club is fetched first. The page
    // shows once for each club.
    void gotoCongratsScreen(bool wasCreated, GuildInfoPointer guild, const std::string& joinedGuildId);
    void gotoClubHubScreen();
    void onOpenClub(const GuildSummary& club, ClubPointSortTypes sortType, const std::string& seasonId);
    void gotoClubProfile(GuildInfoPointer guild, ClubPointSortTypes sortType, const std::string& seasonId);
    void returnToClubsHub();
    void returnToClubsScreen() { returnToClubsHub(); }  // where a player without a club is welcomed
    void showClubHubScreen();
    void showClubsScreen();
    void openTitlesPreview(const Map<GuildSeasonTitle, int>& titleCounts);
    void onLeaveGuild();

    // --- for its views
    void setMenuTitle(const std::string& title);
    const std::string& menuTitle() const { return title->text(); }
    void setShowFooter(bool isShown);
    void setLeaderboardButtonAction(std::function<void()> action);
    void setRulesButtonAction(std::function<void()> action);
    void toggleHudAndMenu(bool isOn);
    void setPagesShown(bool areShown);              // hidden below the open menu
    Promise<GuildInfoPointer> getUsersGuildInfo();  // none without a club
    const GuildInfoPointer& guild() const { return usersGuild; }
    ClubsScreenController& clubs() const { return *clubsScreen; }
    ClubsMenuController& menu() const { return *clubsMenu; }
    void rememberHub(int screenState, std::optional<GuildInfo::GuildSeasonInstance> season);
    std::function<void()> clubsMenuBackAction, clubsScreenBackAction;  // the first one has priority
    bool isViewingTitlesPopup = false;

    Promise<> onBackButton() override;
    void back() { (void)onBackButton(); }
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    ViewData saveState() override { return loadData; }
    void update() override;
    static void describe(Fields<ClubHouseScreenController>& f);

private:
    void handleUserData(const GuildUserDataUpdatedEvent& event);
    void handleGuild(const UserGuildUpdatedEvent& event);
    void fetchGuild();
    void takeGuild(GuildInfoPointer guild);
    void saveSeenClub(const std::string& clubId);
    void giveUp(const Failure& failure);
    void showBar(bool isOn);
    void tellSentAway(const std::string& club);

    Ref<ClubsScreenController> clubsScreen;
    Ref<ClubsHubScreenController> clubsHub;
    Ref<ClubsMenuController> clubsMenu;
    Ref<CanvasGroup> pages;  // the first two views
    Ref<Label> title;
    Ref<Node> backButton;
    LoadData loadData;
    GuildInfoPointer usersGuild;
    std::string congratulatedFor;  // the club for which the page has been shown
    bool isLoaded = false, isMenuShown = true;
    bool isFetching = false, hasChangedMeanwhile = false;
};
inline constexpr Window<OrNone<ClubHouseScreenController::LoadData>> clubHouseScreen{
    "Blueprints/Screens/CountryClubs/ClubHouseScreen", LayerType::Screen};

}
