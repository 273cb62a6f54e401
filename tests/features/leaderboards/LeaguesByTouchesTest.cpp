/*
 * Plays leagues on a whole phone with its screens: the tests tap, press back and read texts as a
 * player would. Matches are reported straight to the server by play(), so a test sets the coins
 * without a round of golf, and the client then has to show the outcome. Several tests hand a match
 * result to the client directly and watch the promise, which stays open while the window is up and
 * resolves when it is closed or does not come. Where a test itself reaches for services or the UI,
 * it holds a World::Scope of that phone.
 */
#include "../../Phone.h"
#include "PassTime.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/random/Random.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/league/LeaderboardRow.h"
#include "features/leaderboards/league/LeagueEndResults.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "features/leaderboards/league/LeagueStandings.h"
#include "features/progression/Deeds.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/server/Friends.h"
#include "models/User.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

constexpr int purse = 200;

void play(Phone& phone, int matches) {
    phone.asServer([matches](ServerCall& call) {
        for (int i = 0; i < matches; ++i)
            call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = purse});
    });
}

void open(Phone& phone, const char* path, const ViewData& data = {}) {
    World::Scope inHand(phone.world);
    UIManager::instance()->loadViewIntoLayer(path, LayerType::Popups, data);
    EXPECT_TRUE(phone.shows(path)) << phone.whatIsThere();
}

// Counts waiting grants of every kind, not just those of leagues.
int waitingGrants(Phone& phone) { return int(phone.user()->rewards->rewardsToClaim.size()); }

}

TEST(LeaguesByTouches, EachLeaderboardOpensAndTheBackKeyLeadsOut) {
    Phone ada;
    play(ada, 3);
    open(ada, leagueLeaderboardsModal);
    EXPECT_TRUE(ada.findsText(ada.user()->username)) << ada.whatIsThere();
    ada.tapText("leagues", "all-divisions");
    // One of the two is enough: which part of the list is in sight is left open.
    EXPECT_TRUE(ada.shows("leagues", "Crestal13") || ada.shows("leagues", "Veteran6")) << ada.whatIsThere();
    ada.tapText("leagues", "tab.global");
    ada.rest(0.5);
    EXPECT_TRUE(ada.findsText(ada.user()->username)) << "the own row is in sight";
    EXPECT_FALSE(ada.shows("common", "retrieving")) << "and every other one has its name";
    EXPECT_TRUE(std::ranges::any_of(ada.world.findAll<LeaderboardList>(), [](auto* list) {
        // Rows 0 to 9 are the ten best and row 10 stands for the gap. With nothing left out, the
        // next rank would be 11, so a higher one proves the gap. The size is checked first because
        // both rows are read by index.
        const auto& rows = list->getData();
        return rows.size() > 11 && rows[10]->templateName == "LeftOutPlaces" && rows[11]->rank > 11;
    })) << "places are left out behind the ten best";
    ada.tapText("leagues", "tab.friends");
    EXPECT_TRUE(ada.shows("leagues", "friends.none"));
    ada.press(Key::Back);
    EXPECT_TRUE(ada.shows(mainMenuScreen)) << ada.whatIsThere();
}

