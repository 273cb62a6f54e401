/*
 * Checks what a golfer finds set up before a shot: the first aim, the club and swing type that go
 * with it, and the power that brings the ball there. Most tests load a hole, tee up or put the
 * ball somewhere, and then read the player's shot setup, which the manager has filled in by then.
 * Others call the manager directly, for a lost ball, a missing bag or an estimate that is worked
 * out over several frames. Positions are in feet while the carry of clubs is in yards, so a factor
 * of 3 turns up in several places.
 */
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "physics/course/AllHoles.h"
#include "physics/ground/TerrainUtils.h"
#include "play/PlayedHole.h"
#include "play/input/SwingEvents.h"

namespace Game {

namespace {

struct ShotSetupManagerTest : testing::Test, PlayedHole {
    Vec3 cup() { return hole().CurrentPin()->position(); }
    Vec3 aim() const { return player->shotSetupData->aimPosition; }
    float yardsTo(const Vec3& place) const { return glm::distance(player->ball->position(), place) / 3; }
};

bool isGreenAt(const Vec3& place) {
    // One unit up, so that the look downwards starts above the ground and not in it.
    return TerrainUtils::isGreen(GolfPhysicsUtils::GetTerrainBelowPosition(place + engine::up));
}

}

TEST_F(ShotSetupManagerTest, TheFirstAimIsWithinReachOnEveryHole) {
    int announced = 0;
    // Subscribed once for the whole loop; the player stays the same while the holes change.
    eventBus().Subscribe<GolferActiveClubChangedEvent>(player.get(),
                                                       [&](const GolferActiveClubChangedEvent&) { ++announced; });
    for (const CourseHole& where : allHoles) {
        ASSERT_TRUE(load(where.course, where.number));
        teeUp();
        ASSERT_TRUE(player->selectedClub);
        const float carry = player->getClubStat(ClubStatType::CarryDistance);
        // Two percent are allowed on top of the carry: a club of 250 yards may aim up to 255 yards
        // away.
        EXPECT_LE(yardsTo(aim()), carry * 1.02f) << where.path();
        EXPECT_EQ(player->shotSetupData->clubParameters.clubType, player->selectedClub->clubType);
        EXPECT_EQ(player->shotSetupData->shotParameters.swingType, SwingType::Full);
        const TerrainType lands = GolfPhysicsUtils::GetTerrainBelowPosition(aim() + engine::up);
        EXPECT_TRUE(lands == TerrainType::Fairway || TerrainUtils::isGreen(lands) || lands == TerrainType::Fringe)
            << where.path() << " " << enumText(lands);
    }
    // Exactly one announcement for each hole: teeing up chooses a club once and does not pass
    // through others on the way.
    EXPECT_EQ(announced, int(allHoles.size()));
}

TEST_F(ShotSetupManagerTest, AnApproachStopsShortOfTheFlagAndAPuttGoesPastIt) {
    ASSERT_TRUE(load("whisper", 1));
    teeUp();
    const Vec3 tee = player->ball->position();
    const Vec3 back = normalized(Vec3(tee.x - cup().x, 0, tee.z - cup().z));
    // 300 feet, or 100 yards, from the cup on the side of the tee. The aim has to be on the green
    // but more than a yard short of the flag.
    putBall(cup() + back * 300.0f);
    EXPECT_TRUE(isGreenAt(aim()));
    EXPECT_LT(yardsTo(aim()), yardsTo(cup()) - 1);
    Vec3 near = cup() + back * 12.0f;
    putBall(near);
    ASSERT_TRUE(player->isOnGreen());
    EXPECT_EQ(player->selectedClub->clubType, ClubType::Putter);
    EXPECT_EQ(player->shotSetupData->shotParameters.swingType, SwingType::Putt);
    // The aim of a putt lies 1.5 feet from the cup, measured without height, so that the ball
    // still has speed when it gets there.
    EXPECT_NEAR(glm::distance(Vec2(aim().x, aim().z), Vec2(cup().x, cup().z)), 1.5f, 0.01f);
}

// The bag has a club of every type, but those that the player lacks are empty.
TEST_F(ShotSetupManagerTest, ClubsThatThePlayerLacksNeverTakePart) {
    Inventory few = beginnersBag();
    few.bags[0].selectedClubIds = {"short_iron_beginner", "putter_1"};
    // The bag has to be exchanged before teeing up, as that is when the first club is chosen from
    // it.
    player->clubBag = ClubFactory::createClubBag(few, *player);
    ASSERT_TRUE(load("whisper", 1));
    // Must exist before teeUp(), which writes the message looked for below.
    LogCapture log;
    teeUp();
    ASSERT_TRUE(player->selectedClub);
    EXPECT_EQ(player->selectedClub->clubType, ClubType::ShortIron);
    EXPECT_TRUE(log.contains("there is no Driver in the bag"));
    // Asking for a club that is missing changes nothing: neither the selection is lost nor is
    // another club put in its place.
    setups->handleClubChange(*player, ClubType::SandWedge);
    EXPECT_EQ(player->selectedClub->clubType, ClubType::ShortIron) << "it stays";
    // Neither of the two clubs is offered from a bunker, so the list may be empty and callers have
    // to expect that.
    EXPECT_EQ(ShotSetupManager::clubsByCarry(*player, TerrainType::Bunker).size(), 0u);
}

TEST_F(ShotSetupManagerTest, WhoHasNoBagLooksAtThePin) {
    ASSERT_TRUE(load("whisper", 1));
    teeUp();
    player->clubBag = nullptr;
    // Without a bag there is no carry to limit the aim, so the position is exactly the cup's.
    EXPECT_EQ(setups->findInitialAimerPosition(*player, true), cup());
}

TEST_F(ShotSetupManagerTest, ALostBallIsPlayedAgainFromWhereItCame) {
    ASSERT_TRUE(load("whisper", 1));
    teeUp();
    Ball& ball = *player->ball;
    const Vec3 besideTee = ball.position() + Vec3(1, 0, 0), far = aim();  // where a match puts the first of two
    ball.shotResultsData->startPosition = besideTee;
    // An index of 0 marks the last shot as ended in a hazard, and -1 below as not. Only in the
    // first case does the ball go back to where the shot started.
    ball.shotResultsData->inHazardIndex = 0;
    ball.placeBallAtPosition(far);
    setups->setupInitialShot(*player, far, true, false);
    EXPECT_LT(glm::distance(ball.position(), besideTee), 0.5f);
    // Going back to the tee makes it a tee shot again, although the ball had already been placed
    // far away.
    EXPECT_TRUE(player->shotSetupData->IsTeeShot);
    ball.shotResultsData->inHazardIndex = -1;
    ball.placeBallAtPosition(far);
    // Set by hand, to see that playing on from the far place clears it.
    player->shotSetupData->IsTeeShot = true;
    setups->setupInitialShot(*player, far, true, false);
    EXPECT_LT(glm::distance(ball.position(), far), 0.5f);
    EXPECT_FALSE(player->shotSetupData->IsTeeShot);
}

// What a pull to the cup that is let go in the middle does.
TEST_F(ShotSetupManagerTest, ThePowerForAnAimBringsTheBallDownThere) {
    ASSERT_TRUE(load("heron", 1));
    teeUp();
    const Vec3 tee = player->ball->position(), ahead = normalized(aim() - tee);
    for (const auto& club : player->clubBag->clubs) {
        // A putt rolls from the start and has no flight whose end could be compared with the aim.
        if (club->clubType == ClubType::Putter) continue;
        for (float share : {0.6f, 0.8f, 1.0f}) {
            auto& setup = *player->shotSetupData;
            // Carry is in yards, positions in feet: 200 yards at a share of 0.6 make 200 * 3 * 0.6
            // = 360 feet.
            const float reach = player->getClubStat(ClubStatType::CarryDistance, club->config()) * 3 * share;
            setup.aimPosition = computePositionOnGround(tee + ahead * reach);
            setups->selectClubAndSwingType(*player, *club);
            // Has to come after the aim and the club are set, because the power is worked out from
            // both.
            setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, tee);
            BallSimConfig config = BallSimConfig::createDefault();
            config.type = BallSimType::Bounce;
            ShotRecorder recorder(0.01f);
            auto shot = SimulationManager::instance()->simulateImmediately("test", config, player->shotSetupData, tee,
                                                                           cup(), &recorder);
            // The first collision is where the flight ends. What the ball does after it would say
            // nothing about the power.
            const Vec3 down = recorder.replay->getFirstCollision()->position;
            EXPECT_LT(glm::distance(Vec2(down.x, down.z), Vec2(setup.aimPosition.x, setup.aimPosition.z)), 2)
                << enumText(club->clubType) << " " << share << ", power " << setup.playerParameters.power;
        }
    }
}

