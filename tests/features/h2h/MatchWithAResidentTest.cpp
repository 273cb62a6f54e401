/*
 * Joins, plays and restarts matches against a bot opponent through a scripted MatchClient. The
 * client calls join(), and then run, runUntil or playUntil move time on until a condition holds or
 * the limit is reached. The session is there only once the join has gone through, so the tests
 * wait for that before they look into it.
 */
#include "MatchClient.h"
#include "app/FeatureStart.h"
#include "features/h2h/MatchScreens.h"

using namespace Game;

TEST(MatchWithAResident, SomebodyIsThereAtOnceAndWaits) {
    MatchClient ada("Ada");
    const auto joined = ada.join();
    EXPECT_TRUE(ada.runUntil([&] { return joined.isResolved(); }, 4)) << ada.report();
    ASSERT_TRUE(ada.session() && ada.session()->isOpponentABot);
    const auto& plays = *ada.session()->matchInfo->players[1].botConfig;
    EXPECT_TRUE(plays.targetShotCount >= 2 && plays.targetShotCount <= 7) << plays.targetShotCount;
    EXPECT_LT(plays.targetTieBreakerDistanceMin, plays.targetTieBreakerDistanceMax);
    ada.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 3}; };
    playUntil(
        {&ada}, [&] { return ada.shotAt == std::pair(0, 1); }, 60);

    // The player's phone rings for ten minutes. The opponent has played no shot meanwhile.
    const auto theirShots = [&] {
        // A shot counts as the opponent's when its entry in seen begins with the opponent's user
        // id.
        return std::ranges::count_if(ada.seen,
                                     [&](auto& shot) { return shot.starts_with(ada.session()->opponentUserId); });
    };
    // One second more lets a shot that is already on its way arrive before the count is taken.
    ada.run(1);
    const auto before = theirShots();
    ada.speaks([&] { ada.connection->pause(); });
    ada.run(600);
    ada.speaks([&] { ada.connection->resume(); });
    ada.run(2);
    EXPECT_EQ(theirShots(), before);
    ASSERT_TRUE(playUntil({&ada}, [&] { return ada.end().has_value(); })) << ada.report();
    EXPECT_EQ(ada.end()->scores.size(), 2u);
    EXPECT_EQ(ada.failure(), "");
}

TEST(MatchWithAResident, WhoIsNeverWorkedOutLoses) {
    MatchClient ada("Ada");
    ada.residentShots = 0;
    // Ada plays slowly and holes only with her sixth shot, so she does not win by playing well.
    ada.strokes = [](int, int shot) { return Stroke{.isHoled = shot == 6, .after = 20}; };
    const auto joined = ada.join();
    ASSERT_TRUE(playUntil(
        {&ada}, [&] { return ada.end().has_value(); }, 90));
    EXPECT_EQ(ada.end()->winner, ada.user().id);
}

TEST(MatchWithAResident, TheStartLeadsBackIntoItOrToTheMenu) {
    MatchClient ada("Ada");
    auto startAgain = [&] {
        ada.isPlays = false;
        ada.startAnew();
        ada.runUntil([&] { return ada.isIn(); });
        // The last of the activeMatches steps gives the result. After 15 it may still be pending,
        // so callers check its state before they read the value.
        const auto found = ada.speaks([&] { return ada.world.part<BootSteps>().activeMatches.back()(); });
        ada.runUntil([&] { return !found.isPending(); }, 15);
        return found;
    };
    const auto without = startAgain();
    EXPECT_TRUE(without.isResolved() && !without.value());
    const auto joined = ada.join();
    ASSERT_TRUE(ada.runUntil([&] { return joined.isResolved(); }, 4));
    const auto back = startAgain();
    ASSERT_TRUE(back.isResolved()) << (back.isRejected() ? back.failure().message() : "it waits for ever");
    EXPECT_EQ(back.value()->blueprintPath, h2hSimultaneousGameMode);
    // A tour that is gone must not hold up the start.
    ada.player().change<User>().h2hUserData->activeMatch->matchConfigId = "tour-99";
    EXPECT_TRUE(startAgain().isRejected());
}