// The row starts where the table without the result has the player, and ends where the player is now.
TEST(LeaguesByTouches, AResultShowsTheClimbAndThenGoesOn) {
    Phone ada;
    ada.killAndStart(30h);   // the others have played meanwhile
    ada.tap("closeButton");  // the news of the second day
    play(ada, 6);
    World::Scope inHand(ada.world);
    GolfFTUEManager::bagWasOpened();  // before that, nobody is told of leagues
    using namespace LeaderboardMatchEndProcessor;
    const auto nothing = processEndMatchResults({.numGames = 1}, FriendsRanking::Shown, LayerType::Screen);
    EXPECT_TRUE(nothing.isResolved()) << "no coins, no window";
    // Six wins bring 6 * 200 = 1200 coins, the same as play() has told the server. The two have to
    // agree, because the start of the climb is worked out by taking these figures off the present
    // table.
    const auto shown = processEndMatchResults({.coins = 6 * purse, .numGames = 6, .wins = 6}, FriendsRanking::LeftOut,
                                              LayerType::Popups);
    EXPECT_TRUE(ada.shows(standingsModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.runUntil([&] { return ada.canTap(translate("common", "continue")); }));
    // The promise follows the window: it is open as long as the window is, and resolves once the
    // back key has closed it.
    EXPECT_FALSE(shown.isResolved());
    ada.press(Key::Back);
    ada.rest();
    EXPECT_TRUE(shown.isResolved());
    EXPECT_TRUE(ada.shows(mainMenuScreen)) << ada.whatIsThere();
}

// The server answers when the player is on a tee already.
TEST(LeaguesByTouches, NoClimbIsShownOverWhatThePlayerHasBegun) {
    Phone ada;
    ada.killAndStart(30h);
    ada.tap("closeButton");  // the news
    play(ada, 6);
    World::Scope inHand(ada.world);
    GolfFTUEManager::bagWasOpened();
    // Holding back the table keeps the result pending, which leaves time to begin a practice round
    // first.
    ada.server.faults.heldCommands = {"GetLeagueLeaderboardCommand"};
    using namespace LeaderboardMatchEndProcessor;
    const auto shown = processEndMatchResults({.coins = 6 * purse, .numGames = 6, .wins = 6}, FriendsRanking::LeftOut,
                                              LayerType::Popups);
    ada.rest();
    EXPECT_FALSE(shown.isResolved());
    ada.play("practiceButton", 5);
    // The table arrives from here on, when the practice round already has the screen.
    ada.server.faults.heldCommands.clear();
    ada.server.releaseCommands();
    EXPECT_FALSE(ada.shows(standingsModal)) << ada.whatIsThere();
    // Code that waits for the climb has to go on even though no window has come.
    EXPECT_TRUE(shown.isResolved());
}

// Results as chance has them: the row starts and ends where the tables before and after say, and where the place has
// not changed, no window comes.
TEST(LeaguesByTouches, EachResultLeadsFromTableToTable) {
    Phone ada;
    ada.killAndStart(54h);
    World::Scope inHand(ada.world);
    while (ada.canTap("closeButton")) ada.tap("closeButton");  // the news
    GolfFTUEManager::bagWasOpened();
    const std::string name = ada.user()->username, id = ada.user()->id;
    // Asks the server for the present table. indexOf counts from 0, places from 1.
    const auto place = [&] {
        const auto asked =
            getService<LeagueServiceApi>().getLeagueLeaderboard(ada.user()->leagueUserData->currentLeague->leagueId);
        EXPECT_TRUE(ada.runUntil([&] { return asked.isResolved(); }));
        return int(*asked.value().indexOf(id)) + 1;
    };
    // Gathers the ranks shown in rows with the player's name. Equal ones fall together in the set,
    // so two entries mean that two different places are on the screen.
    const auto placesShown = [&] {
        std::set<std::string> places;
        for (auto* row : ada.world.findAll<LeaderboardRow>()) {
            std::map<std::string, std::string> texts;
            for (auto* label : row->node().findAllBelow<Label>()) texts[label->node().name()] = label->text();
            if (texts["userNameField"] == name) places.insert(texts["rankField"]);
        }
        return places;
    };
    // The fixed seed makes the run draw the same wins each time.
    Random random(7);
    int windows = 0, quiet = 0;
    for (int result = 0; result < 25; ++result) {
        // The place is read before the wins are reported and again after them. For two wins, the
        // client is then given 400 coins and two matches, just what the server was told.
        const int before = place(), won = random.between(0, 3);
        play(ada, won);
        const int now = place();
        SCOPED_TRACE(std::to_string(won) + " won: from " + std::to_string(before) + " to " + std::to_string(now));
        const auto shown = LeaderboardMatchEndProcessor::processEndMatchResults(
            {.coins = won * purse, .numGames = won, .wins = won}, LeaderboardMatchEndProcessor::FriendsRanking::LeftOut,
            LayerType::Popups);
        // Without a change the promise has to resolve by itself within five seconds, with nothing
        // tapped.
        if (before == now) {
            EXPECT_TRUE(ada.runUntil([&] { return shown.isResolved(); }, 5)) << ada.whatIsThere();
            ++quiet;
            continue;
        }
        ++windows;
        std::set<std::string> seen;
        // The row moves while this waits, so its ranks are collected at each look until the button
        // is ready. A single look at the end could miss the place it started from.
        EXPECT_TRUE(ada.runUntil([&] {
            seen.merge(placesShown());
            return ada.canTap(translate("common", "continue"));
        })) << ada.whatIsThere();
        EXPECT_TRUE(seen.contains(toOrdinal(before, NumberFormat::Thousands)));
        ada.rest(2);
        // The movement is over by now, so the new place has to be the one rank left in sight.
        EXPECT_EQ(placesShown(), std::set{toOrdinal(now, NumberFormat::Thousands)});
        ada.tapText("common", "continue");
        EXPECT_TRUE(shown.isResolved());
        EXPECT_TRUE(ada.shows(mainMenuScreen)) << "where they would have been without it";
    }
    // Both outcomes have to come up at least four times, so neither branch of the loop goes
    // untried.
    EXPECT_GT(windows, 3);
    EXPECT_GT(quiet, 3);
}

// A player who looks at the table as the week ends sees that of the next one, against others.
TEST(LeaguesByTouches, TheOpenTableFollowsTheWeek) {
    Phone ada;
    play(ada, 3);
    open(ada, leagueLeaderboardsModal);
    // User ids of the rows now in the world, without the player and without rows that have no
    // data.
    auto rivals = [&] {
        std::set<std::string> ids;
        for (auto* row : ada.world.findAll<LeaderboardRow>())
            if (row->data() && row->data()->userId() != ada.user()->id) ids.insert(row->data()->userId());
        return ids;
    };
    const auto before = rivals();
    const std::string league = ada.user()->leagueUserData->currentLeague->leagueId;
    EXPECT_GT(before.size(), 3u);
    // One second past the end of the league. The hundred seconds that follow give the open window
    // time to notice and to load the next table.
    passTimeUntil(ada.world, ada.user()->leagueUserData->currentLeague->endTime + 1s);
    ada.rest(100);
    EXPECT_NE(ada.user()->leagueUserData->currentLeague->leagueId, league) << ada.whatIsThere();
    const auto after = rivals();
    EXPECT_GT(after.size(), 3u);
    // The opponents are drawn anew, and an id may turn up again, so up to three are let pass.
    const auto met = std::ranges::count_if(before, [&](auto& id) { return after.contains(id); });
    EXPECT_LT(met, 4) << "of " << before.size() << ", by chance";
}

// A player who finds a friend while looking at the table sees them there, and no longer once the two have parted.
TEST(LeaguesByTouches, TheTableOfFriendsFollowsThem) {
    // Bob's phone is started with Ada's, and the account is then known to the server on which the
    // friendship is made.
    Phone ada, bob({.with = &ada});
    const std::string id = bob.user()->id, name = bob.user()->username;
    open(ada, leagueLeaderboardsModal);
    ada.tapText("leagues", "tab.friends");
    EXPECT_TRUE(ada.shows("leagues", "friends.none")) << ada.whatIsThere();
    // The friendship is made on the server while the tab is open, so the row has to come without
    // anything being opened again. The parting below goes through the client's own service.
    ada.asServer([&](ServerCall& call) { makeFriends(call, id, Friend::Source::ingame, call.server.now()); });
    EXPECT_TRUE(ada.findsText(name)) << ada.whatIsThere();
    EXPECT_FALSE(ada.shows("leagues", "friends.none"));
    World::Scope inHand(ada.world);
    getService<FriendServiceApi>().removeFriend(id, false);
    ada.rest(2);
    EXPECT_TRUE(ada.shows("leagues", "friends.none")) << ada.whatIsThere();
    EXPECT_FALSE(ada.findsText(name));
}

TEST(LeaguesByTouches, AWeekThatIsOverIsToldAtTheNextStart) {
    Phone ada;
    // Forty wins make 8000 coins, which have to carry the player up by one division, as checked
    // near the end.
    play(ada, 40);
    const int division = ada.user()->leagueUserData->currentLeague->divisionId;
    // Held before the restart, so the claim cannot be answered yet. If the window waited for that
    // answer, the text about last week would not appear.
    ada.server.faults.heldCommands.insert("ClaimGlobalRewardGrantsCommand");
    ada.killAndStart(std::chrono::days(9));
    EXPECT_TRUE(ada.runUntil([&] { return ada.textOf("placeLabel").starts_with("Last week: "); }))
        << "nothing is collected before it is told: " << ada.whatIsThere();
    // The claim is let through now. The window has to stay open all the same and show what was
    // won.
    ada.server.faults.heldCommands.clear(), ada.server.releaseCommands();
    EXPECT_TRUE(ada.shows(leagueEndResultsModal)) << ada.whatIsThere();
    EXPECT_NE(ada.textOf("prizes"), "") << "what their place has won";
    EXPECT_TRUE(ada.textOf("placeLabel").starts_with("Last week: ")) << ada.textOf("placeLabel");
    ada.tapText("leagues", "results.last-week");
    EXPECT_TRUE(ada.shows(standingsModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText(ada.user()->username)) << "the final table, at the player's row";
    // The final table lies on top of the results, so the back key leads to them and not home.
    ada.press(Key::Back);
    EXPECT_TRUE(ada.shows(leagueEndResultsModal)) << ada.whatIsThere();
    ada.tapText("common", "continue");
    EXPECT_EQ(ada.user()->leagueUserData->currentLeague->divisionId, division + 1);
    // The grant has left the list by the time the player goes on, so it cannot be told a second
    // time.
    EXPECT_EQ(waitingGrants(ada), 0);
    ada.rest(2);
    // How many windows of news come is left open: the loop closes up to five and ends early when
    // there is nothing to close.
    for (int i = 0; i < 5 && ada.canTap("closeButton"); ++i) ada.tap("closeButton", 2);  // the news
    EXPECT_TRUE(ada.shows(mainMenuScreen)) << ada.whatIsThere();
}
