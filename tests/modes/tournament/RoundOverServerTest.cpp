/*
 * Plays a nine-hole tournament round by touches on one phone and compares the scores kept in
 * different places, until the standing is final and the main menu is back.
 */
#include "RoundByTouches.h"

using namespace Game;

// After every stroke the test's own tally, the card here, the server's card and the row in the standings say the same.
TEST(TournamentByTouches, NineHolesAreTheSameEverywhere) {
    Phone phone;
    RoundByTouches round(phone);
    ASSERT_TRUE(round.enter()) << phone.whatIsThere();
    std::vector<int> pars;
    for (auto& hole : round.running()->config->divisions[0].stages[0].holeInfo) pars.push_back(hole.par);
    ASSERT_EQ(pars.size(), 9u);
    auto agree = [&](std::vector<int> card) {
        // Works on a copy. A surplus entry is cut off, while a card that is too short is filled
        // with 0 and then differs from the tally.
        card.resize(round.tally.size());  // the next hole has begun there
        return card == round.tally;
    };
    while (round.waitForTurn()) {
        const auto before = round.tally;
        round.hit();
        ASSERT_TRUE(phone.runUntil([&] { return round.tally != before; }, 10)) << round.mode()->getDebuggingInfo();
        phone.rest(0.5);
        const auto server = round.onServer();
        const auto rows = round.rows();
        ASSERT_EQ(rows.size(), 1u);
        EXPECT_TRUE(agree(round.cardHere())) << ::testing::PrintToString(round.cardHere());
        if (server) EXPECT_TRUE(agree(RoundByTouches::strokesOn(server->card())));
        // Without a round on the server, all nine holes count as finished.
        const int thru = server ? int(server->holes.size()) : 9;
        EXPECT_EQ(rows[0].thruHole, thru);
        int score = 0;
        // Strokes 3 and 5 on two par 4 holes make -1 + 1 = 0.
        for (int hole = 0; hole < thru; ++hole) score += round.tally[std::size_t(hole)] - pars[std::size_t(hole)];
        EXPECT_EQ(rows[0].parScore, score);
        ASSERT_FALSE(testing::Test::HasFailure()) << ::testing::PrintToString(round.tally);
    }
    EXPECT_EQ(round.tally.size(), 9u) << (round.mode() ? round.mode()->getDebuggingInfo() : phone.whatIsThere());
    EXPECT_TRUE(phone.shows(BlueprintPaths::MainMenuScreen)) << phone.whatIsThere();
    EXPECT_TRUE(round.rows()[0].roundFinal);
}
