#pragma once
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "features/leaderboards/league/RankedList.h"
#include "ui/views/TabPages.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// The leaderboards: the player's league, the player's friends, and everybody.
class LeagueLeaderboardsController : public UIScreen {
public:
    void created() override;
    static void describe(Fields<LeagueLeaderboardsController>& f);

private:
    Ref<ToggleGroup> tabGroup;
};
inline constexpr Window<> leagueLeaderboardsModal{"Blueprints/Modals/Leaderboards/LeagueLeaderboardsModal"};

// The player's league as it stands now. A button leads to all divisions.
class MyLeagueStandingsController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<MyLeagueStandingsController>& f);

private:
    void followLeague();  // which may end while the player looks at it
    std::string shownLeague;
    Event<> onLeague, onNoLeague;
};

// The best ten of all players, and those around the player.
class GlobalStandingsController : public RankedList {
public:
    static constexpr int topRanks = 10;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<GlobalStandingsController>& f) { f.inherit<RankedList>(); }

private:
    std::vector<LeaderboardEntry> localEntries, topTenEntries;
};

}
