/*
 * Records stages of a player's first steps through the service and watches when they become known.
 * A stage counts after the server's answer, not when it is asked for, and a name the server
 * doesn't know is refused.
 */
#include "features/progression/FtueServiceApi.h"

#include "account/UserServiceApi.h"
#include "net/LocalGame.h"

using namespace Game;

TEST(FtueService, AStageIsThePlayersOnceTheServerHasIt) {
    LocalGame game;
    game.signInAs("Ada");
    getService<UserServiceApi>().loginUser({});
    game.run(1);
    auto& stages = getService<FtueServiceApi>();
    EXPECT_FALSE(stages.hasStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE));
    const auto recorded = stages.updateStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE);
    EXPECT_FALSE(stages.hasStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE)) << "nobody has answered yet";
    game.run(1);
    ASSERT_TRUE(recorded.isResolved());
    EXPECT_TRUE(recorded.value());
    EXPECT_TRUE(stages.hasStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE));

    const auto invented = stages.updateStage("everythingIsMine");
    const auto grant = stages.updateStageAndGetGrant("everythingIsMine");
    // The handler gives an empty reward in place of the failure; grant itself stays rejected, as
    // the last line checks.
    grant.catchError([](const Failure&) { return std::optional<RewardedItem>(); });
    game.run(1);
    EXPECT_FALSE(invented.value());
    EXPECT_TRUE(grant.isRejected());
}
