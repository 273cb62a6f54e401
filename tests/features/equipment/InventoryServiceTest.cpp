/*
 * Checks the inventory service against a game with its own server: which events a subscriber hears
 * after each change, which clubs can be improved, and how a ball's figures turn into grades. Heard
 * turns the events into one string, and a test takes that string after each step, so a missing,
 * doubled or misplaced event shows up as a difference in text. Requests go through the service and
 * are answered first; then the game runs a little further before the events are read.
 */
#include "GearGame.h"
#include "features/equipment/AttributeStats.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GearAttributes.h"

using namespace Game;

namespace {

// What the player's client is told of the equipment, one word an event.
struct Heard : Object {
    // Clubs are written with their level, while balls and pins have their quantity in front. Five
    // cards of a new club are thus heard as "wood_willow_bend 1".
    std::string events;
    Heard() {
        auto& hub = *EventHub::instance();
        hub.subscribe<InventoryClubUpdatedEvent>(this, [this](const auto& event) {
            for (auto& club : event.inventoryClubs) events += club->clubId + " " + std::to_string(club->level) + ", ";
        });
        hub.subscribe<InventoryBallUpdatedEvent>(this, [this](const auto& event) {
            for (auto& ball : event.inventoryBalls)
                events += std::to_string(ball->quantity) + " " + ball->ballId + ", ";
        });
        // An event without a list stands for all pins, which is a different thing from an empty
        // list: that one would add no word at all.
        hub.subscribe<InventoryPinUpdatedEvent>(this, [this](const auto& event) {
            if (!event.inventoryPins)
                events += "all pins, ";
            else
                for (auto& pin : *event.inventoryPins)
                    events += std::to_string(pin->quantity) + " " + pin->pinId + ", ";
        });
        hub.subscribe<InventorySpecialPinsUpdatedEvent>(this, [this](const auto&) { events += "special pins, "; });
        hub.subscribe<InventoryClubSelectedEvent>(this, [this](const auto&) { events += "clubs chosen, "; });
        hub.subscribe<InventoryBallSelectedEvent>(this, [this](const auto& event) {
            events += (event.inventoryBall ? event.inventoryBall->ballId : "none") + " chosen, ";
        });
        // The event carries each place, with null for an empty one. The dash keeps the position
        // visible, so "- compass_1 - worn, " means the middle one of three.
        hub.subscribe<InventoryPinSelectedEvent>(this, [this](const auto& event) {
            for (auto& pin : event.inventoryPins) events += (pin ? pin->pinId : "-") + " ";
            events += "worn, ";
        });
    }
    // Hands over what was heard and starts afresh, so that each expectation covers only the events
    // since the last call.
    std::string take() { return std::exchange(events, ""); }
};

}

