/*
 * These tests send the commands of the inventory and the pins to a server and then compare its
 * document, and in places the client's copy, with what should have happened. They cover upgrades,
 * the choice of clubs, balls and pins, the gear that a hole uses up, and the mastery pins. A
 * request that can't be granted is still answered and leaves things as they were, so several tests
 * end by checking that no failure was noted. The last test needs no server and works out how prop
 * pins boost a reward.
 */
#include "GearGame.h"

using namespace Game;

// By commands alone: what the player lacks changes nothing, and what comes twice happens once.
TEST(InventoryPage, AClubRisesByItsCardsAndForItsPrice) {
    GearGame game;
    auto& inventory = game.inventory();
    User& user = game.user();
    const std::string driver = "driver_long_morning";
    auto coins = [&] { return game.document().globalProgress->virtualCoins; };
    auto club = [&] { return *game.document().inventory->clubs.at(driver); };
    // One of the 16 cards is the club itself at level 1, and the other 15 become upgrade points.
    game.give({.clubCardPacks = {{driver, 16}}});
    const auto before = coins();
    game.answerTo(inventory.upgradeClub(user, driver, 3));                // leaves a level out
    game.answerTo(inventory.upgradeClub(user, "driver_thunderhead", 2));  // is not the player's
    EXPECT_EQ(club().level, 1);
    EXPECT_EQ(coins(), before);

    // The second request is sent before the first is answered, and by its turn the club has
    // reached level 2 already. It is answered with that club, and 3 cards and 150 coins are gone
    // once, not twice.
    const auto first = inventory.upgradeClub(user, driver, 2), twice = inventory.upgradeClub(user, driver, 2);
    game.answerTo(first);
    EXPECT_EQ(game.answerTo(twice)->level, 2);
    EXPECT_EQ(club().level, 2);
    EXPECT_EQ(club().upgradePoints, 15 - 3);
    EXPECT_EQ(coins(), before - 150);
    // Pays away enough to leave exactly 399 coins, one short of the price of level 3. The 12 cards
    // that are left must stay untouched when the upgrade is turned down.
    game.asServer([&](ServerCall& call) { EXPECT_TRUE(pay(call, {float(coins()) - 399, CurrencyType::Virtual})); });
    EXPECT_EQ(game.answerTo(inventory.upgradeClub(user, driver, 3))->level, 2) << "a coin is missing";
    EXPECT_EQ(club().upgradePoints, 12);
    EXPECT_TRUE(game.failures.empty()) << game.report();
}

TEST(InventoryPage, TheBagTakesOnlyClubsAndBallsOfThePlayer) {
    GearGame game;
    auto& inventory = game.inventory();
    User& user = game.user();
    // Refers to the bag in the server's document, so the checks below see what the commands did
    // there and not what the client expects.
    const InventoryBag& bag = game.document().inventory->selectedBag();
    game.give({.clubCardPacks = {{"driver_long_morning", 1}}, .ballCardPacks = {{"dewdrop", 1}}});
    // The player was never given this club, so the driver from the start must stay in the bag.
    game.answerTo(inventory.selectClub(user, "driver_northwind"));
    EXPECT_TRUE(bag.selectedClubIds.contains("driver_beginner"));
    game.answerTo(inventory.selectClub(user, "driver_long_morning"));
    EXPECT_TRUE(bag.selectedClubIds.contains("driver_long_morning"));
    EXPECT_FALSE(bag.selectedClubIds.contains("driver_beginner"));
    // The new driver takes the place of the old one, so there are still eight clubs and not nine.
    EXPECT_EQ(bag.selectedClubIds.size(), 8u);

    // Two balls that the player doesn't have and one name that is no ball. After each of them the
    // bag must still hold the basic ball.
    for (const char* ball : {"full_moon", "four_leaf", "nonsense"}) {
        game.answerTo(inventory.selectBall(user, ball, "infoModal"));
        EXPECT_EQ(bag.selectedBallId, "basic") << ball;
    }
    game.answerTo(inventory.selectBall(user, "dewdrop", "infoModal"));
    EXPECT_EQ(bag.selectedBallId, "dewdrop");
    EXPECT_TRUE(game.failures.empty()) << game.report();
}

