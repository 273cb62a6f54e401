/*
 * Checks the banners that MenuEntries offers for tournaments and challenges as the clock moves.
 * The first test gives the phone its own events, sets the clock before, during and after "dawn",
 * and reads the captions from the banner sources; it also waits for the banner on the screen and
 * taps it to reach the tournament. The second looks for challenges by their id, before and after a
 * restart 400 days on.
 */
#include "../../PhoneHands.h"
#include "../../server/OwnEvents.h"
#include "PassTime.h"
#include "features/progression/GolfFTUEManager.h"
#include "menu/MenuEntries.h"
#include "round/RoundByTouches.h"

// What the strip at home tells of tournaments.
using namespace Game;

namespace {

// One that takes two hours, and one whose next time begins before the last one is over.
constexpr const char* events = R"({
    "dawn": {"first": "2026-05-01T02:00:00Z", "length": "PT2H", "entries": [{
        "name": {"en": "Dawn"}, "holes": [[{"course": "heron", "hole": 1}]],
        "config": {"openDuration": "PT2H", "closeDuration": "PT2H", "imageUrl": "/images/tournaments/cup.png",
            "divisions": [{"divisionType": "Amateur", "cost": {"price": 0, "currency": "Virtual"}, "stages": [{}]}]}}]},
    "daily": {"first": "2026-04-30T00:00:00Z", "interval": "PT12H", "length": "P1D", "entries": [{
        "name": {"en": "Daily"}, "holes": [[{"course": "heron", "hole": 2}]],
        "config": {"openDuration": "PT6H", "closeDuration": "PT6H", "imageUrl": "/images/tournaments/cup.png",
            "divisions": [{"divisionType": "Amateur", "cost": {"price": 0, "currency": "Virtual"}, "stages": [{}]}]}}]}})";

}

TEST(TournamentStrip, TellsWhatComesWhatIsOnAndWhatIsOver) {
    OwnEvents content("tournaments.json", events);
    Phone phone{*content};
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    const auto told = [&](const std::string& name) {  // its captions, one after the other
        // Each banner ends in ";", as in "Starts in 1h 29m;", so counting these counts the banners
        // of that name.
        std::string captions;
        for (auto& source : phone.world.part<MenuEntries>().banners)
            for (auto& banner : source.now())
                if (banner.title == name)
                    captions += banner.caption + (banner.countdown.empty() ? "" : " " + banner.countdown) + ";";
        return captions;
    };
    const auto at = [&](const char* hour) {
        passTimeUntil(phone.world, *readInstant("2026-05-01T" + std::string(hour) + "Z"));
        // This rest counts too: at 00:30:03 there are 1h 29m 57s left until 02:00, told as 1h 29m.
        phone.rest(3);
    };
    at("00:30:00");
    EXPECT_EQ(told("Dawn"), "Starts in 1h 29m;");
    // At 00:30 the one begun at noon the day before and the one begun at midnight both run, yet a
    // single banner is expected.
    EXPECT_EQ(std::ranges::count(told("Daily"), ';'), 1) << "two of them are on";
    EXPECT_TRUE(phone.runUntil([&] { return phone.textOf("titleLabel") == "Dawn"; }, 120)) << phone.whatIsThere();
    at("02:01:00");
    EXPECT_EQ(told("Dawn"), "Tournaments 1h 58m;");
    RoundByTouches round(phone, "dawn");
    ASSERT_TRUE(round.enter());
    while (round.waitForTurn()) round.hit();
    goBackTo(phone);
    at("04:01:00");
    goBackTo(phone);
    EXPECT_EQ(told("Dawn"), "Results;");
    // The button belongs to the banner on show, so the tap must wait until that is Dawn.
    ASSERT_TRUE(phone.runUntil([&] { return phone.textOf("titleLabel") == "Dawn"; }, 120)) << phone.whatIsThere();
    phone.tap("toasterButton", 2);
    EXPECT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
}

TEST(TournamentStrip, TellsOfAChallengeWhileItIsOpen) {
    Phone phone;
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    const auto isTold = [&](const std::string& challenge) {
        phone.rest(3);
        for (auto& source : phone.world.part<MenuEntries>().banners)
            for (auto& banner : source.now())
                if (banner.id == challenge) return true;
        return false;
    };
    EXPECT_TRUE(isTold("heron_short_game"));
    phone.killAndStart(std::chrono::days(400));  // it closes in between
    EXPECT_FALSE(isTold("heron_short_game"));
    EXPECT_TRUE(isTold("whisper_sprint")) << "this one stays open";
}
