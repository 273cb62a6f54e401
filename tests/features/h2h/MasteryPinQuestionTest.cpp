/*
 * Checks when the question whether to use a mastery pin comes up before a match, and that it comes
 * only once. Pins are given on the server, and a tappable useMasteryPinToggle on the phone counts
 * as the open question.
 */
#include "features/h2h/MatchStart.h"

#include "../../Phone.h"
#include "../clubs/ClubOnPhones.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/h2h/MatchScreens.h"
#include "features/store/server/Rewards.h"

using namespace Game;
using namespace std::chrono_literals;

static void givePins(Phone& phone, int pins) {
    phone.asServer([pins](ServerCall& call) {
        RewardedItem gift;
        gift.masteryPins = pins;
        giveReward(call, gift);
    });
}

// A player who has never had any is left alone.
TEST(MasteryPinQuestion, OffersMoreOnceADayToWhoHasNoneLeft) {
    Phone phone;
    // Closes the question again with Back if it came, so that no call leaves it open for the next
    // one.
    const auto isAsked = [&] {
        World::Scope inHand(phone.world);
        askForMasteryPin("Heron Lake").ifPossible();
        phone.rest();
        const bool isOpen = phone.canTap("useMasteryPinToggle");
        if (isOpen) phone.press(Key::Back);
        return isOpen;
    };
    EXPECT_FALSE(isAsked());
    givePins(phone, 1);
    EXPECT_TRUE(isAsked());
    // Makes a player who has had pins and has none left, unlike at the first check, where they had
    // never had any.
    phone.onServer().change<User>().courseMastery->masteryPinCount = 0;
    phone.killAndStart();
    EXPECT_FALSE(isAsked()) << "today they have been asked";
    phone.killAndStart(24h);
    EXPECT_TRUE(isAsked());
    EXPECT_FALSE(isAsked());
}

// What the match is worth to the club comes from the server, which may be silent for a while.
TEST(MasteryPinQuestion, ComesOnceHoweverOftenPlayIsTapped) {
    Phone phone;
    joinBestClub(phone);
    givePins(phone, 20);
    phone.startAnew();
    // Holds the answers back, so that Play is tapped again while the first tap may still be
    // waiting for them.
    phone.server.faults.heldCommands = {"GetGuildSeasonConfigCommand", "GetGuildInfoCommand",
                                        "GetGuildSeasonIdCommand"};
    phone.play("headToHeadButton");
    for (int i = 0; i < 2; ++i) {
        phone.tap("playFlag", 3);
        phone.tap("goOnButton");
    }
    phone.server.faults.heldCommands.clear();
    phone.server.releaseCommands();
    phone.rest(2);
    EXPECT_TRUE(phone.canTap("useMasteryPinToggle")) << phone.whatIsThere();
    phone.press(Key::Back);  // without pins, then
    phone.rest(2);
    EXPECT_FALSE(phone.canTap("useMasteryPinToggle"));
    EXPECT_TRUE(phone.shows(loadingVsMatch)) << phone.whatIsThere();
}
