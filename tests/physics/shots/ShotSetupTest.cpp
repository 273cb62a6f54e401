/*
 * Checks how a shot is set up before it flies: the launch impulse and spin that come from club and
 * player, what copies of a set-up share, the power estimated for an aim, and how the rules of a
 * ShotContext alter a player's attempt. The estimates are checked by flying them: the estimated
 * power goes into the same model, and the simulated ball has to end near the aim. Lengths are in
 * feet, with yards turned into feet by a factor of 3.
 */
#include <gtest/gtest.h>

#include "engine/math/Functions.h"
#include "physics/Range.h"
#include "physics/shots/FlightComputer.h"
#include "physics/shots/ShotContext.h"

using namespace Game;

namespace {

// Feet a second in one mile an hour, 5280 / 3600. A club speed of 170 gives about 249.3.
constexpr float milesPerHour = 1.466667f;

// Measures against the impulse's own level part, so a push to the side does not count. The angle
// has no sign: a launch downwards would look like one upwards.
float launchAngle(const Vec3& impulse) { return angleBetween(impulse, Vec3(impulse.x, 0, impulse.z)); }

}

TEST(ShotDefault, LaunchFollowsClubLieAndTarget) {
    Range range;
    struct Row {
        ClubType club;
        float power, uphill, angle;
    };
    // A lofted club lifts soft shots; a target is helped only beyond 5 degrees.
    for (auto& row :
         {Row{ClubType::Driver, 1, 0, 12}, Row{ClubType::Driver, 0.15f, 0, 12}, Row{ClubType::RoughIron, 0.15f, 0, 26},
          Row{ClubType::Wedge, 0.45f, 0, 32}, Row{ClubType::Driver, 1, 5, 12}, Row{ClubType::Driver, 1, 8, 15},
          Row{ClubType::Driver, 1, -20, 12}, Row{ClubType::Putter, 1, 8, 0}}) {
        auto model = range.setup(row.club, row.power);
        Vec3 target(0, std::tan(row.uphill * engine::degrees) * 100, 100);
        model->shot = std::make_shared<ShotDefault>(Vec3(0), target);
        Vec3 impulse = model->getImpulse();
        EXPECT_NEAR(launchAngle(impulse), row.angle, 0.01f) << row.uphill;
        // The length is checked apart from the angle: help with the angle must not add speed.
        EXPECT_NEAR(glm::length(impulse), model->clubParameters.speed * row.power * milesPerHour, 0.01f);
    }
    auto model = range.setup(ClubType::Driver);
    // However much loft is added, the launch stops at 89 degrees, just short of straight up.
    model->playerParameters.loftMod = 90;
    EXPECT_NEAR(launchAngle(model->getImpulse()), 89, 0.01f);
    model->playerParameters.loftMod = 4;  // all of the range costs 15 % of the speed
    EXPECT_NEAR(glm::length(model->getImpulse()), 170 * milesPerHour * 0.85f, 0.01f);
    model = range.setup(ClubType::Driver);
    model->playerParameters.pushPull = 10;
    EXPECT_GT(model->getImpulse().x, 0);            // to the right
    EXPECT_NEAR(model->getSpin().x, -4750, 0.01f);  // turning back
    model->playerParameters.drawFade = 3;           // more than the ball takes
    // The side spin about y is held to a limit and gets no larger than the back spin about x,
    // which is 4750 here.
    EXPECT_NEAR(model->getSpin().y, -4750, 0.01f);
}

TEST(ShotDefault, ACurlComesBackToTheLineOfPlay) {
    Range range;
    range.addGround("Green");
    // One curl to each side, of different size, so that neither a wrong sign nor a fixed offset
    // can pass.
    for (float curl : {-8.0f, 5.0f}) {
        auto model = range.setup(ClubType::Driver);
        model->shot = std::make_shared<ShotDefault>(Vec3(0), forward * 750.0f);
        model->playerParameters.curl = curl;
        auto sim =
            range.simulation(model, {0, 0.1f, 0}, [](BallSimConfig& config) { config.type = BallSimType::Bounce; });
        float farthest = 0;
        Object owner;
        // Multiplying by the curl makes x positive on the side to which the ball should bend. With
        // a curl of -8, x = -15 counts as 120, and the division by 8 further down turns that back
        // into 15 feet.
        sim->onTick.subscribe(&owner, [&](BallSimulation& s) { farthest = std::max(farthest, s.position().x * curl); });
        sim->advance(1);
        // All three are needed: a straight shot would also end near x = 0, so the ball must first
        // have been more than 10 feet out.
        EXPECT_NEAR(sim->position().x, 0, 4) << curl;
        EXPECT_GT(farthest / std::abs(curl), 10) << curl;
        EXPECT_NEAR(sim->position().z, 750, 40) << curl;
    }
}

