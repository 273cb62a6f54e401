#include "RoundClient.h"
#include "features/progression/Deeds.h"
#include "features/tournaments/service/TournamentRoundPage.h"
#include "features/tournaments/service/TournamentTablePage.h"

using namespace Game;

namespace {

std::vector<int> strokesOn(const std::vector<MatchScorecard::HoleScore>& card) {
    std::vector<int> strokes;
    for (auto& hole : card) strokes.push_back(hole.strokes);
    return strokes;
}

struct ARound : testing::Test {
    RoundClient ada{"Ada"};
    std::string id = ada.running()->id;
    std::string adas = ada.user().id;

    auto rowsOf(RoundClient& client) {
        auto rows = client.table(id);
        std::erase_if(rows, [&](auto& row) { return row.userId != client.user().id; });
        return rows;
    }
};

}

TEST_F(ARound, NineHolesAreOneCardOneRowAndOneEntry) {
    ada.strokes = [](int hole, int shot) { return Stroke{.isHoled = shot == 2 + hole % 3}; };
    ASSERT_EQ(ada.play(id), "") << ada.report();
    ASSERT_TRUE(ada.entry(id)->activeMatch);
    EXPECT_EQ(rowsOf(ada).size(), 1u);
    for (int holes = 1; holes <= 9; ++holes) {
        ASSERT_TRUE(ada.playUntil([&] {
            const auto last = ada.session()->lastHoleCompleteEvent;
            return last && last->holeIndex == holes - 1;
        })) << holes;
        const auto rows = rowsOf(ada);
        ASSERT_EQ(rows.size(), 1u);
        EXPECT_EQ(rows[0].thruHole, holes);
        EXPECT_EQ(rows[0].roundFinal, holes == 9);
        EXPECT_TRUE(rows[0].rank);
    }
    EXPECT_EQ(ada.end(), FinalMatchStatus::COMPLETE);
    EXPECT_EQ(strokesOn(ada.card()), (std::vector{3, 4, 5, 3, 4, 5, 3, 4, 5}));
    EXPECT_EQ(rowsOf(ada)[0].parScore, 0);
    ada.run(1);
    EXPECT_FALSE(ada.entry(id)->activeMatch);
    EXPECT_EQ(ada.entry(id)->getStageRoundsCompleted(0), 1);
    EXPECT_TRUE(ada.player().names<TournamentRound>().empty());
    EXPECT_EQ(ada.failure(), "");
}

// The game is killed, with or without its last shot on the way: it goes on where the ball lies.
TEST_F(ARound, GoesOnWhereTheBallLies) {
    ASSERT_EQ(ada.play(id), "");
    ASSERT_TRUE(ada.playUntil([&] { return ada.shotAt == RoundClient::Shot{1, 0, 1}; }));
    ada.startAnew();
    ASSERT_EQ(ada.resume(id), "") << ada.report();
    const auto hole = ada.session()->lastHoleStartedEvent;
    ASSERT_TRUE(hole);
    EXPECT_EQ(hole->holeIndex, 1);
    EXPECT_EQ(hole->playerStates.at(adas).lastShotInfo->ballSetupData.pos, Vec3(1, 1, 100));
    EXPECT_EQ(ada.session()->getPlayerEvents(0).getShotIndex(), 2);
    EXPECT_EQ(strokesOn(ada.card()), (std::vector{4, 2}));
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }));
    EXPECT_EQ(strokesOn(ada.card()), std::vector(9, 4));
}
