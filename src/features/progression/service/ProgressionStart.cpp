/*
 * Plugs progression into the game: it registers the three services, the link to the season, two
 * managers, a menu card and the menu's mission notices. The services are given as factory
 * functions, and the menu entries as callbacks that are asked later.
 */
#include "app/FeatureStart.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/missions/MissionNotices.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "ui/views/FlowManager.h"

namespace Game {

// The link's parts are ignored. If the school has not been passed, the promise is already resolved
// and no screen is loaded, so the caller sees no error.
static Promise<> openSeason(const InAppLinks::Parts&) {
    if (!passesSchool(QSchoolUnlock::Seasons)) return Promise<>::resolved();
    return FlowManager::instance()->loadFrontEndScreen(
        missionsScreen, MissionsScreenController::LoadData{MissionsScreenController::seasonTab});
}

const Feature progressionFeature("progression", [](FeatureStart& game) {
    game.addService<FtueServiceApi>(makeFtueService);
    game.addService<AchievementServiceApi>(makeAchievementService);
    game.addService<RewardSeasonServiceApi>(makeRewardSeasonService);
    game.links.add("season", {"season", openSeason});
    game.addManager<GolfFTUEManager>();
    game.addManager<MissionNotices>();
    game.menu.widgets.push_back(
        {.place = MenuEntries::Place::Card, .rank = 20, .blueprint = "Components/MissionsWidget", .isWanted = [] {
             return isUnlockedBySchool(QSchoolUnlock::Seasons);
         }});
    // The callbacks fetch the MissionNotices instance at each call instead of holding a pointer
    // from registration.
    game.menu.notices.push_back({.name = "missions",
                                 .rank = 0,
                                 .isWaiting = [] { return MissionNotices::instance()->isWaiting(); },
                                 .suits = [] { return MissionNotices::instance()->suits(); },
                                 .showNext = [] { return MissionNotices::instance()->showNext(); }});
});
}
