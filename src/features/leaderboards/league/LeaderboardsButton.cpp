/*
 * Opens the league standings from a button. The school gate comes first, so a tap that it turns
 * down neither posts the menu event nor opens the window.
 */
#include "core/AnalyticsServiceApi.h"
#include "features/leaderboards/QSchoolGate.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

struct LeaderboardsButton final : Component {
    void open() {
        if (!passesSchool(QSchoolUnlock::Leaderboard)) return;
        AnalyticsUtils::post("enter-menu", {{"MENU", "leaderboards"}});
        openWindow(leagueLeaderboardsModal);
    }
    static void describe(Fields<LeaderboardsButton>& f) { f.method("open", &LeaderboardsButton::open); }
};
const ComponentClass<LeaderboardsButton> leaderboardsButtonClass("LeaderboardsButton");

}

}
