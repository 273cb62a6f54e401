/*
 * Plays the cup through its windows on a simulated phone: banner, rules, standings, leaders, the
 * notice at the end, the results and the history. Many of the tests let comeToTheCup bring the
 * player one day into a cup, change the server's state through asServer, and then tap and read
 * what the views show. readUntil carries them past windows that come by themselves, and
 * killAndStart lets days go by between two visits. Code that asks services or the window manager
 * directly, and not through the phone, first holds a World::Scope on the phone's world.
 */
#include "../../Phone.h"
#include "EndedTournament.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/server/GearPage.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/CupSign.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/cup/CrestalCupAccordionItem.h"
#include "features/leaderboards/cup/CrestalCupEndingScreenController.h"
#include "features/leaderboards/cup/CrestalCupScreenController.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/leaderboards/server/CupGroup.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/TournamentWindows.h"
#include "server/GameServer.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// A new cup begins every 14 days, but a cup lasts only 13, as the end times set below also say. So
// a day lies between the end of one and the start of the next.
constexpr Duration aDay = std::chrono::days(1), cupToCup = 14 * aDay;
const Instant firstCup = *readInstant("2026-01-06T07:00:00Z");

// Reads and closes whatever home has to tell, until that view is there.
bool readUntil(Phone& phone, std::string_view path) {
    // An open popup lies over the screen, so the screen is asked only when there is no popup. With
    // isDone the view must also have finished showing; without it, being the current one is
    // enough.
    const auto isThere = [&](bool isDone) {
        World::Scope inHand(phone.world);
        const UIView* top = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
        if (!top) top = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
        return top && top->path == path && (top->doneShowing || !isDone);
    };
    // At most 60 rounds with a short rest after each, so a view that does not come makes the
    // result false and not the loop endless.
    for (int i = 0; i < 60 && !isThere(true); ++i) {
        // Each round taps at most one button, the first of the three that can be tapped. The
        // wanted view may have such a button itself, so nothing is tapped once it is current, even
        // if it is still on its way in.
        for (const std::string& way :
             {translate("common", "continue"), std::string("next"), std::string("closeButton")})
            if (!isThere(false) && phone.canTap(way)) {
                phone.tap(way);
                break;
            }
        phone.rest(0.5);
    }
    return isThere(true);
}

// "4 - 10", as the server pays them.
std::vector<std::string> placesThatWin(Phone& phone) {
    World::Scope inHand(phone.world);
    const auto asked = getService<CrestalCupServiceApi>().getCrestalCupRewards(
        phone.user()->crestalCupUserData->activeEntry->crestalCupId, CrestalCupBracket::TIN);
    EXPECT_TRUE(phone.runUntil([&] { return asked.isResolved(); }));
    std::vector<std::string> places;
    // A prize names only the last place it goes to, so its first place is one after the prize
    // before. Last places of 1, 3 and 10 give "1", "2 - 3" and "4 - 10". This needs the prizes in
    // rising order.
    int first = 1;
    for (auto& prize : asked.value().bagRewardPreview.rewards) {
        const std::string last = std::to_string(prize.maxRank);
        places.push_back(first == prize.maxRank ? last : std::to_string(first) + " - " + last);
        first = prize.maxRank + 1;
    }
    EXPECT_FALSE(places.empty());
    return places;
}

// A day after the next cup has begun, in the third division.
void comeToTheCup(Phone& phone) {
    // With 1 as the highest division the cup stays locked, as a test below shows, so the player is
    // raised before the way to the cup.
    phone.asServer([](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 3; });
    const Instant now = phone.world.clock().utc();
    // The remainder says how far the running cup is. Five days in, the wait is 14 - 5 + 1 = 10
    // days, which is day 15 of that cup and so one day into the next. Exactly at a start the
    // remainder is 0 and the wait a full 15 days.
    phone.killAndStart(cupToCup - (now - firstCup) % cupToCup + aDay);
    EXPECT_TRUE(readUntil(phone, mainMenuScreen)) << phone.whatIsThere();
}

}

