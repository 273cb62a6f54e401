#include "assets/BlueprintPaths.h"
#include "core/AnalyticsServiceApi.h"
#include "features/leaderboards/QSchoolGate.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

struct LeaderboardsButton final : Component {
    void open() {
        if (!passesSchool(QSchoolUnlock::Leaderboard)) return;
        AnalyticsUtils::post("enter-menu", {{"MENU", "leaderboards"}});
        UIManager::instance()->loadViewIntoLayer(BlueprintPaths::LeagueLeaderboardsModal, LayerType::Popups);
    }
    static void describe(Fields<LeaderboardsButton>& f) { f.method("open", &LeaderboardsButton::open); }
};
const ComponentClass<LeaderboardsButton> leaderboardsButtonClass("LeaderboardsButton");

}

}
