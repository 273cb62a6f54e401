/*
 * Plays tournament rounds on one phone and follows them on another, from the first ball to the way
 * home. The longest test measures how late Bob sees each shot and compares cards and balls, with
 * cuts if several holes are played. The shorter ones use WatchedStrokes for a lost ball, a pause
 * of the player and a hole begun anew. The last two watch someone who has already left, and a
 * resident on a server where nobody else plays.
 */
#include <cstdlib>

#include "../../Switches.h"
#include "GolfToWatch.h"
#include "WatchedStrokes.h"
#include "core/text/Translation.h"
#include "features/social/ProfilePicController.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "play/input/AimMarks.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

// Moves in 25 even steps with a wait of 1 before each, so step 5 lies at a fifth of the way. The
// game sees a drag and not a jump, and the wait at the end lets it act on the release.
void drag(Finger& finger, Vec2 from, Vec2 to) {
    constexpr int steps = 25;
    finger.touch(InputKind::PointerDown, from);
    for (int i = 1; i <= steps; ++i) {
        finger.wait(1);
        finger.touch(InputKind::PointerMove, from + (to - from) * (float(i) / steps));
    }
    finger.touch(InputKind::PointerUp, to);
    finger.wait(20);
}

void aimAside(RoundByTouches& round) {
    const Vec3 ball = round.mode()->getGolfer()->ball->position(), grip = FDCAimer::current()->Position();
    // (z, 0, -x) is the way turned by a right angle on the ground. With a grip 10 ahead of the
    // ball, at (0, 0, 10), the target is (4.5, 0, 8) from the ball, about 29 degrees aside.
    const Vec3 way = grip - ball;
    drag(*round.finger, round.finger->pixelsOf(grip),
         round.finger->pixelsOf(ball + Vec3(way.z, 0, -way.x) * 0.45f + way * 0.8f));
}

// The members depend on each other from top to bottom: the second phone joins the first, and the
// round is made while the first one's world is in scope.
struct TwoPhones {
    Phone first, second{Phone::Options{.with = &first}};
    World::Scope inHand{first.world};
    RoundByTouches itsRound{first};
};
// TwoPhones comes first among the bases, so the phones and the round exist by the time that
// WatchedStrokes is given them.
struct WatchedRoundOfTwo : private TwoPhones, WatchedStrokes {
    WatchedRoundOfTwo() : WatchedStrokes(first, second, itsRound) {}
};

// The switch reads into the argument itself, so the usual number comes back where the switch
// leaves it alone.
int numberOf(const Switch& wanted, int usual) {
    wanted.read(usual);
    return usual;
}

}