// One long visit in which the steps build on each other: the one tournament and the one battle
// that the server is told of here are what the results count at the end. Steps cannot be moved
// without changing those numbers.
TEST(CupByTouches, FromTheBannerToTheEndAndHome) {
    Phone ada;
    comeToTheCup(ada);
    ASSERT_TRUE(ada.user()->crestalCupUserData && ada.user()->crestalCupUserData->activeEntry);
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("CrestalCupToaster"); }, 90)) << ada.whatIsThere();
    ada.tap("CrestalCupToaster");
    EXPECT_TRUE(ada.shows(crestalCupRulesRewardsModal)) << "the first time: " << ada.whatIsThere();
    ada.tapText("crestalCup", "tab-rewards");
    EXPECT_TRUE(ada.shows("crestalCup", "rewards-body"));
    for (const std::string& places : placesThatWin(ada)) EXPECT_TRUE(ada.findsText(places)) << places;
    ada.press(Key::Back);
    EXPECT_TRUE(ada.shows(crestalCupTrophyScreen)) << ada.whatIsThere();

    // The open page follows, and home tells it.
    ada.asServer(endTournament);
    EXPECT_TRUE(ada.shows("crestalCup", "standings-tournament-title")) << ada.whatIsThere();
    EXPECT_TRUE(ada.canTap("royaleButton")) << "also before the first battle";
    ada.tap("leadersButton");
    EXPECT_TRUE(ada.shows(crestalCupLeaderboardModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText(ada.user()->username));
    // No battle points are in the table yet, and the tab has a text of its own for that.
    ada.tapText("crestalCup", "tab-royale");
    EXPECT_TRUE(ada.shows("crestalCup", "nobody"));
    ada.press(Key::Back);
    ada.tap("tournamentsButton", 3);
    EXPECT_TRUE(ada.findsText("Nine")) << "the tournament that has counted: " << ada.whatIsThere();
    // Nobody plays this battle: the server is only told of a first place after three stages. The
    // message needs a variable for stats, because the server writes the points gained there; this
    // test reads them from the lobby instead.
    ada.asServer([](ServerCall& call) {
        std::optional<CrestalCupStats> stats;
        call.server.tell(call, CupBattleEnded{.rank = 1, .stages = 3, .scored = 6000, .stats = stats});
    });
    ada.press(Key::Back);
    EXPECT_TRUE(ada.canTap("tournamentsButton")) << "the lobby again: " << ada.whatIsThere();
    // The lobby was opened before the battle, so its points show whether it takes up news while
    // another page lies over it.
    EXPECT_TRUE(ada.textOf("royalePointsLabel").starts_with("25")) << "it has not stood still: " << ada.whatIsThere();
    ada.press(Key::Back);
    EXPECT_TRUE(readUntil(ada, crestalCupStandingsModal)) << "what it has brought: " << ada.whatIsThere();
    EXPECT_TRUE(readUntil(ada, mainMenuScreen)) << ada.whatIsThere();

    // The end: a notice with the place, and one page for all parts and what they have won.
    ada.killAndStart(13 * aDay);
    EXPECT_TRUE(readUntil(ada, crestalCupTimesUpModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.shows("crestalCup", "times-up-title"));
    ada.tap("resultsButton");
    EXPECT_TRUE(ada.shows(crestalCupEndingModal)) << ada.whatIsThere();
    for (const char* text : {"ending-title-overall", "standings-tournament-title", "standings-royale-title"})
        EXPECT_TRUE(ada.shows("crestalCup", text)) << ada.whatIsThere();
    EXPECT_NE(ada.textOf("prizes"), "") << "all that has been won";
    for (auto [tab, played] :
         {std::pair("tab-tournaments", "stats-tournaments-played"), std::pair("tab-royale", "stats-royales-played")}) {
        ada.tapText("crestalCup", tab);
        EXPECT_TRUE(ada.shows("crestalCup", played)) << ada.whatIsThere();
        EXPECT_TRUE(ada.textOf("gamesPlayed").ends_with("1")) << ada.textOf("gamesPlayed");
    }
    ada.tapText("common", "continue");
    EXPECT_TRUE(readUntil(ada, mainMenuScreen)) << ada.whatIsThere();
    // Going through the results must also have claimed the rewards of the cup. Grants with other
    // reasons may still wait, so the list need not be empty.
    for (auto& grant : ada.user()->rewards->rewardsToClaim) EXPECT_NE(grant->reason, GrantReason::crestalCupComplete);
    // This is a copy, so it stays as it is while the phone runs on and the user's data may change.
    const CrestalCupEntry ended = ada.user()->crestalCupUserData->completedEntries.back();
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("CrestalCupToaster"); }, 90)) << ada.whatIsThere();
    ada.tap("CrestalCupToaster", 2);
    World::Scope inHand(ada.world);
    EXPECT_TRUE(ada.findsText(ended.overallLocalizedCupName())) << "it stands in the history";
}

