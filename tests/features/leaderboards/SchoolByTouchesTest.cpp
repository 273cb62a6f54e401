/*
 * Checks by touches that the school opens each feature after the right number of matches, that its
 * arrows lead to the right places and that its rewards are paid once. Most tests start with a
 * Pupil, a phone whose matches are reported to the server instead of being played, then tap their
 * way somewhere and look at the view in front. The tables of doors and shelves hold the expected
 * match counts. The helpers rely on each other's end state: play closes the unlock windows, and
 * the finds methods set out from home and go back there.
 */
#include "../../HolesOnly.h"
#include "../../Phone.h"
#include "../../play/Finger.h"
#include "../../server/OwnContent.h"
#include "../h2h/EndedHole.h"
#include "../h2h/PhoneInMatch.h"
#include "core/services/ServiceLocator.h"
#include "features/battles/BattleScreens.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/MasteryWindows.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "features/leaderboards/qschool/QSchoolRows.h"
#include "features/leaderboards/qschool/QSchoolScreenController.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/screens/MiniGamesScreenController.h"
#include "features/progression/Deeds.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "features/store/rewards/FreeRewardsScreenController.h"
#include "features/store/shop/StoreScreenController.h"
#include "features/tournaments/TournamentWindows.h"
#include "menu/MenuTabs.h"
#include "play/modes/GameModeManager.h"
#include "server/GameServer.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/BadgeController.h"

using namespace Game;