TEST(InventoryService, TellsEachChangeOnce) {
    GearGame game;
    game.openPinPlaces();
    EXPECT_TRUE(game.inventory().isValid());
    Heard heard;
    game.run(0.1);
    // Searches for one event only, since the others that tell the present state come along with
    // it. Taking them here also keeps them out of the next comparison.
    EXPECT_NE(heard.take().find("basic chosen"), std::string::npos) << "who subscribes hears how things are";

    game.asServer([](ServerCall& call) { call.player.change<User>().globalProgress->virtualCoins = 10'000; });
    game.give({.clubCardPacks = {{"wood_willow_bend", 5}},
               .ballCardPacks = {{"breeze", 2}},
               .pinCardPacks = {{"compass_1", 1}, {"compass_2", 1}, {"tailwind_1", 3}}});
    EXPECT_EQ(heard.take(), "wood_willow_bend 1, 2 breeze, 1 compass_1, 1 compass_2, 3 tailwind_1, ");

    auto& inventory = game.inventory();
    EXPECT_EQ(game.answerTo(inventory.selectBall(game.user(), "breeze", "infoModal")).selectedBallId, "breeze");
    game.run(0.1);
    EXPECT_EQ(heard.take(), "breeze chosen, ");
    // Places count from 0, so 1 is the middle one.
    EXPECT_EQ(game.answerTo(inventory.selectPin(game.user(), "compass_1", 1)).selectedPinIds[1], "compass_1");
    game.run(0.1);
    EXPECT_EQ(heard.take(), "- compass_1 - worn, ");
    EXPECT_TRUE(game.answerTo(inventory.selectClub(game.user(), "wood_willow_bend"))
                    .selectedClubIds.contains("wood_willow_bend"));
    game.run(0.1);
    EXPECT_EQ(heard.take(), "clubs chosen, ");
    const auto wood = game.answerTo(inventory.upgradeClub(game.user(), "wood_willow_bend", 2));
    game.run(0.1);
    EXPECT_EQ(heard.take(), "wood_willow_bend 2, ");
    EXPECT_EQ(wood->config->carryDistance, 233) << "linked to the new level";
    // The upgrade answers with the very club that the inventory holds as the chosen wood, not with
    // a copy beside it.
    EXPECT_EQ(inventory.getSelectedClub(game.user(), ClubType::Wood), wood);
    game.answerTo(inventory.selectPin(game.user(), "", 1));
    game.run(0.1);
    EXPECT_EQ(heard.take(), "- - - worn, ");

    // An active match is set from the server's side, without any request of the client. What
    // follows is the event without a list, as the client isn't told which pins have changed.
    game.asServer([](ServerCall& call) {
        call.sideband().h2hUserData = std::make_shared<H2HUserData>();
        call.sideband().h2hUserData->activeMatch.emplace();
    });
    EXPECT_EQ(heard.take(), "all pins, ") << "an entry may have used some up";
}

TEST(InventoryService, KnowsWhatCanBeImproved) {
    GearGame game;
    auto& inventory = game.inventory();
    // Two conditions are kept apart: whether there is a next level, and whether the cards suffice
    // for it. At level 1 "driver_thunderhead" has a next level even with 0 cards, but needs a card
    // to reach it; at level 18 it has none, and 99 cards don't help.
    const struct {
        const char* club;
        int level, cards;
        bool hasNext, isAffordable;
    } cases[] = {{"driver_thunderhead", 1, 0, true, false},
                 {"driver_thunderhead", 1, 1, true, true},
                 {"driver_thunderhead", 18, 99, false, false},
                 {"driver_beginner", 1, 99, false, false}};
    for (auto& [id, level, cards, hasNext, isAffordable] : cases) {
        const auto club = std::make_shared<InventoryClub>(InventoryClub{id, level, cards});
        // The club is made of id, level and cards alone, and goes through updateClub before either
        // question is asked about it.
        inventory.updateClub(club, *game.user().inventory);
        EXPECT_EQ(inventory.isInventoryClubUpgradeable(*club), hasNext) << id << level;
        EXPECT_EQ(inventory.isInventoryClubUpgradeableAndAffordable(*club), isAffordable)
            << id << level << " " << cards;
    }
    EXPECT_EQ(inventory.getHighestClubAttribute(ClubType::Driver, ClubAttributes::Power), 290);
    EXPECT_EQ(inventory.getClubProgressionItem("driver_northwind", 3)->getName(), "Northwind");
    // An unknown id gives null, so callers have to check before they use the item.
    EXPECT_EQ(inventory.getClubProgressionItem("no such club", 1), nullptr);
    // A ball in the released list must have a date, and one before the server's present time, not
    // the machine's.
    for (auto& [id, ball] : inventory.getReleasedBallProgressionItemList())
        EXPECT_TRUE(ball->dateReleased && *ball->dateReleased < game.server.now()) << id;
}

TEST(InventoryService, GradesWhatABallDoes) {
    // The grade is never negative, even for a negative value: -1.2 in Power gives 5 and -0.028 in
    // SwingSpeed gives 3. Zero isn't the lowest grade everywhere: a Power of 1 has grade 0, but a
    // NeedleSpeed of 0 has grade 1.
    const struct {
        BallAttributes attribute;
        float value;
        int level;
    } cases[] = {{BallAttributes::Power, 1, 0},           {BallAttributes::Power, 1.01f, 1},
                 {BallAttributes::Power, 1.06f, 3},       {BallAttributes::Power, -1.2f, 5},
                 {BallAttributes::BounceSideSpin, 50, 3}, {BallAttributes::WindResistence, 50, 5},
                 {BallAttributes::NeedleSpeed, 0, 1},     {BallAttributes::SwingSpeed, -0.028f, 3}};
    for (auto& [attribute, value, level] : cases) EXPECT_EQ(levelOf(attribute, value), level) << value;
}
