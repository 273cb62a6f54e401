/*
 * Presses continue on the pages after a hole: two presses at once must lead from the scorecard to
 * the standings and no further, and one more press must leave the state.
 */
#include <gtest/gtest.h>

#include "RefereedRound.h"
#include "features/tournaments/TournamentHoleCompleteState.h"

using namespace Game;

// A page that is on its way is not skipped, however quickly the player presses.
TEST(HoleComplete, EachPressTurnsOnePage) {
    RefereedRound round;
    ASSERT_TRUE(round.enter() && round.waitForTurn() && round.playHole());
    auto& pages = *round.round()->node().findBelow<TournamentHoleCompleteStateUI>(Inactive::Include);
    auto& layer = *pages.node().findBelow<UILayer>(Inactive::Include);
    // Waits up to 10 for the page; the name alone isn't enough, the view must be `isShowing` as
    // well, since a page still on its way must not count.
    auto shows = [&](std::string_view page) {
        return round.PracticeRound::runUntil(
            [&] {
                const UIView* view = layer.getCurrentView();
                return view && view->name() == page && view->isShowing;
            },
            10);
    };
    ASSERT_TRUE(shows("scorecardView"));
    round.run(0.5);
    pages.onContinue();
    pages.onContinue();
    ASSERT_TRUE(shows("standingsView")) << "without a table, too";
    round.run(0.5);
    EXPECT_TRUE(round.inState<TournamentHoleCompleteState>());
    pages.onContinue();
    round.run(0.5);
    EXPECT_FALSE(round.inState<TournamentHoleCompleteState>());
}