namespace {

// What the school opens, and after how many matches.
struct Door {
    const char* name;
    // The count at which the door is open; at one match less it must still be locked or hidden.
    int matches;
    // Asked of the school directly as well, so that the rule and the way through the screens are
    // checked separately.
    QSchoolUnlock feature;
    std::vector<std::string> way;  // what to tap, from home; one that ends in a slash is a link in a message
    std::string_view behind;       // the view that opens then; none where it is a page of the last one
    bool isHiddenBefore = false;   // home has no such way until then
};
using enum QSchoolUnlock;
// Doors may share a count or a feature: tournaments are reached by a button and by a link, both at
// 4. The pins name no view behind them, so for them only the absence of the lock is checked.
const std::vector<Door> doors{
    {"free rewards", 2, FreeRewards, {"FreeRewardsButton"}, freeRewardsScreen},
    {"leaderboards", 2, Leaderboard, {"LeaderboardsButton"}, leagueLeaderboardsModal},
    {"ball collection", 3, BallCollection, {"Bag", "Balls", "ballCollection"}, ballCollectionScreen},
    {"lucky shot", 3, LuckyShot, {"playButton", "MiniGamesCard", "playFlag"}, luckyShotGameMode},
    {"tournaments", 4, Tournaments, {"playButton", "TournamentWidget"}, tournamentHubScreen},
    {"a link to tournaments", 4, Tournaments, {"tournaments/"}, tournamentHubScreen},
    {"clubs", 6, CountryClubs, {"clubs"}, clubHouseScreen},
    {"pins", 8, PinBag, {"Bag", "Pins"}, {}},
    {"missions", 10, Seasons, {"missionsCard"}, missionsScreen, true},
    {"mini golf", 13, MiniGolf, {"playButton", "MiniGamesCard", "playButton"}, miniGolfGameMode},
    {"battles", 16, Battles, {"playButton", "BattleWidget"}, battleHomeScreen},
    {"course mastery", 22, CourseMastery, {"CourseMasteryToaster"}, courseMasteryScreen},
    {"the cup", 22, CrestalCup, {"CrestalCupToaster"}, crestalCupTrophyScreen, true}};

// A section of the store and the match count from which its row is listed. With 0 it is there for
// a new account.
struct Shelf {
    StoreSection section;
    int matches;
};
constexpr Shelf shelves[] = {{StoreSection::BAGS, 0},
                             {StoreSection::DAILY_CLUBS, 2},
                             {StoreSection::PINS, 8},
                             {StoreSection::SPECIAL_OFFER, 13}};

// Serves as a limit both ways: a hidden way must stay away for the whole time, and an open one has
// this long to turn up.
constexpr double bannersTakeTurns = 60;  // seconds until each has been there

// A new account, whose matches are played by telling the server of them.
struct Pupil : Phone {
    explicit Pupil(GameServer* server = nullptr) : Phone(Options{.server = server, .player = Player::HasLearned}) {
        World::Scope inHand(world);
        GolfFTUEManager::instance()->debugMarkAllStepsComplete();
        // The division is written straight into both copies, the phone's and the server's, because
        // no message carries this change from one to the other.
        for (User* each : {user().get(), &onServer().change<User>()})
            each->leagueUserData->maxDivisionIdReached = 2;  // in the first division the cup is not open
        user()->clientSettings->hasViewedCrestalCup = true;
        rest();
    }
    // Reports all the matches within one server call, then clears the windows that follow. It
    // hides Phone::play, which has to be called by its qualified name.
    void play(int matches) {
        asServer([matches](ServerCall& call) {
            for (int i = 0; i < matches; ++i)
                call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200});
        });
        closeUnlocks();
    }
    // What has opened is told at home by itself.
    void closeUnlocks() {
        // Rests before each look, since a window needs time to come up and closing one may bring
        // the next. It ends once 1.5 seconds pass without one, so after many matches at once it
        // may go round several times.
        for (rest(1.5); isUnder(qSchoolUnlockModal); rest(1.5)) press(Key::Back);
    }
    void goHome() {
        World::Scope inHand(world);
        // A running game mode, such as lucky shot, is left by loading the main menu. Otherwise
        // Back is pressed up to six times, and no more once home is reached. The comma keeps the
        // rest inside the condition.
        if (GameModeManager::getCurrentGameMode()) FlowManager::instance()->loadFrontEndScreen(mainMenuScreen), rest(3);
        for (int i = 0; i < 6 && !isHome(); ++i) press(Key::Back);
        EXPECT_TRUE(isHome()) << whatIsThere();
    }
    // The main menu with a popup over it does not count as home, so goHome goes on closing.
    bool isHome() {
        World::Scope inHand(world);
        const auto* popup = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
        const auto* screen = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
        return !popup && screen && screen->path == mainMenuScreen;
    }
    // Looks at the current popup only; a window covered by another one is not found.
    bool isUnder(std::string_view window) {
        World::Scope inHand(world);
        const auto* popup = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
        return popup && popup->path == window;
    }
    bool isLocked() { return isUnder(qSchoolLockedPopup); }
    // Follows the way until it ends or the lock shows up. The lock may come before the last tap,
    // and the remaining taps would then have nothing to hit. A link loses its slash first:
    // "tournaments/" is loaded as "tournaments".
    void go(const Door& door) {
        World::Scope inHand(world);
        for (auto& step : door.way)
            if (step.ends_with('/'))
                FlowManager::instance()->loadHyperlink(step.substr(0, step.size() - 1)), rest();
            else if (!isLocked())
                tap(step);
    }
    // The player is told how to get there, looks at the school, and is back where they were.
    void findsLocked(const Door& door) {
        SCOPED_TRACE(std::string(door.name) + " is locked");
        if (door.isHiddenBefore) {
            // Here the wait is expected to run out. There is nothing to tap and so no lock to see,
            // and the check ends at home.
            EXPECT_FALSE(runUntil([&] { return canTap(door.way.front()); }, bannersTakeTurns)) << whatIsThere();
            return;
        }
        go(door);
        // The next tap needs the popup's text, so this one stops the method. The calling test goes
        // on with its other doors.
        ASSERT_TRUE(isLocked()) << whatIsThere();
        tapText("qschool", "more");
        EXPECT_TRUE(shows(qSchoolScreen)) << whatIsThere();
        goHome();
    }
    void findsOpen(const Door& door) {
        SCOPED_TRACE(std::string(door.name) + " is open");
        // Going to the bag and back shows home afresh. Then the banner gets its time to come
        // round; the result of the wait is not checked here, but by what follows the taps.
        if (door.isHiddenBefore)
            tap("bag"), tap("home", 3), goHome(), runUntil([&] { return canTap(door.way.front()); }, bannersTakeTurns);
        go(door);
        EXPECT_FALSE(isLocked());
        EXPECT_TRUE(door.behind.empty() || shows(door.behind)) << whatIsThere();
        goHome();
    }
    // From the school, on the arrow of one of its steps.
    void followArrow(int step, const char* name) {
        // The step's position in the list and its name must belong together: the position brings
        // the row into view, and the name finds it by its translated title.
        World::Scope inHand(world);
        (void)world.find<QSchoolScreenController>()->node().findBelow<QorGeneralScrollAdapter>()->ScrollTo(step);
        rest();
        const std::string title = translate("qschool", std::string("unlocked.tier.title.") + name);
        for (auto* arrow : world.findAll<Element>()) {
            // The arrows of all rows share one node name, so the row above the arrow tells which
            // step it belongs to. Elements of that name outside a school row are passed over.
            const auto* row =
                arrow->node().name() == "detailsBtn" ? arrow->node().findAbove<QSchoolMissionItem>() : nullptr;
            // Returns right after the tap, because the elements gathered for this loop may be gone
            // once the arrow has led elsewhere.
            if (row && row->node().findBelow<Label>()->text() == title)
                return Finger(world, [this] { frame(); }).tap(*arrow), rest(3);
        }
        ADD_FAILURE() << "there is no step " << title;
    }
    // A popup goes before the screen beneath it, so the shop opened over the school is reported as
    // the shop. With neither there the result is empty.
    std::string inFront() {
        World::Scope inHand(world);
        const auto* popup = UIManager::viewOn(LayerType::Popups);
        const auto* view = popup ? popup : UIManager::viewOn(LayerType::Screen);
        return view ? view->path : "";
    }
    int waiting() { return int(user()->rewards->rewardsToClaim.size()); }
    // What the eight steps pay, but for what chance puts into a bag.
    std::string wealth() {
        // Reads the server's copy, so that it counts what was really paid and not what the phone
        // believes.
        const User& stored = onServer().get<User>();
        int cards = int(stored.inventory->clubs.size()), pins = 0;
        // A club counts as one card plus its upgrade points: two clubs with 0 and 4 points make 6.
        // The sum stays the same whichever clubs chance has dealt.
        for (auto& [id, club] : stored.inventory->clubs) cards += club->upgradePoints;
        for (auto& [id, pin] : stored.inventory->pins) pins += pin->quantity;
        return std::to_string(cards) + " club cards, " + std::to_string(pins) + " pins, " +
               std::to_string(stored.luckyShotUserData->shotsRemaining()) + " lucky shots, " +
               std::to_string(stored.globalProgress->sponsorshipTicketsTournament) + " tickets";
    }
    std::set<StoreSection> seesInTheStore() {
        tap("Shop", 2);
        std::set<StoreSection> seen;
        {
            World::Scope inHand(world);
            auto* store = UIManager::instance()->getUILayer(LayerType::Popups)->getView<StoreScreenController>();
            if (!store) return ADD_FAILURE() << whatIsThere(), seen;
            // Takes the sections from the list's data and not from the rows on view, so shelves
            // further down count without scrolling.
            for (auto& row : store->node().findBelow<StoreList>()->getData()) seen.insert(row->shelf.section);
        }
        goHome();
        return seen;
    }
};

}

