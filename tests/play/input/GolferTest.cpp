/*
 * Checks how a golfer's numbers come about from gear: pins raise club and ball stats, the ball
 * weakens the wind, and the bag belongs to the golfer it was made for. The fixture holds a ball
 * with a configuration of its own whose resistance to wind starts at 0, so that the expected
 * values depend on the test alone.
 */
#include <gtest/gtest.h>

#include "play/PlayedHole.h"

namespace Game {

namespace {

std::shared_ptr<InventoryPin> pinWith(std::string id, std::function<void(StatPinProgressionItem&)> change) {
    auto pin = std::make_shared<InventoryPin>();
    pin->pinId = std::move(id);
    pin->statConfig = std::make_shared<StatPinProgressionItem>();
    // Both pointers lead to the same object, so what the callback changes next is seen through
    // either.
    pin->config = pin->statConfig;
    change(*pin->statConfig);
    return pin;
}

struct GolferTest : testing::Test, PlayedHole {
    InventoryBall ball;
    GolferTest() {
        // A copy, because the tests change the resistance and would otherwise change the
        // configuration that the player's ball uses.
        ball.config = std::make_shared<BallProgressionItem>(*player->inventoryBall->config);
        ball.config->windResistence = 0;
    }
};

}

TEST_F(GolferTest, PinsRaiseWhatTheyAreFor) {
    auto bothClubs = pinWith("long", [](StatPinProgressionItem& pin) {
        pin.clubModifier = ClubStatType::CarryDistance;
        pin.clubTypesAffected = {ClubType::Driver, ClubType::Wood};
        pin.increaseClubType = RewardBoost::IncreaseType::Percentage;
        pin.increaseClubAmount = 10;
    });
    auto forAllBalls = pinWith("calm", [](StatPinProgressionItem& pin) {
        pin.ballModifier = BallStatType::WindResistance;
        pin.ballsAffected = {"ALL"};
        pin.increaseBallType = RewardBoost::IncreaseType::Flat;
        pin.increaseBallAmount = 12.5f;
    });
    player->setPins({"long", "missing", "calm"}, {{"long", bothClubs}, {"calm", forAllBalls}});
    ASSERT_EQ(player->equippedPins->size(), 2u) << "an unknown pin is left out";
    const auto& clubs = data().clubProgressionConfig;
    // The pin adds ten percent for drivers and woods: 250 becomes 275. The wedge is not among the
    // affected types and keeps its 110, and the other stat of the driver stays as configured.
    EXPECT_FLOAT_EQ(player->getClubStat(ClubStatType::CarryDistance, clubs.at("driver_beginner").front().get()), 275);
    EXPECT_FLOAT_EQ(player->getClubStat(ClubStatType::CarryDistance, clubs.at("wedge_beginner").front().get()), 110);
    EXPECT_FLOAT_EQ(player->getClubStat(ClubStatType::MinSpeed, clubs.at("driver_beginner").front().get()),
                    clubs.at("driver_beginner").front()->minSpeed);
    EXPECT_EQ(player->getBallStatInt(BallStatType::WindResistance, &ball), 12) << "halves to even";

    // Chosen again by id, an unknown one keeps its slot.
    player->updatePins(std::optional(std::vector<std::string>{"missing", "long"}));
    // The pins come in the order of the ids, and the empty first entry shows that the unknown one
    // was not dropped, unlike in setPins() above.
    EXPECT_EQ(player->getEquippedPinIds(), (std::vector<std::string>{"", "long"}));
}

TEST_F(GolferTest, TheBallHoldsTheWindOff) {
    player->inventoryBall->config = ball.config;
    ball.config->windResistence = 20;
    ball.config->minWindHeight = 25;
    Wind wind;
    wind.setAngle(90, engine::forward);
    wind.setSpeed(10);
    player->setEffectiveWind(wind);
    // A resistance of 20 takes a fifth of the speed away: 10 becomes 8. The direction is left
    // alone.
    EXPECT_FLOAT_EQ(player->shotSetupData->wind->speed, 8);
    EXPECT_EQ(player->shotSetupData->wind->dir, wind.dir);
    EXPECT_EQ(player->shotSetupData->flightParameters.windMinHeight, 10) << "below 300 trophies, whatever the ball";
    player->totalMaxTrophies = 300;
    player->setEffectiveWind(wind);
    EXPECT_EQ(player->shotSetupData->flightParameters.windMinHeight, 25);
}

TEST_F(GolferTest, ABagStaysWithWhomItWasMadeFor) {
    const Ref<ClubBag> bag = player->clubBag;
    auto& guest = Node::create("guest").add<Golfer>();
    // The guest merely borrows the bag, so its cleanup must leave it alive.
    guest.clubBag = bag;
    guest.cleanup();
    // The frame gives a destruction that was asked for the time to happen before the reference is
    // looked at.
    world.frame();
    ASSERT_TRUE(bag);
    EXPECT_EQ(player->clubBag, bag);
    player->cleanup();
    world.frame();
    EXPECT_FALSE(bag);
}

}
