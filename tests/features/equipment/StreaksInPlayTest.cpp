/*
 * Checks what becomes of a row of birdies on a course when a match or a battle follows. Birdies
 * are first reported straight to the server, then test clients play a game to its end, and the
 * streak is read from the server's own record of the player. The match test runs through a table
 * of endings.
 */
#include "../battles/BattleClient.h"
#include "../h2h/MatchClient.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/progression/Deeds.h"

using namespace Game;

namespace {

// Three strokes on a par 4 are one below par, so each hole adds one to the streak at or below -1.
// Progress is kept by course: the later game must be played on the same one.
void playBirdies(LocalGame& game, const std::string& course, int count) {
    game.asServer([&](ServerCall& call) {
        for (int i = 0; i < count; ++i) {
            HolePlayed hole{.on = {.mode = PlayedIn::Tournament, .course = course}, .strokes = 3};
            hole.on.par = 4;
            call.server.tell(call, hole);
        }
    });
}
const CourseMasteryProgress& progressOn(const std::string& course, ServerPlayer& player) {
    return player.get<User>().courseMastery->courseProgress.at(course);
}

using Stroke = MatchClient::Stroke;
struct Case {
    const char* what;
    Stroke (*adas)(int hole, int shot);
    Stroke (*bobs)(int hole, int shot);
    enum class GivesUp { Nobody, Ada, Bob } givesUp;
    int birdies;  // in a row, after two before the match
};
// Holes and shots count from zero, so the ball drops with the second shot of the first hole. After
// that nobody holes out and distance decides: 3 feet here against 30 in inTwoThenFar.
Stroke inTwo(int hole, int shot) { return {.isHoled = hole == 0 && shot == 1, .feet = 3}; }
Stroke inTwoThenFar(int hole, int shot) { return {.isHoled = hole == 0 && shot == 1, .feet = 30}; }
Stroke never(int, int) { return {.feet = 30}; }
Stroke neverButNearer(int, int) { return {.feet = 3}; }
Stroke late(int, int) { return {.feet = 30, .after = 30}; }
constexpr Case cases[] = {{"a tie-breaker", inTwo, inTwoThenFar, Case::GivesUp::Nobody, 3},
                          {"the other one gives up", never, late, Case::GivesUp::Bob, 2},
                          {"giving up", never, late, Case::GivesUp::Ada, 0},
                          {"no shots left", never, neverButNearer, Case::GivesUp::Nobody, 0}};

}

TEST(StreaksInPlay, OnlyAHoleThatThePlayerFailsEndsThem) {
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        MatchClient ada{"Ada"}, bob{"Bob", {.with = &ada}};
        playBirdies(ada, "whisper", 2);  // where the first tour is played
        ada.strokes = each.adas, bob.strokes = each.bobs;
        const auto first = ada.join(), second = bob.join();
        ASSERT_TRUE(playUntil(
            {&ada, &bob}, [&] { return first.isResolved() && second.isResolved(); }, 20));
        if (each.givesUp != Case::GivesUp::Nobody) {
            // Nobody gives up before Ada has a shot in this match.
            ASSERT_TRUE(playUntil(
                {&ada, &bob}, [&] { return ada.shotAt.has_value(); }, 60));
            ada.run(2);
            MatchClient& loser = each.givesUp == Case::GivesUp::Ada ? ada : bob;
            loser.speaks([&] { loser.h2h().sendForfeitMatchAction(); });
        }
        ASSERT_TRUE(playUntil(
            {&ada, &bob}, [&] { return ada.end() && bob.end(); }, 600))
            << ada.report();
        EXPECT_EQ(progressOn("whisper", ada.player()).getStreakAtOrBelow(-1), each.birdies);
    }
}

// Its shots are only about who is nearest: nobody could hole out on the way to the next stage.
TEST(StreaksInPlay, ABattleLeavesThemAlone) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    const auto info = ada.open();
    const std::string course = info->config->divisions.front().stages.front().holeInfo.course;
    playBirdies(ada, course, 3);
    ASSERT_EQ(ada.join(info->id), "");
    ASSERT_EQ(ada.enterMatch(info->id), "");
    const auto battle = ada.battle();
    ASSERT_TRUE(ada.playBattleUntil([&] { return battle->getBattleMatchCompletedEvent() != nullptr; }, 900));
    ada.run(1);
    // More than 3 holes shows that the battle was counted on this course, so a streak of still 3
    // does not just mean that nothing arrived.
    EXPECT_GT(progressOn(course, ada.player()).holesPlayed, 3);
    EXPECT_EQ(progressOn(course, ada.player()).getStreakAtOrBelow(-1), 3);
}
