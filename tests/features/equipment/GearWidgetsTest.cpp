/*
 * Loads widgets from their blueprints below a canvas, feeds them items made by hand or taken from
 * the game's rules, and compares what their labels read. One widget serves all steps of a test, so
 * each step also checks that nothing of the step before stays on it. The order of the steps
 * therefore matters, and a new case is best put after one that shows something else.
 */
#include "GearGame.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Canvas.h"
#include "features/equipment/bag/InventoryItemController.h"
#include "features/equipment/clubs/GameAttributesController.h"
#include "play/ui/WindIndicator.h"

using namespace Game;

namespace {

struct GearWidgets : testing::Test {
    GearGame game;
    Node& root = Node::create("Canvas");
    GearWidgets() { root.add<Canvas>(); }
    template <class T>
    T& show(const char* path) {
        return *Blueprint::load(root.world(), path)->instantiate(&root).get<T>();
    }
    // Joins the labels that have text in the order they are found, with a bar after each, so one
    // comparison covers wording, number and order: "2|Long Morning|3/7|" is three labels.
    std::string textsIn(const Component& part) {
        std::string all;
        for (Label* label : part.node().findAllBelow<Label>())
            if (!label->isEmpty()) all += label->text() + "|";
        return all;
    }
};

}

TEST_F(GearWidgets, APanelDuringARoundShowsOnlyWhatChangesAFigure) {
    auto& panel = show<GameAttributesController>("Components/GameAttributes");
    auto ball = std::make_shared<BallProgressionItem>();
    ball->powerMult = 1;
    auto stat = std::make_shared<StatPinProgressionItem>();
    stat->clubModifier = ClubStatType::Accuracy, stat->increaseClubAmount = 5;
    auto prop = std::make_shared<PropPinProgressionItem>();
    // A factor is shown as its distance from 1, so 1.03 reads "+3%". In the row of four pins the
    // prop pin takes up a place but writes nothing, and the fourth pin is beyond the last place,
    // which leaves two lines.
    const struct {
        float power;
        PinItems pins;
        const char* texts;
    } cases[] = {
        {1, {}, ""},
        {1, {prop, nullptr}, ""},
        {1.03f, {}, "+3% inventory.stat.power|"},
        {1, {stat, prop, stat, stat}, "+5 inventory.stat.accuracy|+5 inventory.stat.accuracy|"},  // three places
        {1, {nullptr}, ""},
    };
    for (auto& [power, pins, texts] : cases) {
        ball->powerMult = power;
        panel.updateAttributes(pins, ball);
        EXPECT_EQ(textsIn(panel), texts);
        // The first character of the expected texts decides: the panel has to be active just when
        // there is one.
        EXPECT_EQ(panel.getRect()->node().isActive(), *texts != 0);
    }
}

TEST_F(GearWidgets, TheWindIsWrittenInTheColourOfABallThatResistsIt) {
    auto& panel = show<GameAttributesController>("Components/GameAttributes");
    auto& speed = *show<WindIndicator>("Components/WindPanel").node().findBelow<Label>();
    const Color plain = speed.color();
    auto ball = std::make_shared<BallProgressionItem>();
    // The last 0 checks that the colour goes back after 36 has changed it.
    for (const auto& [resists, isColoured] : {std::pair(0, false), {36, true}, {0, false}}) {
        ball->windResistence = resists;
        panel.updateAttributes({}, ball);
        EXPECT_EQ(speed.color() != plain, isColoured) << resists;
    }
}

TEST_F(GearWidgets, ACardThatIsUsedAgainShowsNothingOfTheThingBefore) {
    auto& card = show<InventoryItemController>("Components/InventoryItem");
    const auto& rules = game.inventory();
    auto club =
        std::make_shared<InventoryClub>(InventoryClub{.clubId = "driver_long_morning", .level = 2, .upgradePoints = 3});
    club->config = rules.getClubProgressionItem(club->clubId, club->level);
    ASSERT_TRUE(club->config);
    // The item goes first, because setting an item drops the inventory data that the card held, as
    // the steps below check.
    auto showClub = [&] { card.setProgressionItem(club->config), card.setInventoryData(club, false); };
    showClub();
    EXPECT_EQ(textsIn(card), "2|Long Morning|3/7|");
    card.setProgressionItem(rules.getBallProgressionItem("breeze"));
    EXPECT_EQ(textsIn(card), "Breeze|0|");
    EXPECT_FALSE(card.inventoryClub());
    card.setInventoryData(std::make_shared<InventoryBall>(
        InventoryBall{.ballId = "breeze", .quantity = 1234, .config = rules.getBallProgressionItem("breeze")}));
    EXPECT_EQ(textsIn(card), "Breeze|1,234|");
    // The card holds the same club object, so it is shown again to bring the new count to the
    // labels.
    club->upgradePoints = 7;
    showClub();
    EXPECT_EQ(textsIn(card), "2|Long Morning|7/7|");
    card.setProgressionItem(club->config);
    EXPECT_EQ(textsIn(card), "Long Morning|common.label.tour|") << "one that the player lacks";
    // Only the config moves to level 6. The club itself stays at level 2, so the card still begins
    // with "2" while the text for the cards comes from the config.
    club->config = rules.getClubProgressionItem(club->clubId, 6);
    showClub();
    EXPECT_EQ(textsIn(card), "2|Long Morning|inventory.club.max-level|") << "there is nothing above";
    card.setProgressionItem(std::shared_ptr<ClubProgressionItem>());
    EXPECT_FALSE(card.node().isActive());
}