TEST_F(ShotSetupManagerTest, AnEstimateThatWasCancelledIsNotHeardOf) {
    ASSERT_TRUE(load("whisper", 3));
    teeUp();
    // A setup of its own, so the estimates do not work on the one that the player uses.
    auto setup = std::make_shared<ShotSetupDataModel>(*player->shotSetupData);
    int found = 0;
    float power = 0;
    std::stop_source cancelled, kept;
    auto count = [&](const auto&, float value) { ++found, power = value; };
    setups->computePowerAndRenderPreviewLine(setup, player->ball->position(), cancelled.get_token(), count);
    // Cancelled before a frame has run and before the second request is made. Only the second may
    // call back, so the count is 1 and not 2.
    cancelled.request_stop();
    setups->computePowerAndRenderPreviewLine(setup, player->ball->position(), kept.get_token(), count);
    for (int i = 0; i < 3; ++i) world.frame();
    EXPECT_EQ(found, 1);
    // The estimate that takes several frames must agree with the one computed at once.
    EXPECT_FLOAT_EQ(power, ShotSetupManager::computePowerNow(*setup, player->ball->position()));
}

TEST(InitialPutterPower, RollsAsFarAsTheTarget) {
    // The power never falls below 0.05 nor rises above 1, which 100 feet already need. It does not
    // grow in proportion: half of that distance takes 0.6966.
    for (auto [feet, power] : {std::pair{0.0f, 0.05f}, {50.0f, 0.6966f}, {100.0f, 1.0f}, {150.0f, 1.0f}})
        EXPECT_NEAR(ShotSetupManager::getInitialPutterPower(Vec3(0), {0, 0, feet}), power, 1e-4f) << feet;
}

}
