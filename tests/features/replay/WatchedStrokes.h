/*
 * Compares a tournament round stroke by stroke while one phone plays it and another watches.
 * begin() brings Ada to her turn, lets Bob find her and then has both phones looked at in each
 * frame. play() strikes one ball and comes back only when it has come to rest on both. A flight is
 * noticed by the change from rest to motion, so frames in which nobody looks can lose one.
 */
#pragma once
#include "../tournaments/round/RoundByTouches.h"
#include "features/replay/play/ReplayTournamentGameModeController.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/views/FlowManager.h"

namespace Game {

// Null when the phone shows anything but a watched round, so it also tells whether somebody is
// still watching.
inline ReplayTournamentGameModeController* watchingMode(Phone& phone) {
    World::Scope inHand(phone.world);
    return dynamic_cast<ReplayTournamentGameModeController*>(GameModeManager::getCurrentGameMode());
}

// The ASSERT leaves only this function. A caller goes on after a failure unless it checks for one.
inline void openTournament(Phone& phone, const TournamentInfoPointer& info) {
    World::Scope inHand(phone.world);
    FlowManager::instance()->loadFrontEndScreen(tournamentInfoScreen, {info}).orTold();
    ASSERT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
}

// Bob finds Ada on the tournament's page and watches.
inline void watch(Phone& bob, Phone& ada, const TournamentInfoPointer& info) {
    openTournament(bob, info);
    const auto showsHer = [&] {  // until Bob is told anew it may be a resident
        return bob.canTap("spectateButton") &&
               bob.textOf("spectateButton").find(ada.user()->username) != std::string::npos;
    };
    ASSERT_TRUE(bob.runUntil(showsHer, 90)) << bob.whatIsThere();
    bob.tap("spectateButton");
    ASSERT_TRUE(bob.runUntil([&] { return watchingMode(bob) && watchingMode(bob)->getGolfer(); }, 30));
}

// Ada plays and Bob watches. Bob has to see each of Ada's balls before Ada goes on.
struct WatchedStrokes {
    struct Flight {
        int stroke = 0;
        Vec3 from, to;
    };
    struct Eyes {
        std::vector<Flight> flights;
        Vec3 last;
        bool wasFlying = false;
        void look(const HoleGameMode* mode) {
            if (!mode || !mode->getGolfer()) return;
            const Ball& ball = *mode->getGolfer()->ball;
            const bool isFlying = ball.isBallInMotion();
            // The ball has already moved in this frame, so the flight starts from the position of
            // the frame before. The end is the same for now and follows the ball below.
            if (isFlying && !wasFlying) flights.push_back({mode->getShotNumber(), last, last});
            // wasFlying becomes true only in a frame that has added a flight or followed one, so
            // the list cannot be empty here.
            if (wasFlying) flights.back().to = ball.position();  // also in the first frame of its rest
            wasFlying = isFlying, last = ball.position();
        }
    };

    WatchedStrokes(Phone& ada, Phone& bob, RoundByTouches& round) : ada(ada), bob(bob), round(round) {}

    Phone &ada, &bob;
    RoundByTouches& round;
    Eyes hers, theirs;

    void begin() {
        const auto info = round.running();
        ASSERT_TRUE(info && round.enter() && round.waitForTurn()) << ada.whatIsThere();
        watch(bob, ada, info);
        // Set only after Bob is there, so both lists start empty together. It holds this object,
        // which has to live as long as frames are run.
        round.inEachFrame = [this] { hers.look(round.mode()), theirs.look(watchingMode(bob)); };
    }
    // Looks at both phones before it asks the condition, so that the condition knows of the newest
    // frame. begin() must have come first.
    bool runUntil(const std::function<bool()>& isTrue, double atMost) {
        return ada.runUntil([&] { return round.inEachFrame(), isTrue(); }, atMost);
    }
    void play() {
        ASSERT_TRUE(runUntil([&] { return round.isTurn(); }, 60)) << ada.whatIsThere();
        const std::size_t before = hers.flights.size();
        round.hit();
        // More flights than before the stroke, and none under way: the new ball has come to rest
        // for these eyes.
        const auto hasSeen = [&](const Eyes& eyes) { return eyes.flights.size() > before && !eyes.wasFlying; };
        ASSERT_TRUE(runUntil([&] { return hasSeen(hers) && hasSeen(theirs); }, 60)) << before;
        const Flight &played = hers.flights.back(), &seen = theirs.flights.back();
        // The numbers have to agree as well. Otherwise the last flights could be of two different
        // strokes.
        EXPECT_EQ(theirs.flights.size(), hers.flights.size());
        EXPECT_EQ(seen.stroke, played.stroke);
        EXPECT_LT(glm::distance(seen.from, played.from), 0.5f) << before;  // feet
        EXPECT_LT(glm::distance(seen.to, played.to), 0.5f) << before;
    }
};

}
