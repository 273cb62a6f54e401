/*
 * Drives one or two phones through the end of a match and into whatever follows: a rematch, the
 * menu, a restart or a tie-breaker. Matches are ended on the server with endHole, whose last
 * number decides the result for the named player: 1 loses, 0 is level, -1 wins. The tests then tap
 * buttons as a player would and compare the screens with what the server holds, above all coins,
 * tickets and the running match. Time passes only while a phone runs or rests, so the waits
 * between touches are part of each case.
 */
#include "../../Phone.h"
#include "../../Switches.h"
#include "EndedHole.h"
#include "PhoneInMatch.h"
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/text/RichText.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/MasteryPinEntryController.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/server/Rewards.h"
#include "menu/HolesToPlay.h"

// What comes after a match, by touches alone.
using namespace Game;

namespace {

struct TwoPhones : testing::Test {
    // Bob is built with a pointer to ada, so ada has to be declared first. They share her server
    // and her time: running or resting ada moves bob on as well, which is why the tests mostly
    // wait on ada alone.
    Phone ada, bob{{.with = &ada}};
    std::array<Phone*, 2> both{&ada, &bob};

    TwoPhones() {
        // Enough for the longest run: 275 cases with two matches each at a fee of 100 would cost
        // one player at most 55,000.
        for (Phone* phone : both)
            phone->asServer(
                [](ServerCall& call) { call.player.change<User>().globalProgress->virtualCoins = 100'000; });
    }
    std::int64_t coins() {
        // The sum over both players stays the same when a stake goes from the loser to the winner.
        // It changes when a fee is taken for a match that never ends.
        std::int64_t all = 0;
        for (Phone* phone : both) all += phone->onServer().get<User>().globalProgress->virtualCoins;
        return all;
    }
    std::string report() {
        std::string text;
        for (Phone* phone : both) {
            text += "\n" + phone->user()->username + " can tap" + phone->whatIsThere();
            // Goes through all matches on the shared server, finished ones included. sideOf gives
            // null for a match that the player is not in, and that match is passed over.
            for (auto& id : ada.server.shared().names<H2HMatch>())
                if (const H2HSide* side = ada.server.shared().change<H2HMatch>(id).sideOf(phone->user()->id))
                    text += ", in " + id + (side->rematch ? " they want another one" : "") +
                            (side->hasLeft ? " they have left" : "");
        }
        return text;
    }
    // From wherever the last match has left the player. There is always room for a bag, and only one tour is open.
    void goToTours(Phone& phone) {
        // Each try taps only the first button in the list that can be tapped, then rests so that
        // the next screen can come. The buttons that leave or close something stand first, so an
        // open dialog is gone before the way forward is tried. After eight tries without the flag
        // the test fails.
        for (int tries = 0; tries < 8 && !phone.canTap("playFlag"); ++tries) {
            for (const char* way : {"quietButton", "closeButton", "PrimaryButton", "playButton", "headToHeadButton"})
                if (phone.canTap(way)) {
                    phone.tap(way);
                    break;
                }
            phone.rest();
        }
        ASSERT_TRUE(phone.canTap("playFlag")) << phone.whatIsThere();
        phone.asServer([](ServerCall& call) {
            User& user = call.player.change<User>();
            user.mysteryBoxUserData = nullptr;
            if (user.h2hUserData) user.h2hUserData->entries.clear();
        });
    }
    // Ada loses this match, and both phones end on the results with the rematch button ready. A
    // failed ASSERT leaves only this method, so callers must check HasFatalFailure() before they
    // go on.
    void playToTheResults() {
        for (Phone* phone : both) goToTours(*phone);
        for (Phone* phone : both) phone->tap("playFlag", 0);
        // Without a match both ids are empty and therefore equal, so the check for an empty id is
        // needed or the wait would end at once.
        ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) == matchOf(bob); }, 5));
        ada.rest(8);
        endHole(ada.server, ada.user()->id, 1);
        for (Phone* phone : both) ASSERT_TRUE(phone->shows(matchResultsScreen)) << phone->whatIsThere();
        ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("nextButton") && bob.canTap("nextButton"); }, 5));
    }
};

enum class Wish { Again, AgainAndThenNot, AsksThePrice, Leaves, IsKilled };