// Each way is tried with the match before it opens and with the one that opens it; in between, the locks say the same.
TEST(SchoolByTouches, EachMatchOpensWhatTheTrackSays) {
    Pupil ada;
    // One account goes through all the counts, and 22 is the highest in the doors. A door with a
    // later count would need a longer loop, or it would not be tried.
    for (int matches = 0; matches <= 22; ++matches) {
        SCOPED_TRACE("after " + std::to_string(matches) + " matches");
        if (matches) ada.play(1);
        const auto seen = ada.seesInTheStore();
        for (auto& shelf : shelves)
            EXPECT_EQ(seen.contains(shelf.section), matches >= shelf.matches) << int(shelf.section);
        for (auto& door : doors) {
            // The rule is asked for each door in each round, while the slow walk by touches
            // happens in two: the clubs are found locked after 5 matches and open after 6.
            EXPECT_EQ(isUnlockedBySchool(door.feature), matches >= door.matches) << door.name;
            if (matches == door.matches) ada.findsOpen(door);
            if (matches == door.matches - 1) ada.findsLocked(door);
        }
    }
}

// Who goes to a page leaves the school. From a window, such as the shop, they come back to it.
TEST(SchoolByTouches, EachArrowLeadsToItsPlace) {
    struct Step {
        const char* name;
        // What is in front after the arrow, and after one press of Back from there.
        std::string_view place, behind = mainMenuScreen;
    };
    // The order is that of the school's list, as the index is handed to followArrow for scrolling.
    constexpr Step steps[] = {{"warm_up", storeScreen, qSchoolScreen},
                              {"lucky_day", modeSelectScreen},
                              {"big_stage", tournamentHubScreen},
                              {"club_house", clubHouseScreen},
                              {"ready_to_pin", storeScreen, qSchoolScreen},
                              {"first_season", missionsScreen},
                              {"short_game", storeScreen, qSchoolScreen},
                              {"battle_day", battleHomeScreen},
                              {"master_class", courseMasteryScreen, bagInventoryScreen}};
    Pupil ada;
    // Without a match the tournaments are locked, and their popup leads to the school from the
    // page of modes. The arrow then points to that very page, so it shows only if the school
    // closes.
    ada.tap("playButton"), ada.tap("TournamentWidget");
    ada.tapText("qschool", "more");
    ada.followArrow(1, "lucky_day");
    EXPECT_EQ(ada.inFront(), modeSelectScreen) << "the school lay over it";
    ada.goHome();
    // Enough for the last door, so that no arrow ends at a lock.
    ada.play(22);
    for (int i = 0; i < int(std::size(steps)); ++i) {
        SCOPED_TRACE(steps[i].name);
        ada.tap("qSchoolCard");
        ada.followArrow(i, steps[i].name);
        EXPECT_EQ(ada.inFront(), steps[i].place);
        ada.press(Key::Back);
        EXPECT_EQ(ada.inFront(), steps[i].behind);
        ada.goHome();
    }
}

