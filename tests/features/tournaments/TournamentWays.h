/*
 * Gives tests a phone, a finger on it and the steps from home to the hub, on to a tournament's
 * page and to the course. openHub() comes before openTournament(). An ASSERT that fails in either
 * ends that step alone, so a test that must stop has to ask HasFatalFailure() itself.
 */
#pragma once
#include "../../PhoneHands.h"
#include "PassTime.h"
#include "features/tournaments/round/RoundByTouches.h"

namespace Game {

// The way from home to a tournament, by touches.
struct TournamentWays : testing::Test {
    Phone phone;
    // Takes phone.world when it is built, so phone must be declared before it.
    Finger finger{phone.world, [this] { phone.frame(); }};

    // Null unless the current game mode is a tournament.
    static TournamentGameModeController* round() {
        return dynamic_cast<TournamentGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    void openHub() {
        phone.reachMenu();
        phone.play("TournamentWidget");
        ASSERT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    }
    void openTournament(const char* name = "The Heron Nine") {
        phone.runUntil([&] { return phone.canTap(name); }, 2);
        for (int i = 0; i < 20 && !phone.canTap(name); ++i) phone.drag("tournaments", {0, -300});
        phone.tap(name);
        ASSERT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
    }
    void setClock(Instant now) {  // the wall clock alone, as after a sleep
        passTimeUntil(phone.world, now);
    }
    bool standsOnTheCourse() {
        return phone.runUntil([&] { return round() && (finger.canAim() || finger.canPutt()); }, 60);
    }
};

}