// Carries out one wish from the results screen. Again is the only one that stays and waits for the
// rematch. AgainAndThenNot asks and takes it back 0.6 s later, AsksThePrice opens the choice of
// payment and closes it again, and both then leave by the quiet button like Leaves. Buttons that
// are not there are passed over, because the other player may have changed the screen already.
void follow(Phone& phone, Wish wish) {
    if (wish == Wish::IsKilled) return phone.killAndStart();
    // The other one may have left: then nobody asks for another match.
    if (wish != Wish::Leaves && phone.canTap("nextButton")) {
        phone.asServer(
            [wish](ServerCall& call) {  // only a player with a ticket is asked how to pay
                const auto& progress = call.player.change<User>().globalProgress;
                // The comparison gives one ticket or none, so tickets left from an earlier case
                // can't open the question of payment. The sideband takes the new number to the
                // phone before the button is tapped.
                progress->sponsorshipTicketsH2H = wish == Wish::AsksThePrice;
                call.sideband().globalProgress = progress;
            },
            0.1);
        phone.tap("nextButton", 0.6);
        if (wish == Wish::AsksThePrice) phone.tap("closeButton", 0.4);
    }
    if (wish != Wish::Again && phone.canTap("quietButton")) phone.tap("quietButton", 0);
}

}

// Each does what they like, in any order. MATCH_STATES=all tries each half second of the results.
TEST_F(TwoPhones, WhateverTheyWantThereIsAWayOn) {
    using enum Wish;
    constexpr Wish wishes[] = {Again, AgainAndThenNot, AsksThePrice, Leaves, IsKilled};
    const bool isThorough = bool(switches::matchStates);
    const std::int64_t before = coins();
    int number = 0;
    for (const Wish adas : wishes)
        for (const Wish bobs : wishes)
            for (double between = 0; between <= 5; between += 0.5) {
                // Five wishes by five wishes by eleven moments make 275 cases, of which the short
                // run takes every 43rd, seven in all. Case 43, for example, is Again for ada and
                // Leaves for bob after 5 s. 43 has no factor in common with 5 or 11, so the picks
                // spread over wishes and moments.
                if (!isThorough && number++ % 43 != 0) continue;
                SCOPED_TRACE(std::string(enumText(adas)) + " and after " + std::to_string(between) + " s " +
                             std::string(enumText(bobs)));
                playToTheResults();
                if (HasFatalFailure()) return;
                follow(ada, adas);
                ada.rest(between);
                follow(bob, bobs);
                ada.rest(13);  // a player who was killed has left after ten seconds
                // Either both are in the same rematch or neither is in one. One player alone in a
                // match is the failure looked for here.
                EXPECT_EQ(matchOf(ada), matchOf(bob)) << report();
                if (adas == Again && bobs == Again) EXPECT_NE(matchOf(ada), "") << report();
                // A rematch that has begun must be played to its end before the coins are
                // compared, because until then the stakes are with neither player.
                if (!matchOf(ada).empty()) {
                    ada.rest(8);
                    endHole(bob.server, bob.user()->id, 1);
                    ada.rest(8);
                }
                for (Phone* phone : both) goToTours(*phone);
                EXPECT_EQ(coins(), before) << "somebody has paid for a match that nobody has played";
                // The next case would start from the state that this one left behind, so the first
                // failure ends the test.
                if (HasFailure()) return;
            }
}

// "Added" stands there when the server says so.
TEST_F(TwoPhones, WhoIsGoneIsNotAdded) {
    playToTheResults();
    if (HasFatalFailure()) return;
    const std::string bobs = bob.user()->id;
    // Bob is removed on the server only. Ada's phone still shows him and the button, so the
    // refusal has to come from the server's answer.
    ada.asServer([&](ServerCall& call) { call.server.removePlayer(call.server.player(bobs)); });
    ada.tap("addFriendButton", 2);
    EXPECT_TRUE(ada.shows("common", "we-sorry.refused")) << ada.whatIsThere();
    EXPECT_FALSE(ada.shows("friends", "added"));
}

TEST_F(TwoPhones, WhoComesWhenTheOtherHasLeftIsOfferedNoRematch) {
    for (Phone* phone : both) goToTours(*phone);
    for (Phone* phone : both) phone->tap("playFlag", 0);
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) == matchOf(bob); }, 5));
    ada.rest(8);
    // Ada's phone misses the end of the match, and bob sees the results and leaves meanwhile. She
    // gets to her own results only when the link is back.
    ada.link->weather().isDown = true;
    endHole(ada.server, ada.user()->id, 1);
    ASSERT_TRUE(bob.runUntil([&] { return bob.canTap("quietButton"); }, 15)) << report();
    bob.tap("quietButton", 0.5);
    ada.link->weather().isDown = false;
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("quietButton"); }, 15)) << report();
    // Gives a button that comes late the time to appear, since the next check is that it is
    // absent.
    ada.rest(2);
    EXPECT_FALSE(ada.canTap("nextButton")) << report();
}