// WATCHED_HOLES=9 shows a whole round, with a ball that is changed, one aimed far aside, and a cut on either side.
TEST(Watching, OnePlayerSeesTheRoundOfTheOther) {
    const int holes = numberOf(switches::watchedHoles, 1);
    Phone ada, bob({.with = &ada});
    World::Scope inHand(ada.world);
    RoundByTouches round(ada);
    const auto info = round.running();
    ASSERT_TRUE(info);
    // Five of each ball, so that there is another one to change to later in the round.
    ada.asServer([](ServerCall& call) {
        RewardedItem balls;
        for (auto& [id, ball] : gameDataOf(call.server).ballProgressionConfig) balls.ballCardPacks.push_back({id, 5});
        giveReward(call, balls);
    });
    ASSERT_TRUE(round.enter());
    ASSERT_TRUE(round.waitForTurn()) << ada.whatIsThere();

    watch(bob, ada, info);

    using Times = std::map<std::pair<int, int>, double>;  // of balls on their way, by hole and shot
    Times played, seen;
    std::set<std::string> ballsPlayed, ballsSeen;
    // Far in the past, so that without a cut no shot falls into the time around it that is left
    // out below.
    double lastCut = -1000;
    std::vector<int> card;  // as Bob sees it
    const auto look = [](Phone& phone, Times& times, std::set<std::string>& balls, HoleGameMode* mode, int hole) {
        if (!mode || !mode->getGolfer() || !mode->getGolfer()->ball->isBallInMotion()) return;
        // Keeps the first frame in which the ball of this shot flies. Later frames of the same
        // flight change nothing.
        times.try_emplace({hole, mode->getShotNumber()}, phone.world.time.real);
        balls.insert(mode->getGolfer()->inventoryBall->ballId);
    };
    // Called in each frame on the way through runBoth(). It uses the variables above by reference,
    // so they have to outlive the playing.
    round.inEachFrame = [&] {
        if (auto* mode = round.mode()) look(ada, played, ballsPlayed, mode, mode->getCurrentHoleIndex());
        auto* mode = watchingMode(bob);
        if (!mode) return;
        look(bob, seen, ballsSeen, mode, mode->getCurrentHoleIndex());
        // Bob's card can only be read while it is shown. The last one read stays in card.
        if (!mode->isReadingCard()) return;
        const auto& shown = bob.world.find<TournamentHoleCompleteState>()->completeStateData;
        card = RoundByTouches::strokesOn(shown.matchScorecard->playerScorecards.at(shown.localUserId).holeScores);
    };
    auto runBoth = [&](auto isTrue, double atMost) {
        return ada.runUntil([&] { return round.inEachFrame(), isTrue(); }, atMost);
    };
    const auto cut = [&](Phone& phone) {
        phone.link->weather().isDown = true;
        phone.link->cutSockets();
        // Nothing ends this early, so the cut lasts for the full 20 while both phones are still
        // looked at.
        runBoth([] { return false; }, 20);
        phone.link->weather().isDown = false;
        // The time at which the cut ends, not the one at which it began. The limits around it
        // below count from here.
        lastCut = ada.world.time.real;
    };
    std::vector<int> hers;
    int lost = 0;
    Object listener;
    eventBus().Subscribe<GolfersBallSimCompleteEvent>(&listener, [&](const GolfersBallSimCompleteEvent&) {
        // Counts the strokes that could not be played on from. The number is only printed, to help
        // in judging a run.
        lost += round.mode() && round.mode()->getGolfer()->ball->shotRecorder->replay->results.isNonPlayable();
    });
    // Ends when enough holes are played or the mode is gone. The limit of 100 keeps a round that
    // never gets further from running forever.
    for (int stroke = 0; round.mode() && round.mode()->getCurrentHoleIndex() < holes && stroke < 100; ++stroke) {
        const bool isHerTurn = runBoth(
            [&] {
                // The card after a hole has to be tapped away, or Ada's next turn would not come.
                if (round.mode() && ada.canTap("continueButton")) ada.tap("continueButton", 0.5);
                return round.isTurn() || !round.mode();
            },
            90);
        if (!isHerTurn || !round.mode()) break;
        if (holes > 1 && stroke == 5) cut(bob);
        if (holes > 1 && stroke == 12) cut(ada);
        // The turn may have passed during a cut. The next pass waits for a new one, though this
        // one has used up a stroke.
        if (!round.isTurn()) continue;
        const auto& balls = ada.user()->inventory->balls;
        // Only before the first shot of the third hole, so a run needs at least three holes to
        // change the ball at all.
        if (holes > 1 && round.mode()->getShotNumber() == 0 && round.mode()->getCurrentHoleIndex() == 2)
            for (auto& [id, ball] : balls)
                if (id != round.mode()->getGolfer()->inventoryBall->ballId && ball->quantity > 0)
                    round.mode()->gear().setCorrectBallAndPublish(id, false);
        if (holes > 1 && (stroke == 3 || stroke == 9 || stroke == 15) && round.finger->canAim()) aimAside(round);
        round.hit();
        // The card is only there at times and empty otherwise, so the last one that says something
        // is kept. It is asked for both before and after the wait, as it may come and go in
        // between.
        if (const auto now = round.cardHere(); !now.empty()) hers = now;
        runBoth([&] { return round.isTurn() || !round.mode() || ada.canTap("continueButton"); }, 60);
        if (const auto now = round.cardHere(); !now.empty()) hers = now;
    }
    // Cut or filled with zeros to the holes that were asked for, as Bob's card is below, so that
    // the two can be compared.
    hers.resize(std::size_t(holes));
    // Bob runs behind Ada. He gets time to see the card of the last hole, unless he has been led
    // out already.
    runBoth([&] { return !watchingMode(bob) || (int(card.size()) >= holes && card[std::size_t(holes) - 1] > 0); }, 30);
    int expected = 0, shown = 0;
    double oldest = 0;  // seconds
    for (auto& [shot, at] : played) {
        const auto when = seen.find(shot);
        // A ball of a further hole may have been struck before the loop ended. It counts neither
        // as expected nor as missing.
        if (shot.first >= holes) continue;
        ++expected;
        if (when == seen.end()) continue;
        ++shown;
        // A cut of 20 ends at lastCut, so this leaves out shots from 5 before it began until 20
        // after it ended. They may come late; they are still counted as shown.
        if (at < lastCut - 25 || at > lastCut + 20) oldest = std::max(oldest, when->second - at);
    }
    std::printf("%d of %d shots seen, each at most %.1f s later; %d balls, %d shots went lost\n", shown, expected,
                oldest, int(ballsPlayed.size()), lost);
    EXPECT_LT(oldest, 10);
    // With a single hole there is no cut, so not one shot may be missing. With more, four may.
    EXPECT_GE(shown, expected - (holes > 1 ? 4 : 0));  // what a cut hides
    card.resize(std::size_t(holes));
    EXPECT_EQ(card, hers);
    EXPECT_EQ(ballsSeen, ballsPlayed);
    // Ada has stopped before the round is over, so Bob is still in it and has to leave by himself.
    if (holes < info->config->divisions.front().stages.front().numHoles()) {  // else Bob is thanked
        bob.press(Key::Back);
        EXPECT_TRUE(watchingMode(bob)) << "a round is left by its button";
        bob.tap("leaveButton");
        bob.tapText("common", "yes");
    }
    EXPECT_TRUE(bob.shows(mainMenuScreen)) << bob.whatIsThere();
}

