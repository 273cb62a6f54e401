#pragma once
#include "features/leaderboards/league/RankedList.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/Window.h"

namespace Game {

// What the views of one league's standings open with.
struct StandingsListLoadData {
    LeagueLeaderboard leaderboard;
    int previousRank = -1;  // the player's, from 1, before the last matches; -1: it does not matter
};

// The table, with the lines where its zones begin and the bag that each place wins.
class StandingsListController : public RankedList {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<StandingsListController>& f) { f.inherit<RankedList>(); }

private:
    LeaderboardList::Data rowsOf(const LeagueLeaderboard& table) const;
    std::shared_ptr<StandingsListLoadData> loadData;
};

// A bar from the places that go down to those that go up, and where the player stands on it.
class MyStandingsMeterController : public Component {
public:
    void setData(int numRelegation, int numPromoted, int total, int userIndex);  // from 0
    static void describe(Fields<MyStandingsMeterController>& f);

private:
    Ref<Element> leftCap, rightCap, userIndicator;
};

// The part above the table: the division, the meter, and how long the player's league still runs.
class MyStandingsHeaderController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<MyStandingsHeaderController>& f);

private:
    void showTime();
    Ref<MyStandingsMeterController> meter;
    Ref<Label> leagueEndsLabel, divisionNameLabel;
    Ref<Node> timer;
    Ref<WebImage> divisionImage;
};

struct StandingsModalLoadData : AwaitedLoadData {
    LeagueUserData::Entry leagueUserDataEntry;
    int previousRank = -1;
    std::optional<LeagueLeaderboard> leagueLeaderboard{};  // without one it is asked for
};
inline constexpr Window<StandingsModalLoadData> standingsModal{"Blueprints/Modals/Leaderboards/StandingsModal"};

// A league's table as the end of a match, or of the league, shows it.
class StandingsModalController : public AwaitedScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<StandingsModalController>& f);

private:
    Ref<Label> divisionNameLabel, dateLabel;
    Ref<WebImage> divisionImage;
};

}