// Sets members to values other than their defaults, then copies. The shot is shared; the course
// override, the starting position and the wind's mult are not taken over, while the wind's speed
// is.
TEST(ShotSetup, CopiesShareWhatTheyShouldAndNoMore) {
    Range range;
    auto model = range.setup(ClubType::Driver);
    model->courseOverride.emplace();
    model->startingPosition = Vec3(1);
    model->wind->mult = 0.8f, model->wind->speed = 7;
    model->ballParameters.terrainBounceCORMult()[TerrainType::Green] = 1.2f;
    ShotSetupDataModel copy(*model);
    EXPECT_EQ(copy.shot, model->shot);
    EXPECT_FALSE(copy.courseOverride);
    EXPECT_EQ(copy.startingPosition, Vec3(0));
    EXPECT_EQ(copy.wind->mult, 0.5f);
    EXPECT_EQ(copy.wind->speed, 7);
    // The bounce table is shared by both set-ups, so writing through the copy is seen in the
    // model.
    copy.ballParameters.terrainBounceCORMult()[TerrainType::Green] = 2;
    EXPECT_EQ(model->ballParameters.getBounceMult(TerrainType::Green), 2);
    // A new ball configuration gives the copy a table of its own instead of emptying the shared
    // one, so the model keeps its 2.
    copy.ballParameters.updateBallConfig("other", {});
    EXPECT_EQ(model->ballParameters.getBounceMult(TerrainType::Green), 2);
    EXPECT_TRUE(model->isEquals(*model));
    EXPECT_FALSE(model->isEquals(copy));
}

// Full back spin on a soft swing would draw the ball back past the player.
TEST(ShotSetup, ChipsRunTowardsTheFlag) {
    Range range;
    range.addGround("Green");
    for (ClubType type : {ClubType::Wedge, ClubType::SandWedge, ClubType::RoughIron, ClubType::ShortIron})
        for (float distance : {6.0f, 12.0f, 25.0f, 60.0f}) {
            auto model = range.setup(type);
            // The estimate comes on the scale of the aimer, which ends at 35; the normalizer turns
            // it into the power that a player's parameters hold.
            model->playerParameters.power =
                FlightComputer::getEstimatedPowerToReachAimer(*model, Vec3(0), forward * distance, 1, 20, {}) *
                FlightComputer::POWER_NORMALIZER;
            auto sim = range.simulation(model, {0, 0.1f, 0});
            sim->advance(1);
            // The estimate is for the carry, and what rolls beyond it is the run. It must be
            // positive, and for 25 feet it must stay under 20 + 20 = 40.
            const float run = sim->position().z - distance;
            EXPECT_TRUE(run > 0 && run < 20 + distance * 0.8f) << enumText(type) << " " << distance << ": " << run;
        }
}