TEST(Watching, ABallThatIsLostGoesBackForBoth) {
    WatchedRoundOfTwo both;
    both.begin();
    const auto isLost = [&] {
        return both.round.mode()->getGolfer()->ball->shotRecorder->replay->results.isNonPlayable();
    };
    bool wasLost = false;
    // How often it takes to lose a ball depends on the ground, so up to six strokes are tried. A
    // fatal failure inside play() ends the loop too.
    for (int stroke = 0; stroke < 6 && !wasLost && !HasFatalFailure(); ++stroke) {
        ASSERT_TRUE(both.runUntil([&] { return both.round.isTurn(); }, 60));
        // The second drag starts from where the first has left the grip, so the two turns add up
        // to far more than one.
        for (int i = 0; i < 2 && both.round.finger->canAim(); ++i) aimAside(both.round);
        both.play();
        wasLost = isLost();
    }
    ASSERT_TRUE(wasLost);
    both.play();
    // An ordinary stroke starts where the last one ended. Here the two places must lie apart,
    // because the lost ball was put back before the next stroke.
    EXPECT_GT(glm::distance(both.theirs.flights.back().from, both.theirs.flights[both.theirs.flights.size() - 2].to),
              1);
    Node* overBall = watchingMode(both.bob)->node().child("Bubble");
    // The button is searched for among inactive nodes too, since the bubble need not be showing at
    // this moment.
    ASSERT_TRUE(overBall);
    EXPECT_EQ(overBall->findBelow<ProfileButton>(Inactive::Include)->userId, both.ada.user()->id)
        << "not their own face";
}

// Ada puts her game aside for longer than Bob is left waiting, and he wants to go on all the same.
TEST(Watching, WhoStaysSeesTheNextShotOfAPlayerWhoComesBack) {
    WatchedRoundOfTwo both;
    both.begin();
    both.play();
    // Only Ada's world stands still. Bob's goes on, and so he comes to the question whether he
    // wants to leave.
    const auto putAside = [&](bool isAside) {
        World::Scope inHers(both.ada.world);
        both.ada.world.pause(isAside);
    };
    putAside(true);
    const auto isAsked = [&] { return both.bob.shows("replay", "watch.leave"); };
    ASSERT_TRUE(both.runUntil(isAsked, 70)) << both.bob.whatIsThere();
    both.bob.tapText("common", "no");
    putAside(false);
    ASSERT_TRUE(both.runUntil([&] { return both.round.isTurn(); }, 60)) << both.ada.whatIsThere();
    both.round.hit();
    const auto hasSeen = [&] {
        const auto &played = both.hers.flights, &seen = both.theirs.flights;
        // The lists may differ in length after the pause, so only the last places are compared.
        // Bob has one flight at least, since play() waited for it.
        return played.size() > 1 && !both.hers.wasFlying && !both.theirs.wasFlying &&
               glm::distance(seen.back().to, played.back().to) < 0.5f;  // feet
    };
    EXPECT_TRUE(both.runUntil(hasSeen, 60)) << both.bob.whatIsThere();
}