// The computer's golfers always play again, so the player alone decides.
TEST_F(TwoPhones, ARematchWithTheComputerIsPaidOnce) {
    using enum Wish;
    constexpr int fee = 100;
    const bool isThorough = bool(switches::matchStates);
    auto adas = [this] { return ada.onServer().get<User>().globalProgress->virtualCoins; };
    auto lose = [this] {
        ada.rest(8);
        endHole(ada.server, ada.user()->id, 1);
    };
    auto opponentsTrophies = [this] {
        const auto& players = ada.server.shared().get<MatchInfo>(matchOf(ada)).players;
        // The comparison is used as an index: if ada is player 0 it is true and picks player 1,
        // otherwise it picks player 0. This needs a running match, as matchOf is empty once the
        // match is complete.
        return players[players[0].userId == ada.user()->id].getTotalTrophies();
    };
    int number = 0;
    for (const Wish wish : {Again, AgainAndThenNot, AsksThePrice, Leaves, IsKilled})
        for (double moment = 0; moment <= 5; moment += 0.5) {
            // The short run takes cases 0, 17, 34 and 51 of 55: Again at once, AgainAndThenNot
            // after 3 s, Leaves after 0.5 s and IsKilled after 3.5 s.
            if (!isThorough && number++ % 17 != 0) continue;
            SCOPED_TRACE(std::string(enumText(wish)) + " after " + std::to_string(moment) + " s");
            goToTours(ada);
            if (HasFatalFailure()) return;
            const std::int64_t before = adas();
            ada.tap("playFlag", 0);
            ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty(); }, 15)) << report();
            const int theirs = opponentsTrophies();
            lose();
            ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("nextButton"); }, 15)) << report();
            ada.rest(moment);
            follow(ada, wish);
            ada.rest(13);
            const bool isAgain = !matchOf(ada).empty();
            // AgainAndThenNot is left open, because it depends on the moment whether the quiet
            // button can still be tapped before the rematch begins. The checks below go by what
            // really happened.
            if (wish != AgainAndThenNot) EXPECT_EQ(isAgain, wish == Again) << report();
            if (isAgain) EXPECT_GT(opponentsTrophies(), theirs) << "who has won begins the rematch with more";
            if (isAgain) lose(), ada.rest(8);
            goToTours(ada);
            // Ada loses every match here, so each one costs her the whole fee: 100 without a
            // rematch and 200 with one. A rematch that was called off must cost nothing.
            EXPECT_EQ(adas(), before - (isAgain ? 2 : 1) * fee) << report();
            if (HasFailure()) return;
        }
}

// Two friends can't lift each other up the tours: once a day it counts when one of them gives up before the first stroke.
TEST_F(TwoPhones, WhoWinsWithoutAStrokeReadsThatOnlyCoinsCount) {
    // The same two players meet twice on one day. The first time the win brings the +6 and no
    // notice; the second time both phones show the notice and the +6 is gone.
    for (const bool isAgain : {false, true}) {
        for (Phone* phone : both) goToTours(*phone);
        for (Phone* phone : both) phone->tap("playFlag", 0);
        ASSERT_TRUE(ada.runUntil([&] { return bob.canTap("settingsButton"); }, 30)) << report();
        bob.tap("settingsButton");
        bob.tap("plainButton");
        for (Phone* phone : both) {
            ASSERT_TRUE(phone->runUntil([&] { return phone->canTap("quietButton"); }, 15)) << report();
            EXPECT_EQ(phone->shows("game", "match.stake-only"), isAgain) << phone->whatIsThere();
            EXPECT_EQ(phone->findsText("+6"), !isAgain) << "what the winner gets: " << phone->whatIsThere();
        }
    }
}

// Whoever is level plays on at another flag than the last times, and comes back to neither hole in the next match.
TEST(Rematch, TieBreakersComeToNewFlags) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    std::set<std::pair<int, int>> flags;
    std::set<int> before;
    for (int match = 0; match < 3; ++match) {
        SCOPED_TRACE(match);
        const auto holes = getService<H2HServiceApi>().getCurrentMatchSession()->matchInfo->matchCourseInfo.holes;
        EXPECT_FALSE(before.contains(holes[0].hole)) << holes[0].hole << " was played just now";
        EXPECT_NE(holes[1].pin, holes[2].pin);
        // The tie-breaker is kept as hole and pin together, so the same hole with another pin
        // counts as new. Both holes are remembered, and the first hole of the next match may be
        // neither of them.
        flags.emplace(holes[1].hole, holes[1].pin), before = {holes[0].hole, holes[1].hole};
        endHole(phone.server, phone.user()->id, 0);
        const H2HMatch& its = runningMatchOf(phone.server, phone.user()->id);
        ASSERT_TRUE(phone.runUntil([&] { return its.holeIndex() == 1; }, 10));
        phone.rest(8);
        H2HMatch& running = runningMatchOf(phone.server, phone.user()->id);
        // The distances differ, 3 feet for the player and 9 for the resident, so this hole does
        // not end level too. Setting its end to now saves waiting for the clock.
        for (H2HSide& side : running.sides) side.feet = side.isResident ? 9 : 3, side.awaited.shotIndex = 1;
        running.holeEndsAt = phone.server.now();
        ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 15)) << phone.whatIsThere();
        phone.tap("nextButton", 14);
    }
    EXPECT_EQ(flags.size(), 3u);
}