TEST(InventoryPage, PinsGoToOpenPlacesAndOneOfAKind) {
    GearGame game;
    auto& inventory = game.inventory();
    User& user = game.user();
    const InventoryBag& bag = game.document().inventory->selectedBag();
    game.give({.pinCardPacks = {{"compass_1", 1}, {"compass_2", 1}, {"windbreak_1", 2}, {"songbird_1", 1}}});
    // Each row is one choice and the three places after it. The rows go on from one another:
    // compass_1 goes to place 0 in the third row and is what the next two are refused for. The
    // last row's empty name clears place 0 and leaves the others alone.
    const struct {
        const char* pin;
        int place;
        std::vector<std::string> worn;
    } pins[] = {{"tailwind_1", 0, {"", "", ""}},  // is not the player's
                {"compass_1", 3, {"", "", ""}},   // no such place
                {"compass_1", 0, {"compass_1", "", ""}},
                {"windbreak_1", 0, {"compass_1", "", ""}},  // taken
                {"compass_2", 1, {"compass_1", "", ""}},    // of one group
                {"windbreak_1", 2, {"compass_1", "", "windbreak_1"}},
                {"songbird_1", 1, {"compass_1", "songbird_1", "windbreak_1"}},
                {"", 0, {"", "songbird_1", "windbreak_1"}}};
    // This has to come before the places are opened. Later the same choice would be refused only
    // for other reasons, or not at all.
    game.answerTo(inventory.selectPin(user, "compass_1", 2));
    EXPECT_EQ(bag.selectedPinIds[2], "") << "their league has not opened it";
    game.openPinPlaces();
    for (auto& [pin, place, worn] : pins) {
        game.answerTo(inventory.selectPin(user, pin, place));
        EXPECT_EQ(bag.selectedPinIds, worn) << pin << " at " << place;
        EXPECT_EQ(user.inventory->selectedBag().selectedPinIds, worn) << "the client agrees";
    }
    EXPECT_TRUE(game.failures.empty()) << game.report();
}

