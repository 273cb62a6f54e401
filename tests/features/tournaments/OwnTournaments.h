/*
 * Holds a fixture that drives tournaments by touches, from the menu to the end of a round. A test
 * goes through open(), then begin() or playOn(), and moves the server's time with passTimeTo().
 */
#pragma once
#include "../../PhoneHands.h"
#include "../../server/OwnEvents.h"
#include "PassTime.h"
#include "round/RoundByTouches.h"

namespace Game {

// Tournaments that the test writes as a host does, played from the menu on.
struct OwnTournaments : testing::Test {
    explicit OwnTournaments(const std::string& series) : events("tournaments.json", series) {}

    static TournamentServiceApi& service() { return getService<TournamentServiceApi>(); }
    void open(const std::string& name) {
        phone.play("TournamentWidget");
        ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
        phone.tap(name);
        ASSERT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
    }
    void begin() {
        phone.tap("continueButton");
        ASSERT_TRUE(isOnTheHole()) << phone.whatIsThere();
    }
    bool isOnTheHole() {
        return phone.runUntil([&] { return round.mode(); }, 20) && round.waitForTurn();
    }
    // A wasted stroke shoots, waits at most 600 frames until the finger can swing, and swings. If
    // the round ends early, the rest of them are dropped.
    void playOn(int wasted = 0) {  // to the round's end, with some strokes that go nowhere
        begin();
        for (; wasted > 0 && round.waitForTurn(); --wasted) {
            round.finger->shoot();
            for (int i = 0; i < 600 && !round.finger->canSwing(); ++i) phone.frame();
            round.finger->swing(200);
        }
        while (round.waitForTurn()) round.hit();
    }
    void goHome() {
        goBackTo(phone);
        ASSERT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
    }
    // Takes a time of 1 May 2026 in UTC, such as "01:59:58".
    void passTimeTo(const char* hour) {
        passTimeUntil(phone.world, *readInstant("2026-05-01T" + std::string(hour) + "Z"));
        phone.rest(12);
    }

    // The order matters: phone is built from events, and round from phone.
    OwnEvents events;
    Phone phone{*events};
    RoundByTouches round{phone};
};

}
