/*
 * Watches an opponent's holes through WaitForGameCompleteState and checks that shots are filmed,
 * results are told and the end is reported once. WatchedHole does the playing and counting:
 * enter() begins a watch, frame() advances it, and the tests read its counters. The parameterised
 * test records an undisturbed watch, then repeats it up to chosen frames and ends the wait there
 * in one of four ways. The last two tests cover the way through black and a wait that is entered
 * from its own done event.
 */
#include "WatchedHole.h"

#include "../../Switches.h"
#include "models/HoleResult.h"
#include "play/states/MessageStates.h"
#include "ui/views/UIManager.h"

namespace Game {

TEST(WaitForGameCompleteState, ShowsEachShotAndResultOfAHoleAndIsDoneOnce) {
    const struct {
        const char* course;
        int hole, par;
    } holes[] = {{"whisper", 3, 3}, {"whisper", 1, 4}, {"heron", 4, 5}};
    for (auto& [course, hole, par] : holes) {
        SCOPED_TRACE(std::string(course) + " " + std::to_string(hole));
        WatchedHole round(course, hole, par);
        ASSERT_FALSE(round.shots.empty());
        const int strokes = int(round.shots.size());
        round.enter();
        // At 60 frames a second this leaves three minutes for the hole.
        for (int i = 0; i < 180 * 60 && !round.done; ++i) round.frame(6);
        EXPECT_EQ(round.played, strokes);
        EXPECT_EQ(round.filmed, strokes);
        EXPECT_EQ(round.messages, strokes);
        // Five more seconds, in which a second done event or a repeated message would show up in
        // the counts.
        for (int i = 0; i < 5 * 60; ++i) round.frame(6);
        EXPECT_EQ(round.done, 1);
        EXPECT_EQ(round.messages, strokes);
    }
}

enum class Way { Left, Cancelled, Stopped, EnteredAgain };

struct WaitMoments : testing::TestWithParam<Way> {};

// A wait that has ended films and tells nothing more, and the next one ends by itself. In each moment of a drive and a
// putt: as it begins, in its middle and as it ends. `WATCH_MOMENTS=all`: after each frame.
TEST_P(WaitMoments, EndForGood) {
    const bool isThorough = bool(switches::watchMoments);
    const float pace = isThorough ? 1 / 30.0f : 1 / 15.0f;
    constexpr double pause = 4;
    WatchedHole round("whisper", 3, 3);
    ASSERT_GE(round.shots.size(), 2u);
    // Keeps the first and the last shot. With just two the range is empty, and with fewer it would
    // be invalid, hence the assertion above.
    round.shots.erase(round.shots.begin() + 1, round.shots.end() - 1);
    auto& elsewhere = round.states.createGameState<PlaceGolferState>(round.mode());

    std::vector<std::string> moments;  // after each frame of a watch that nobody disturbs
    round.enter();
    // The moment is noted after each frame, the one that brings the end included. So moments[i] is
    // reached again by playing i + 1 frames, as the loop further down does.
    for (round.done = 0; !round.done && moments.size() < 3000; moments.push_back(round.moment()))
        round.frame(pause, pace);
    ASSERT_EQ(round.done, 1);
    std::set<std::size_t> frames;
    // Finds each run of equal moments, from begin up to but not including end, and picks its
    // first, middle and last frame. A run from 10 to 20 gives the frames 10, 15 and 19.
    for (std::size_t begin = 0, end = 0; begin + 1 < moments.size(); begin = end) {
        while (end < moments.size() && moments[end] == moments[begin]) ++end;
        for (std::size_t i = begin; i < end; ++i)
            if (isThorough || i == begin || i == (begin + end) / 2 || i + 1 == end) frames.insert(i);
    }
    frames.erase(moments.size() - 1);  // it is over
    std::cout << std::set(moments.begin(), moments.end()).size() << " moments, left in " << frames.size()
              << " frames\n";

    for (const std::size_t frame : frames) {
        SCOPED_TRACE(moments[frame] + ", frame " + std::to_string(frame));
        round.enter();
        for (std::size_t i = 0; i <= frame; ++i) round.frame(pause, pace);
        // The repeated watch has to match the recorded one frame by frame, or the wait would be
        // ended in another moment than the trace says.
        ASSERT_EQ(round.moment(), moments[frame]);
        round.done = 0;
        switch (GetParam()) {
            case Way::Left: round.states.setGameState(elsewhere); break;
            case Way::Cancelled: round.states.cancelCurrentGameState(); break;
            case Way::Stopped: round.wait->stopWait(); break;
            case Way::EnteredAgain: round.states.setGameState(*round.wait); break;
        }
        round.cuts = round.messages = 0;
        // The counters start anew after the wait was ended. With this flag cleared as well, a
        // message that is still on the screen counts as a new one.
        round.wasMessageShown = false;
        if (GetParam() == Way::EnteredAgain) {
            // The wait is entered again without teeing up, so the hole goes on. If one of two
            // results was told before, one message is still to come.
            const int toCome = int(round.shots.size()) - round.told;
            for (int i = 0; i < 1500 && !round.done; ++i) round.frame(pause, pace);
            EXPECT_EQ(round.messages, toCome) << "each result that was not told before, once";
        } else {
            // The opponent plays on until a shot has come to rest, for at most 900 frames, because
            // a flying or landing ball is what an ended wait might still film or tell.
            for (int i = 0; i < 900 && (!round.told || round.opponent->ball->isBallInMotion()); ++i)
                round.frame(pause, pace);
            for (int i = 0; i < 15; ++i) round.frame(pause, pace);
            EXPECT_EQ(round.cuts, 0);
            EXPECT_EQ(round.messages, 0);
            EXPECT_FALSE(round.isNamed());
            // Stopping the wait reports its end, once. Leaving and cancelling it report nothing.
            EXPECT_EQ(round.done, GetParam() == Way::Stopped);

            round.done = 0;
            round.states.setGameState(*round.wait);
            // Lets the new wait end without a ball in the cup. round.enter() would clear this and
            // tee up again, so the state is set directly.
            round.wait->isOver = true;
            for (int i = 0; i < 1500 && !round.done; ++i) round.frame(pause, pace);
        }
        for (int i = 0; i < 5; ++i) round.frame(pause, pace);
        EXPECT_EQ(round.done, 1);
    }
}
INSTANTIATE_TEST_SUITE_P(WaitForGameCompleteState, WaitMoments,
                         testing::Values(Way::Left, Way::Cancelled, Way::Stopped, Way::EnteredAgain));

// The wait begins with a way through black. The opponent's ball may come to rest meanwhile, or just at its end.
TEST(WaitForGameCompleteState, TellsNoResultInTheDark) {
    for (const bool isBlack : {false, true}) {
        SCOPED_TRACE(isBlack ? "at its end" : "on the way");
        WatchedHole round("whisper", 3, 3);
        round.enter();
        // So long a pause keeps the golfer from playing during the 660 frames, or 11 seconds, that
        // a pass takes at most. The result raised by hand is then the only one.
        constexpr double never = 60;
        // One pass goes on until the film is over, when the screen is black. The other stops after
        // a second, while it is still clear.
        for (int i = 0; i < (isBlack ? 600 : 60) && !round.isFilmOver; ++i) round.frame(never);
        EXPECT_EQ(UIManager::instance()->getFadeOpacity(), isBlack ? 1 : 0);
        round.mode()->raiseShotResultsComplete(*round.opponent->ball, HoleResult::Par, nullptr, 3);
        for (int i = 0; i < 60; ++i) round.frame(never);
        EXPECT_TRUE(round.isMessageShown());
        EXPECT_EQ(UIManager::instance()->getFadeOpacity(), 0);
    }
}

// Code that hears that a wait is done may begin the next one at once.
TEST(WaitForGameCompleteState, MayBeEnteredWithinItsOwnEnd) {
    WatchedHole round("whisper", 3, 3);
    round.entersAgain = true;
    round.enter();
    round.wait->stopWait();
    // The handler has entered the wait again before stopWait() returns, so the marks of the old
    // end must not be found on the new wait.
    EXPECT_FALSE(round.wait->isComplete());
    EXPECT_FALSE(round.wait->cancelled);
}

}
