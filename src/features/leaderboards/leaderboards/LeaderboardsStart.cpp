#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/leaderboards/cup/CrestalCupEnd.h"
#include "features/leaderboards/cup/CrestalCupService.h"
#include "features/leaderboards/leaderboards/LeaderboardService.h"
#include "features/leaderboards/league/LeaderboardRewardsProcessor.h"
#include "features/leaderboards/league/LeagueService.h"
#include "features/leaderboards/qschool/QSchoolService.h"
#include "features/leaderboards/qschool/SchoolNews.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

namespace Game {

static constexpr Duration reminderBeforeTheEnd = 18h;  // of the player's league

static std::vector<MenuEntries::Reminder> leagueReminders() {
    const User& user = player();
    if (!user.leagueUserData->currentLeague) return {};
    return {{"LEAGUE_ENDING_SOON", user.leagueUserData->currentLeague->endTime - reminderBeforeTheEnd,
             translate("notification", "leagueEndingSoon")}};
}

// "Place 1,204 in the world, 24 up"
static Promise<> showClimb() {
    constexpr float showsFor = 3;  // seconds
    auto& board = getService<LeaderboardServiceApi>();
    const LeaderboardClimb climb = *board.getClimb();
    board.forgetClimb();
    const auto number = [](int places) { return toText(places, NumberFormat::Thousands); };
    return UIManager::instance()->showNotification(std::make_shared<NotificationLoadData>(
        std::nullopt,
        translate("leagues", "results.world", {{"rank", number(climb.rank)}, {"places", number(climb.places)}}), 0,
        showsFor));
}

const Feature leaderboardsFeature("leaderboards", [](FeatureStart& game) {
    game.addService<LeagueServiceApi, LeagueService>();
    game.addService<LeaderboardServiceApi, LeaderboardService>();
    game.addService<QSchoolServiceApi, QSchoolService>();
    game.addService<CrestalCupServiceApi, CrestalCupService>();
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
                                 .isWaiting = [] { return getService<LeaderboardServiceApi>().getClimb().has_value(); },
                                 .suits =
                                     [] {
                                         const auto* game = UIManager::instance()->getUILayer(LayerType::Gameplay);
                                         return isUnlockedBySchool(QSchoolUnlock::Leaderboard) &&
                                                !game->getCurrentView();
                                     },
                                 .showNext = showClimb});
    game.menu.reminders.push_back({.name = "league", .rank = 5, .list = leagueReminders});
});
}