// The banner can be tapped even by a player who may not join; the tap then brings the reason.
TEST(CupByTouches, TheLowestLeagueSeesItLockedAndHearsWhy) {
    Phone ada;
    ada.asServer([](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 1; });
    ada.killAndStart();
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("CrestalCupToaster"); }, 90)) << ada.whatIsThere();
    EXPECT_TRUE(ada.shows("crestalCup", "toaster-locked")) << ada.whatIsThere();
    ada.tap("CrestalCupToaster");
    EXPECT_TRUE(ada.shows("crestalCup", "alert-locked-body")) << ada.whatIsThere();
}

// Of two cups that wait, the page tells of the one whose reward it is.
TEST(CupByTouches, TheEndShowsTheCupOfItsReward) {
    Phone ada;
    World::Scope inHand(ada.world);
    const auto cups = std::make_shared<CrestalCupUserData>();
    // Cup 7 began 28 days ago and cup 8 began 14 days ago, so both are over, the later one since a
    // day. Rank, score and reward id all come from the number, which makes a mix-up visible: 700
    // points against 800.
    for (int number : {7, 8}) {
        CrestalCupEntry cup{.crestalCupId = "cup.crestal." + std::to_string(number)};
        cup.startDate = ada.world.clock().utc() - (9 - number) * cupToCup, cup.endTime = cup.startDate + 13 * aDay;
        cup.crestalCupRank = number, cup.crestalCupScore = 100 * number, cup.rewardDefnIds = {number};
        cups->completedEntries.push_back(cup);
    }
    // User and sideband get the same object, so they cannot tell of different cups.
    ada.asServer([&](ServerCall& call) {
        call.player.change<User>().crestalCupUserData = call.sideband().crestalCupUserData = cups;
    });
    // The reward id leads to the cup, as each id stands in the rewardDefnIds of one entry only. In
    // the first round the page must say 700, although cup 8 ended later.
    for (int number : {7, 8}) {
        const auto grant = std::make_shared<CrestalCupRewardGrant>();
        grant->crestalCupRewardDefn.id = number;
        const auto closed = openAwaited(crestalCupEndingModal, {{}, {grant}});
        EXPECT_TRUE(ada.shows(crestalCupEndingModal)) << ada.whatIsThere();
        EXPECT_TRUE(ada.textOf("pointsValue").starts_with(std::to_string(100 * number))) << ada.textOf("pointsValue");
        ada.press(Key::Back);
        // Whoever opened the page waits for this answer, so closing it with Back has to give it.
        EXPECT_TRUE(closed.isResolved());
    }
}

// A round of a longer tournament is over, which goes on: its table, what it has brought in the cup, and home.
TEST(CupByTouches, ARoundBringsItsPoints) {
    Phone ada;
    comeToTheCup(ada);
    ASSERT_TRUE(ada.user()->crestalCupUserData && ada.user()->crestalCupUserData->activeEntry);
    World::Scope inHand(ada.world);
    // Whole weeks since that Monday make the id, as the division drops the rest. On 2026-05-13 at
    // 07:00 it is 128 days and an hour, so 18 weeks and "cup-18".
    const auto weeks = (ada.world.clock().utc() - *readInstant("2026-01-05T06:00:00Z")) / Duration(7 * aDay);
    const std::string id = "cup-" + std::to_string(weeks);
    ASSERT_TRUE(getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(id)) << id;
    ada.asServer([&](ServerCall& call) {
        auto grant = std::make_shared<TournamentStageRewardGrant>();
        grant->reason = GrantReason::tournamentStageComplete;
        grant->tournamentId = id;
        // The grant's own stats go into the message, so that the points gained land in the grant.
        // For this the server must be told before the grant is added.
        call.server.tell(call, CupTournamentEnded{.end = call.server.now(),
                                                  .result = {.tournamentId = id, .numStages = 2, .rank = 4},
                                                  .stats = grant->crestalCupStats});
        // The reward is empty: the grant has only the result and its points to tell of.
        addGrant(call, grant, Reward());
    });
    ada.killAndStart();
    // The order matters, as readUntil closes whatever is in front of the wanted view. A window
    // that came too early would be closed unseen, and the search for it would fail.
    for (const std::string_view path :
         std::initializer_list<std::string_view>{standingsScorecardModal, crestalCupStandingsModal, mainMenuScreen}) {
        EXPECT_TRUE(readUntil(ada, path)) << path << ": " << ada.whatIsThere();
        if (path != crestalCupStandingsModal) continue;
        EXPECT_TRUE(ada.runUntil([&] { return ada.textOf("pointsValueLabel").starts_with("60"); }))
            << ada.textOf("pointsValueLabel");
        // Two dashes are written where there is no place to show, so none may appear in this
        // table.
        EXPECT_FALSE(ada.findsText("--")) << "who has not moved: " << ada.textOf("crestalCupStandingItem");
    }
    // Walking through the windows has used up the grant, so nothing is left to be told again at
    // the next start.
    EXPECT_TRUE(ada.user()->rewards->rewardsToClaim.empty());
}