TEST(ShotSetup, EstimatedPowerReachesTheAim) {
    Range range;
    range.addGround("Green");
    struct Row {
        ClubType type;
        float carryYards;
    };
    for (const Row& club : {Row{ClubType::Driver, 250}, Row{ClubType::Wood, 230}, Row{ClubType::LongIron, 190},
                            Row{ClubType::ShortIron, 151}, Row{ClubType::RoughIron, 151}, Row{ClubType::SandWedge, 80},
                            Row{ClubType::Wedge, 110}})
        for (float share : {0.3f, 0.7f, 1.0f}) {
            // The share is of the full carry: 0.3 of the driver's 250 yards is 225 feet.
            const float distance = share * club.carryYards * 3;
            auto model = range.setup(club.type);
            model->playerParameters.power =
                FlightComputer::getEstimatedPowerToReachAimer(*model, Vec3(0), forward * distance, 1, 20, {}) *
                FlightComputer::POWER_NORMALIZER;
            // The flight ends at the first bounce, so the final z is the carry without any run.
            auto sim =
                range.simulation(model, {0, 0.1f, 0}, [](BallSimConfig& config) { config.type = BallSimType::Bounce; });
            sim->advance(1);
            EXPECT_NEAR(sim->position().z, distance, 4)
                << enumText(club.type) << ", power " << model->playerParameters.power;
        }
    auto model = range.setup(ClubType::Driver);
    // No swing reaches 5000 feet, so the answer is the top of the scale.
    EXPECT_NEAR(FlightComputer::getEstimatedPowerToReachAimer(*model, Vec3(0), forward * 5000.0f, 0, 20, {}), 35,
                1e-4f);
    std::stop_source cancelled;
    // The stop is requested before the call, so the estimate has to notice it by itself and throw
    // rather than return a power.
    cancelled.request_stop();
    EXPECT_THROW(
        FlightComputer::getEstimatedPowerToReachAimer(*model, Vec3(0), forward * 300.0f, 0, 20, cancelled.get_token()),
        FlightComputer::Cancelled);
    // In the background the gravity of the moment counts, and the set-up as it was.
    range.simulation(model, Vec3(0), [](BallSimConfig& config) { config.gravity *= 2.0f; });
    float heavy = FlightComputer::getEstimatedPowerToReachAimer(*model, Vec3(0), forward * 300.0f, 1, 20, {});
    // The task must take gravity and set-up at this call. Both are changed below before the frame
    // that delivers the result, so a late look at either would give a value other than heavy.
    auto promise = FlightComputer::runEstimatedPowerToReachAimerTask(*model, Vec3(0), forward * 300.0f, {});
    range.simulation(model);
    model->clubParameters.speed = 10;
    range.world.frame();
    ASSERT_TRUE(promise.isResolved());
    EXPECT_EQ(promise.value(), heavy);
}

TEST(ShotContext, RulesBendAttempts) {
    using Rules = ShotContext::AiRules;
    struct Row {
        Rules rule;
        int shotNumber;
        float power;
        bool mustMiss, changesPower;
    };
    // With par 4, BOGEY_OR_WORSE forces a miss at shot number 3 but no longer at 4.
    // CLOSEST_TO_PIN_ERROR alters the power without forcing a miss.
    for (auto& row :
         {Row{Rules::NONE, 0, 1, false, false}, Row{Rules::BOGEY_OR_WORSE, 3, 1, true, true},
          Row{Rules::BOGEY_OR_WORSE, 4, 1, false, false}, Row{Rules::CLOSEST_TO_PIN_ERROR, 0, 1, false, true},
          Row{Rules::DESIRED_STROKES, 0, 1, true, true}, Row{Rules::MUST_LOSE, 0, 1, false, false}}) {
        ShotContext context(row.rule, {.par = 4}, row.shotNumber, 15, nullptr, -1, -1, -1);
        // The outcome of a row may not hang on chance, so each is tried with twenty seeds. Only
        // the size of the error varies: a forced miss pushes 5 to 10 to either side.
        for (std::uint64_t seed = 0; seed < 20; ++seed) {
            PlayerParameters player;
            Random random(seed);
            EXPECT_EQ(context.applyRuleAdjustments(player, 2, 4, random), row.mustMiss);
            EXPECT_EQ(player.power != row.power, row.changesPower);
            EXPECT_EQ(player.pushPull != 0, row.mustMiss);
            EXPECT_TRUE(player.pushPull == 0 || (std::abs(player.pushPull) >= 5 && std::abs(player.pushPull) <= 10));
        }
    }
    PlayerParameters soft;
    soft.power = 0.05f;
    Random random;
    // Even without a special rule the power is raised to at least 0.1.
    ShotContext().applyRuleAdjustments(soft, 1, 4, random);
    EXPECT_EQ(soft.power, 0.1f);
}
