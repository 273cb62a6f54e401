#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/h2h/MatchScreens.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/cup/CrestalCupEnd.h"
#include "features/leaderboards/league/LeagueEndResults.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

static constexpr Duration reminderBeforeTheEnd = 18h;  // of the player's league

static std::vector<MenuEntries::Reminder> leagueReminders() {
    const User& user = player();
    if (!user.leagueUserData->currentLeague) return {};
    return {{"LEAGUE_ENDING_SOON", user.leagueUserData->currentLeague->endTime - reminderBeforeTheEnd,
             translate("notification", "leagueEndingSoon")}};
}

static bool isAtHome() {
    const auto* screen = UIManager::viewOn(LayerType::Screen);
    return screen && screen->path == mainMenuScreen;
}

// "Place 1,204 in the world, 24 up", once the player comes home: among the tours it would lie on what they read.
static Promise<> showClimb() {
    constexpr Window<> climbNotice{"Blueprints/Modals/Leaderboards/ClimbNotice"};
    constexpr float showsFor = 3;  // seconds
    auto& board = getService<LeaderboardServiceApi>();
    const LeaderboardClimb climb = *board.getClimb();
    board.forgetClimb();
    const auto number = [](int places) { return toText(places, NumberFormat::Thousands); };
    return UIManager::instance()->showNotification(
        climbNotice,
        std::make_shared<NotificationLoadData>(
            std::nullopt,
            translate("leagues", "results.world", {{"rank", number(climb.rank)}, {"places", number(climb.places)}}), 0,
            showsFor));
}

// Tells what the latest step of the school has opened, once in each run of the game until its reward is collected. It
// does so at home among the results, and between two matches, since some play on for hours without coming home. In a row
// of rematches it waits until the last one: the opponent would wait for whoever reads it.
namespace SchoolNews {

struct MatchFollower : Object {};  // one in each world, also after a soft restart

static std::vector<std::string> waiting() {
    const auto grant = getService<QSchoolServiceApi>().getLatestNotShownQSchoolRewardGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

static Promise<> tell(UIView& screen) {
    const auto grant = getService<QSchoolServiceApi>().getLatestNotShownQSchoolRewardGrant();
    if (!grant) return Promise<>::resolved();
    return openOver(screen, qSchoolUnlockModal, {{}, grant});
}

// From the start of the menus on.
static void followMatches() {
    auto& shown = UIManager::instance()->getUILayer(LayerType::Screen)->onViewDidShow;
    auto& follower = World::current().part<MatchFollower>();
    shown.unsubscribe(&follower);
    shown.subscribe(&follower, [](UIView* view) {
        if (view->path == tourSelectionScreen) tell(*view).ifPossible();
    });
}

}

const Feature leaderboardsFeature("leaderboards", [](FeatureStart& game) {
    game.addService<LeagueServiceApi>(makeLeagueService);
    game.addService<LeaderboardServiceApi>(makeLeaderboardService);
    game.addService<QSchoolServiceApi>(makeQSchoolService);
    game.addService<CrestalCupServiceApi>(makeCrestalCupService);
    game.steps.beforeTheMenu.push_back(
        {"league results", [] { return LeaderboardRewardsProcessor::processRewards(); }});

    using enum MenuEntries::Place;
    game.menu.widgets.push_back({.place = Buttons, .rank = 30, .blueprint = "Components/LeaderboardsButton"});
    game.menu.widgets.push_back({.place = Card, .rank = 10, .blueprint = "Components/QSchoolCard", .isWanted = [] {
                                     return !getService<QSchoolServiceApi>().isQSchoolCompleteAndClaimed();
                                 }});
    game.menu.widgets.push_back(
        {.place = Strip, .rank = 0, .blueprint = "Components/CrestalCupToaster", .isWanted = [] {
             return isUnlockedBySchool(QSchoolUnlock::CrestalCup);
         }});
    game.menu.results.push_back({MenuEntries::Moment::CupResult, "cup", CrestalCupEnd::waiting, CrestalCupEnd::show});
    game.menu.results.push_back({MenuEntries::Moment::Unlock, "school", SchoolNews::waiting,
                                 [](UIView& home, const std::string&) { return SchoolNews::tell(home); }});
    game.steps.behindTheMenu.push_back(SchoolNews::followMatches);
    game.menu.notices.push_back({.name = "the place among all",
                                 .rank = 3,
                                 .isWaiting =
                                     [] {  // only there, so that it holds up no other notice elsewhere
                                         return isAtHome() && isUnlockedBySchool(QSchoolUnlock::Leaderboard) &&
                                                getService<LeaderboardServiceApi>().getClimb();
                                     },
                                 .showNext = showClimb});
    game.menu.reminders.push_back({.name = "league", .rank = 5, .list = leagueReminders});
});
}