// The claim, its answer or both are lost with the link, and the game may end as well. Whatever still waits is collected
// with another tap.
TEST(SchoolByTouches, EachRewardIsPaidOnce) {
    enum class Trouble { None, Cut, CutAndKilled };
    std::string wealth;
    // The run without trouble has to come first, because its wealth is the measure for the other
    // two.
    for (const Trouble trouble : {Trouble::None, Trouble::Cut, Trouble::CutAndKilled}) {
        SCOPED_TRACE(int(trouble));
        Pupil ada;
        ada.play(22);
        for (int step = 0; step < 8; ++step) {
            SCOPED_TRACE("step " + std::to_string(step));
            // Eight rewards wait at first, so after step 0 there should be 7 and after step 7
            // none. Another try is made only while this step's reward still waits; one that was
            // paid despite the break is not claimed again.
            for (int tries = 0; tries < 3 && ada.waiting() > 7 - step; ++tries) {
                if (!ada.shows(qSchoolScreen)) ada.tap("qSchoolCard");
                // The cut comes after 1, 2 or 3 messages in turn, so that it meets the claim at
                // different points. Later tries have no cut set for them.
                if (trouble != Trouble::None && tries == 0) ada.link->weather().messagesUntilCut = 1 + step % 3;
                ada.tapText("common", "collect");
                // Killed straight after the tap, before the phone has rested and could take in an
                // answer.
                if (trouble == Trouble::CutAndKilled && tries == 0) ada.killAndStart();
                ada.rest(3);
                while (ada.canTap("next")) ada.tap("next", 2);
                ada.closeUnlocks();
            }
            EXPECT_EQ(ada.waiting(), 7 - step) << ada.whatIsThere();
        }
        if (trouble == Trouble::None) wealth = ada.wealth();
        EXPECT_EQ(ada.wealth(), wealth);
    }
}

// One step's reward is claimed as the link breaks and the process is killed; the other one stays.
TEST(SchoolByTouches, AClaimTakesOnlyItsOwnReward) {
    Pupil ada;
    ada.play(3);
    // The steps at 2 and 3 matches have each left a reward.
    EXPECT_EQ(ada.waiting(), 2);
    const auto coins = ada.user()->globalProgress->virtualCoins;
    ada.tap("qSchoolCard");
    ada.link->weather().messagesUntilCut = 1;
    ada.tapText("common", "collect");
    ada.killAndStart();
    ada.rest(2);
    ada.tap("qSchoolCard");
    // Both outcomes are allowed here: with one reward left the server had the claim, with two it
    // has to be made again.
    if (ada.waiting() == 2) ada.tapText("common", "collect");  // the claim had never left the phone
    ada.rest(3);
    // The reward is paid once whichever way it went: 600 coins become 1600, while a second payment
    // would make 2600.
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins + 1000);
    EXPECT_EQ(ada.waiting(), 1);
    EXPECT_TRUE(ada.shows("qschool", "screen.item.complete")) << "the list is new after the claim";
}