// The settings still have the hole of the last match when the loading screen comes.
TEST(Rematch, TheLoadingScreenNamesNoOtherHole) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    for (int match = 0; match < 4; ++match) {
        endHole(phone.server, phone.user()->id, 1);
        ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 8)) << phone.whatIsThere();
        phone.tap("nextButton", 0);
        // Gathers every hole name that appears during the 14 s. A wrong one that is shown for a
        // moment and then replaced stays in the set and makes the comparison fail.
        std::set<std::string> named;
        phone.runUntil(
            [&] {
                for (HoleCaption* caption : phone.world.findAll<HoleCaption>())
                    for (Label* label : caption->node().findAllBelow<Label>())
                        if (label->name() == "holeLabel" && !label->isEmpty()) named.insert(label->text());
                return false;
            },
            14);
        const int played =
            getService<H2HServiceApi>().getCurrentMatchSession()->matchInfo->matchCourseInfo.holes[0].hole;
        EXPECT_EQ(named, std::set{translate("loading", "hole", {{"hole", std::to_string(played)}})});
    }
}

// It is agreed and paid when the link hangs: names and pictures come when they come.
TEST(Rematch, BeginsAlsoWhileTheLinkHangs) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    endHole(phone.server, phone.user()->id, 1);
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 8)) << phone.whatIsThere();
    phone.tap("nextButton", 0);
    ASSERT_TRUE(phone.runUntil([&] { return !matchOf(phone).empty(); }, 10)) << phone.whatIsThere();
    // The id is noted before the link hangs, so that the last check can tell this match from a new
    // one started after the link came back.
    const std::string agreed = matchOf(phone);
    phone.link->weather().isHanging = true;
    EXPECT_TRUE(phone.shows(loadingVsMatch)) << phone.whatIsThere();
    phone.rest(8);
    phone.link->weather().isHanging = false;
    EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("shootButton"); }, 40)) << phone.whatIsThere();
    EXPECT_EQ(matchOf(phone), agreed);
}

// The revenge is paid with a ticket, and a mastery pin goes into it.
TEST(Rematch, TicketsAndMasteryPinsCountOnce) {
    Phone phone;
    auto things = [&] {
        const User& user = phone.onServer().get<User>();
        return std::tuple(user.globalProgress->virtualCoins, user.globalProgress->sponsorshipTicketsH2H,
                          user.courseMastery ? user.courseMastery->masteryPinCount : 0);
    };
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    endHole(phone.server, phone.user()->id, 1);
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    phone.asServer([](ServerCall& call) {
        RewardedItem gift;
        gift.masteryPins = gift.sponsorshipTicketsH2H = 3;
        giveReward(call, gift);
    });
    // Taken after the gift, so the checks below see only what the rematch itself costs and brings.
    const auto [coins, tickets, pins] = things();
    phone.tap("nextButton");
    // The button's text is written with markup, but a tap looks for what can be read on the
    // screen, so the markup is taken out first.
    const std::string ticket = StoreUIUtil::priceOnButton({1, CurrencyType::SponsorshipTicketsH2H});
    phone.tap(encodeUtf8(parseRichText(ticket).text));
    ASSERT_TRUE(phone.shows(courseMasteryEnterModal)) << phone.whatIsThere();
    phone.rest(90);
    EXPECT_EQ(matchOf(phone), "") << "whoever thinks about it for long has lost nothing";
    phone.tap("useMasteryPinToggle");
    phone.tapText("menu", "play");
    phone.rest(8);
    // The ticket replaces the fee: the coins are untouched, and one ticket and one pin are gone.
    // Opening the choice and waiting 90 s has not taken a second one.
    EXPECT_EQ(things(), std::tuple(coins, tickets - 1, pins - 1)) << phone.whatIsThere();
    endHole(phone.server, phone.user()->id, -1);
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    phone.rest(2);
    // The rematch took no coins, so the difference is the whole prize: 200, and two per cent of it
    // for the mastery pin, makes 204.
    const auto purse = std::get<0>(things()) - coins;
    EXPECT_EQ(purse, 204) << "two per cent more";
    EXPECT_TRUE(phone.findsText("+204"));
}