// The same window says how a result has moved the player in the league.
TEST(CupByTouches, AResultAlsoTellsOfTheLeague) {
    Phone ada;
    comeToTheCup(ada);
    ada.killAndStart(aDay);  // on its first day everybody climbs
    ASSERT_TRUE(readUntil(ada, mainMenuScreen)) << ada.whatIsThere();
    World::Scope inHand(ada.world);
    GolfFTUEManager::bagWasOpened();  // before that, nobody is told of leagues
    ada.asServer(endTournament);
    EXPECT_TRUE(readUntil(ada, crestalCupStandingsModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.shows("leagues", "tab.league")) << ada.textOf("leagueItem");
}

// Who does not want to see the results has heard on the notice what they have won, and hears of that cup no more.
TEST(CupByTouches, TheResultsCanBeLeftOut) {
    Phone ada;
    comeToTheCup(ada);
    ada.asServer(endTournament);
    ada.killAndStart(13 * aDay);
    ASSERT_TRUE(readUntil(ada, crestalCupTimesUpModal)) << ada.whatIsThere();
    // The prizes may be filled in later than the notice itself, so the label gets some time.
    EXPECT_TRUE(ada.runUntil([&] { return ada.textOf("prizes") != ""; }, 5)) << ada.whatIsThere();
    ada.press(Key::Back);
    // A window that would still follow gets the time to come up before the lobby is checked.
    ada.rest(5);
    EXPECT_TRUE(ada.canTap("playButton")) << "no other window: " << ada.whatIsThere();
    for (auto& grant : ada.user()->rewards->rewardsToClaim) EXPECT_NE(grant->reason, GrantReason::crestalCupComplete);
}

// Shortly before the end, tournaments are on that end after the cup.
TEST(CupByTouches, AnEntrySaysWhetherItStillCounts) {
    Phone ada;
    ada.asServer([](ServerCall& call) { giveMasteryPins(call, 50); });  // there is something to choose in the window
    comeToTheCup(ada);
    // The first pass runs on the cup's second day, the other half an hour before its end. The
    // restart at the foot of the loop makes the difference.
    for (const char* text : {"awards-points", "awards-too-late"}) {
        ada.play("TournamentWidget");
        // The entry may lie below what is visible, so the list is dragged up, at most 20 times.
        for (int i = 0; i < 20 && !ada.canTap("The Heron Nine"); ++i) ada.drag("tournaments", {0, -300});
        ada.tap("The Heron Nine");
        bool hasSign = false;  // players without pins see only this
        for (auto* sign : ada.world.findAll<CupSign>()) hasSign |= sign->node().isActiveInTree();
        // Compared as a string_view, because two plain char pointers would be compared by address
        // and not by text.
        EXPECT_EQ(hasSign, std::string_view(text) == "awards-points");
        ada.tap("continueButton");
        EXPECT_TRUE(ada.shows("crestalCup", text)) << text << ": " << ada.whatIsThere();
        ada.killAndStart(ada.user()->crestalCupUserData->activeEntry->endTime - 30min - ada.world.clock().utc());
        EXPECT_TRUE(readUntil(ada, mainMenuScreen)) << ada.whatIsThere();
    }
}

// Rows are used again for other cups: each shows its own numbers, wherever the list has been.
TEST(CupByTouches, ThirtyCupsEachWithItsOwnNumbers) {
    constexpr int howMany = 30;
    Phone ada;
    ada.asServer([](ServerCall& call) {
        User& user = call.player.change<User>();
        user.crestalCupUserData = std::make_shared<CrestalCupUserData>();
        for (int number = 1; number <= howMany; ++number) {
            CrestalCupEntry cup;
            cup.crestalCupId = "cup.crestal." + std::to_string(number);
            cup.crestalCupInstanceId = "history-" + std::to_string(number);
            // Number 30 began 14 days ago and number 1 began 420 days ago, so all are over. Ranks
            // and scores follow the number, and no two cups share one.
            cup.startDate = call.server.now() - (howMany + 1 - number) * cupToCup;
            cup.endTime = cup.startDate + 13 * aDay;
            cup.crestalCupRank = cup.tournamentRank = number;
            cup.crestalCupScore = 1000 + number, cup.tournamentScore = 2000 + number;
            cup.afterRead();
            user.crestalCupUserData->completedEntries.push_back(cup);
            CupGroup& group = call.server.shared().change<CupGroup>(cup.crestalCupInstanceId);
            group.crestalCupId = cup.crestalCupId;
            group.players = {
                {.userId = user.id, .tournaments = {{.displayName = "Open " + std::to_string(number), .rank = 1}}}};
            group.finalTable =
                CupGroup::Table{{.userId = user.id, .tournamentRank = number, .tournamentScore = 2000 + number}};
        }
        user.clientSettings->hasViewedCrestalCup = true;
        call.sideband().crestalCupUserData = user.crestalCupUserData;
    });
    // The flag is set for the phone's user as well as the server's, since a first visit would open
    // the rules instead.
    ada.user()->clientSettings->hasViewedCrestalCup = true;
    World::Scope inHand(ada.world);
    for (CrestalCupType part : {CrestalCupType::OVERALL, CrestalCupType::TOURNAMENT}) {
        loadWindow(crestalCupTrophyScreen, {ada.user()->id, part});
        ASSERT_TRUE(ada.shows(crestalCupTrophyScreen)) << ada.whatIsThere();
        ada.rest(2);
        const UIView* screen = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
        CrestalCupList* list = nullptr;
        // The screen may hold several such lists; the one that has data is the one on show.
        for (auto* found : screen->node().findAllBelow<CrestalCupList>())
            if (!found->getData().empty()) list = found;
        ASSERT_TRUE(list);
        ASSERT_EQ(list->getData().size(), std::size_t(howMany));
        // Down in steps of four (0, 4 to 28), then back up in steps of five (29, 24 to 4). So rows
        // get reused in both directions, and index 4 is visited twice.
        std::vector<int> way;
        for (int i = 0; i < howMany; i += 4) way.push_back(i);
        for (int i = howMany - 1; i >= 0; i -= 5) way.push_back(i);
        for (int index : way) {
            const auto cup = list->getData()[std::size_t(index)];
            // The newest cup stands on top: index 0 is number 30, index 29 is number 1.
            const int number = howMany - index;
            (void)list->verticalScrollTo(cup->position, Scrolling::AtOnce);
            ada.rest(0.3);
            auto* row = list->rowOf(*cup);
            ASSERT_TRUE(row) << number;
            // A row that is open by default must not be pressed, as that would close it.
            if (!cup->defaultExpandRow) row->onExpandPressed();
            ada.rest(1.5);
            // Asked for again, because opening may have laid the list out anew and given the cup
            // another row.
            row = list->rowOf(*cup);
            ASSERT_TRUE(row) << number;
            const bool isTournaments = part == CrestalCupType::TOURNAMENT;
            std::string texts;
            // The bar after each label keeps "Open 3|" from being found in "Open 30|".
            for (auto* label : row->node().findAllBelow<Label>()) texts += label->text() + "|";
            // The tournament score with its thousands comma: number 7 has 2007 and reads "2,007",
            // number 30 reads "2,030".
            EXPECT_NE(texts.find("2,0" + std::string(number < 10 ? "0" : "") + std::to_string(number)), texts.npos)
                << number << ": " << texts;
            EXPECT_EQ(texts.find("Open " + std::to_string(number) + "|") != texts.npos, isTournaments)
                << number << ": " << texts;
            // A row counts as open if it is taller than 70 percent of the one just opened. Exactly
            // one may be, so opening a row has to close the one before.
            int open = 0;
            for (auto& each : list->getData()) open += each->size() > cup->size() * 0.7f;
            EXPECT_EQ(open, 1) << "one row is open";
        }
    }
}