// The page of pins is open long before course mastery.
TEST(SchoolByTouches, NoDotLeadsToWhatIsLocked) {
    Pupil ada;
    ada.play(8);
    ada.tap("Bag", 2);
    ada.tap("Pins", 2);
    // Counts the dots that are active together with all their parents; a hidden one may exist in
    // the tree as well.
    const auto dots = [&] {
        return std::ranges::count_if(ada.world.findAll<Element>(), [](auto* element) {
            return element->node().name() == "masteryPinGrowl" && element->node().isActiveInTree();
        });
    };
    // Proves that the page of pins is there, as no dots would also be found on a wrong page.
    EXPECT_TRUE(ada.shows("pins", "mastery-about")) << ada.whatIsThere();
    EXPECT_EQ(dots(), 0);
    ada.goHome();
    // Makes 22 matches in all, the count that opens course mastery.
    ada.play(14);
    ada.tap("Bag", 2);
    ada.tap("Pins", 2);
    EXPECT_EQ(dots(), 1) << "they have never been there";
}

// The results are left alone, however long somebody reads why they have lost, and so is the way to a rematch, for which
// the opponent waits. Whoever leaves the results hears what is new.
TEST(SchoolByTouches, WhatIsNewComesBehindTheResults) {
    // One short of the 16 that open battles, so the first lost match brings the news and the
    // second is played while it waits.
    constexpr int matchesBeforeBattles = 15;
    Pupil ada;
    ada.play(matchesBeforeBattles);
    ada.Phone::play("headToHeadButton");
    ada.tap("playFlag", 12);
    const auto lose = [&] {
        endHole(ada.server, ada.user()->id, 1);
        ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("nextButton"); }, 15)) << ada.whatIsThere();
        // Gives the unlock window ample time to appear, since looking at once would prove little.
        ada.rest(10);
        EXPECT_FALSE(ada.isUnder(qSchoolUnlockModal));
    };
    lose();
    const std::string first = matchOf(ada);
    ada.tap("nextButton", 0);
    // The match may be empty between the two, so the wait is for one that is there and differs
    // from the first.
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) != first; }, 15)) << ada.whatIsThere();
    ada.rest(12);
    lose();
    ada.tap("quietButton", 3);
    EXPECT_TRUE(ada.isUnder(qSchoolUnlockModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText("Battles"));
    ada.press(Key::Back);
    ada.goHome();
    // Leaves time for the window to come up again at home, which it must not do.
    ada.rest(5);
    EXPECT_FALSE(ada.isUnder(qSchoolUnlockModal)) << "they have read it";
}

// The host may let the school open the golf clubs, too. Until then the bag shows the balls.
TEST(SchoolByTouches, TheBagHasADotWhenItsClubsOpen) {
    // This world only lends its data folder. It has to outlive disk, which refers to a part of it.
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    std::string steps = *Folder("content").read("gamedata/qschool.json");
    const std::string_view first = "[\"FreeRewards\"";
    // Puts the club bag in front of the first step's features, giving ["ClubBag", "FreeRewards".
    // It therefore opens after 2 matches, and the file must contain exactly the text searched for.
    steps.insert(steps.find(first) + 1, "\"ClubBag\", ");
    GameServer server({.content = contentWith(disk, {{"gamedata/qschool.json", steps}}),
                       .made = holesOnly(disk),
                       .bundles = disk.at("bundles").string()});
    Pupil ada(&server);
    const auto hasDot = [&] {
        // Other tabs have badges too, so one counts only if it is active and sits below the tab
        // named bag.
        return std::ranges::any_of(ada.world.findAll<BadgeController>(), [](auto* badge) {
            const auto* tab = badge->node().template findAbove<MenuTab>();
            return tab && tab->name() == "bag" && badge->node().isActiveInTree();
        });
    };
    // Visits the bag first, so that a dot seen later comes from the matches and not from a bag
    // never opened.
    ada.tap("bag", 2);
    ada.tap("home", 2);
    EXPECT_FALSE(hasDot());
    ada.play(2);
    EXPECT_TRUE(hasDot());
    // Seeing the bag once is enough to take the dot away.
    ada.tap("bag", 2);
    ada.tap("home", 2);
    EXPECT_FALSE(hasDot());
}