TEST(GearPage, AHoleUsesUpWhatItIsPlayedWith) {
    GearGame game;
    auto& inventory = game.inventory();
    User& user = game.user();
    // The amounts are chosen to run out at different times: breeze and songbird_1 with the first
    // hole, compass_1 with the second.
    game.give(
        {.ballCardPacks = {{"breeze", 1}, {"dewdrop", 5}}, .pinCardPacks = {{"compass_1", 2}, {"songbird_1", 1}}});
    game.answerTo(inventory.selectBall(user, "breeze", "infoModal"));
    game.openPinPlaces();
    game.answerTo(inventory.selectPin(user, "compass_1", 0));
    game.answerTo(inventory.selectPin(user, "songbird_1", 1));
    const Occasion hole{.mode = PlayedIn::Match, .id = "match-1", .course = "heron", .par = 4};
    GearUsedUp used;
    game.asServer([&](ServerCall& call) { used = useUpGear(call, hole); });
    EXPECT_EQ(used.ballId, "breeze");
    EXPECT_EQ(used.pinIds, (std::vector<std::string>{"compass_1", "songbird_1"}));
    EXPECT_EQ(inventory.getUserInventoryBall(user, "breeze")->quantity, 0);
    // The used up ball keeps its entry with quantity 0, and a last used index below 0 comes with
    // it.
    EXPECT_LT(inventory.getUserInventoryBall(user, "breeze")->lastUsedIndex, 0);
    // The bag still names breeze and both pins, but only what is left can be used. The ball falls
    // back to basic, and of the pins only compass_1 has one more to give.
    game.asServer([&](ServerCall& call) { used = useUpGear(call, {.mode = PlayedIn::Match, .id = "match-2"}); });
    EXPECT_EQ(used.ballId, "basic") << "the other one is used up";
    EXPECT_EQ(used.pinIds, std::vector<std::string>{"compass_1"});
    EXPECT_EQ(inventory.getUserInventoryPin(user, "compass_1")->quantity, 0);
    // Counts kinds and not single balls, as the five dewdrops alone would be more than 3. Breeze
    // is among the kinds although none is left.
    EXPECT_EQ(inventory.getTotalInventoryBallsCollected(user), 3) << "what was once collected stays so";

    // The prop pin paid for the eagle; of the other match it knows nothing.
    game.asServer([&](ServerCall& call) { call.server.tell(call, HolePlayed{.on = hole, .strokes = 2}); });
    const auto results = game.answerTo(getService<PinServiceApi>().getPropPinResults("match-1", 0, 0));
    ASSERT_EQ(results.size(), 1u);
    EXPECT_EQ(results[0].pinId, "songbird_1");
    EXPECT_EQ(results[0].rewardTier, 1);
    EXPECT_EQ(results[0].rewardBoost->amount, 150);
    EXPECT_TRUE(game.answerTo(getService<PinServiceApi>().getPropPinResults("match-2", 0, 0)).empty());

    EXPECT_EQ(user.inventory->selectedBag().selectedPinIds[0], "compass_1") << "they stay where they are";
    // The settings are copied before the change, so the client's own document stays as it is until
    // the command has gone through the server.
    auto settings = std::make_shared<GlobalSettings>(*user.clientSettings);
    settings->removePinsAfterHole = true;
    game.answerTo(getService<UserServiceApi>().updateClientSettings(settings));
    // With the setting on, the same hole told once more empties all three places. Without it, the
    // pins stayed through the first telling.
    game.asServer([&](ServerCall& call) { call.server.tell(call, HolePlayed{.on = hole, .strokes = 4}); });
    EXPECT_EQ(user.inventory->selectedBag().selectedPinIds, (std::vector<std::string>{"", "", ""}));
}

TEST(GearPage, MasteryPinsAreWonAndTaken) {
    GearGame game;
    RewardedItem five;
    five.masteryPins = 5;
    // The gift also has to create the mastery data, which the following lines dereference.
    game.give(five);
    ASSERT_TRUE(game.user().courseMastery);
    EXPECT_EQ(game.user().courseMastery->masteryPinCount, 5);
    game.asServer([](ServerCall& call) {
        // Asking for 6 of 5 must fail without taking any. Had it taken what was there, the 3 after
        // it would fail and the count could not end at 2.
        EXPECT_FALSE(takeMasteryPins(call, 6));
        EXPECT_TRUE(takeMasteryPins(call, 3));
    });
    EXPECT_EQ(game.user().courseMastery->masteryPinCount, 2);
}

TEST(PinService, BoostsOneAfterTheOther) {
    World world;
    World::Scope scope(world);
    using enum RewardBoost::IncreaseType;
    using enum RewardBoost::RewardTypes;
    // A result without a tier, like the last one, pays nothing, and one for trophies doesn't touch
    // coins.
    const std::vector<PropPinResult> results = {{"a", RewardBoost{10, Flat, Virtual}, 0},
                                                {"b", RewardBoost{10, Percentage, Virtual}, 1},
                                                {"c", RewardBoost{100, Flat, Trophies}, 0},
                                                {"d", RewardBoost{100, Flat, Virtual}, std::nullopt}};
    // The boosts work in the order of the list: 50 + 10 = 60, and 10 percent more make 66. The
    // other way round it would be 65. Below, 3 coins and 10 percent make 3.3, which is rounded up
    // to 4.
    EXPECT_EQ(PinServiceApi::getValueBoostedByProps(results, 50, Virtual), 66);
    EXPECT_EQ(PinServiceApi::getValueBoostedByProps({results[1]}, 3, Virtual), 4);
    EXPECT_EQ(PinServiceApi::getPropPinRewardString(1500, Percentage, Trophies),
              "1,500% <sprite name=\"trophyIcon\" tint=1>");
}