// Ada has tried the hole with a practice pin: from then on it counts.
TEST(Watching, AHoleBeginsAnewForBoth) {
    WatchedRoundOfTwo both;
    both.ada.asServer([](ServerCall& call) {
        RewardedItem pins;
        // Without a pin of this kind on the server Ada would have none to practise with.
        pins.specialPins[SpecialPin::PRACTICE_PIN] = 1;
        giveReward(call, pins);
    });
    both.begin();
    both.round.mode()->switchPractice(true);
    both.ada.rest(1);
    ASSERT_TRUE(both.round.mode()->isPractice());
    both.play();
    both.play();
    // The practice ball has to have come to rest, and the turn to be Ada's, before the hole is
    // begun anew.
    ASSERT_TRUE(both.runUntil([&] { return both.round.isTurn(); }, 60));
    both.round.mode()->switchPractice(false);
    both.runUntil([] { return false; }, 2);
    both.play();
    both.play();
    const auto& seen = both.theirs.flights;
    // Two balls of practice and two that count. The third is the first of the new attempt, so it
    // must match the first in place and number.
    ASSERT_EQ(seen.size(), 4u);
    EXPECT_LT(glm::distance(seen[2].from, seen[0].from), 0.5f) << "from the tee again";
    EXPECT_EQ(seen[2].stroke, seen[0].stroke);
}

// The player has left the round by the time that somebody wants to see it.
TEST(Watching, WhoFindsNothingIsHomeAgain) {
    Phone ada, bob({.with = &ada});
    World::Scope inHand(ada.world);
    RoundByTouches round(ada);
    const auto info = round.running();
    ASSERT_TRUE(round.enter());
    ASSERT_TRUE(round.waitForTurn()) << ada.whatIsThere();
    openTournament(bob, info);
    // Only the name is waited for and not the button's readiness, because Ada leaves the round
    // right after this.
    ASSERT_TRUE(
        bob.runUntil([&] { return bob.textOf("spectateButton").find(ada.user()->username) != std::string::npos; }, 40))
        << bob.whatIsThere();
    round.mode()->goBackToTournamentInfo();
    // Gives the server time to learn that she is gone, while Bob's page still has her name on the
    // button.
    ada.rest(2);
    bob.tap("spectateButton");
    bob.rest(15);
    // Bob is already in the mode and waits there for a round. None comes, and he is out of it
    // before 30 are over.
    EXPECT_TRUE(watchingMode(bob));
    bob.rest(15);
    EXPECT_FALSE(watchingMode(bob));
    World::Scope inOther(bob.world);
    EXPECT_TRUE(bob.findsText(translate("replay", "watch.nothing"))) << bob.whatIsThere();
    bob.press(Key::Back);
    EXPECT_TRUE(bob.canTap("playButton")) << bob.whatIsThere();
}

// A player who is alone on the server finds one of the residents, who are always there. WATCHED_TIMES=100 comes in a
// hundred times.
TEST(Watching, AResidentIsSeenFromAnyMoment) {
    GolfToWatch golf;
    Phone phone(golf.server);
    RoundByTouches round(phone);
    const int times = numberOf(switches::watchedTimes, 2);
    for (int i = 0; i < times; ++i) {
        // Asked anew in each pass, since time goes on between them and another tournament may be
        // running by then.
        const auto info = round.running();
        ASSERT_TRUE(info);
        openTournament(phone, info);
        ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("spectateButton"); }, 40)) << phone.whatIsThere();
        phone.tap("spectateButton");
        ASSERT_TRUE(phone.runUntil([&] { return watchingMode(phone) && watchingMode(phone)->getGolfer(); }, 30)) << i;
        const auto* mode = watchingMode(phone);
        using enum RecordedShotMode::ReplayModeState;
        // Bob's part falls to this phone, and it may come in while the resident's card is shown,
        // so either state is right.
        EXPECT_TRUE(phone.runUntil([&] { return mode->modeState() == PLAYING_SHOT || mode->isReadingCard(); }, 90))
            << i << " " << phone.whatIsThere();
        if (i == 0) {
            // Checks once that the ball really moves and the mode does not only say so. A card
            // that comes up meanwhile excuses it.
            const Vec3 from = mode->getGolfer()->ball->position();
            phone.rest(2);
            EXPECT_TRUE(mode->isReadingCard() || glm::distance(from, mode->getGolfer()->ball->position()) > 0.1f);
        }
        phone.tap("leaveButton");
        phone.tapText("common", "yes");
        ASSERT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
        // Shifts the moment of coming in: 0, 37, 14, 51, 28 and so on. As 37 and 60 share no
        // factor, sixty passes rest for each whole number from 0 to 59 once.
        phone.rest(i * 37 % 60);
    }
}
