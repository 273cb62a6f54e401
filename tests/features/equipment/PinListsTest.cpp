/*
 * Fills an inventory with pins of known strength and quantity, asks statPinsOf and propPinsOf for
 * different filters, and compares the ids in their exact order. Pins holds the game data and the
 * inventory that both lists read, and idsOf joins a list into one string, so that a wrong order is
 * readable in the failure. The second test replaces the translation by one that echoes keys and
 * values, then checks the words made for single pins. Its pin and its prop are changed step by
 * step, so the order of the steps matters there.
 */
#include <gtest/gtest.h>

#include "core/text/Translation.h"
#include "features/equipment/PinWords.h"
#include "features/equipment/pins/PinFilter.h"

using namespace Game;

namespace {

using Prop = PropPinProgressionItem;
using PaidIn = RewardBoost::RewardTypes;

// A player's pins: so many of each.
struct Pins {
    GlobalGameData gameData;
    Inventory inventory;

    // Game data and owned pin share one config, so a later change through the returned reference
    // or through pinProgressionConfig is seen by both. The reference stays good while Pins lives
    // and the id is not added again.
    template <class Kind>
    Kind& add(const std::string& id, int quantity) {
        auto config = std::make_shared<Kind>();
        config->pinId = id;
        config->refillType = RefillType::refillable;
        gameData.pinProgressionConfig[id] = config;
        auto owned = std::make_shared<InventoryPin>();
        owned->pinId = id, owned->quantity = quantity, owned->config = config;
        // A cast to the other kind gives null, so of statConfig and propConfig just the one that
        // fits Kind is set.
        owned->statConfig = std::dynamic_pointer_cast<StatPinProgressionItem>(owned->config);
        owned->propConfig = std::dynamic_pointer_cast<PropPinProgressionItem>(owned->config);
        inventory.pins[id] = owned;
        return *config;
    }
    // The amount counts for the ball when club is None and for the club otherwise; the other
    // amount is 0.
    void stat(const std::string& id, int quantity, ClubStatType club, BallStatType ball, float amount,
              std::vector<ClubType> clubs = {}) {
        auto& pin = add<StatPinProgressionItem>(id, quantity);
        pin.clubModifier = club, pin.ballModifier = ball, pin.clubTypesAffected = std::move(clubs);
        pin.increaseClubAmount = club == ClubStatType::None ? 0 : amount;
        pin.increaseBallAmount = club == ClubStatType::None ? amount : 0;
    }
};

std::string idsOf(const std::vector<OwnedPin>& pins) {
    std::string ids;
    for (auto& pin : pins) ids += (ids.empty() ? "" : " ") + pin->pinId;
    return ids;
}

}

TEST(PinLists, HoldWhatThePlayerCanUseTheStrongestFirst) {
    Pins all;
    using enum ClubStatType;
    const auto noBall = BallStatType::None;
    all.stat("straight", 2, Accuracy, noBall, 5, {ClubType::Driver, ClubType::Wedge});
    all.stat("straighter", 1, Accuracy, noBall, 10, {ClubType::Driver});
    all.stat("far", 1, None, BallStatType::PowerMulti, 1);
    all.stat("further", 1, None, BallStatType::PowerMulti, 3);
    all.stat("spin", 9, BackSpin, noBall, 5, {ClubType::Wedge});
    // This one and the next have configs and still must not be listed: one is refillable with none
    // left, the other is hidden with five in hand. Their 99 would put them on top of the Driver
    // list.
    all.stat("used-up", 0, Accuracy, noBall, 99, {ClubType::Driver});
    all.stat("hidden", 5, Accuracy, noBall, 99, {ClubType::Driver});
    all.gameData.pinProgressionConfig["hidden"]->metadata.hidden = true;
    all.stat("endless", 0, TopSpin, noBall, 5);
    // With unlimited refill a quantity of 0 does not matter, so this one is listed where used-up
    // is not.
    all.gameData.pinProgressionConfig["endless"]->refillType = RefillType::unlimited;
    all.gameData.pinProgressionConfig["nobody-has-it"] = std::make_shared<StatPinProgressionItem>();
    // Driver puts the 10 of straighter before the 5 of straight, though the player has fewer of
    // it; Accuracy goes by quantity, 2 before 1. The pin endless names no club and is absent under
    // Driver and Wedge.
    const struct {
        StatFilterOption option;
        const char* pins;
    } stats[] = {{StatFilterOption::All, "straight straighter far further spin endless"},
                 {StatFilterOption::Power, "further far"},
                 {StatFilterOption::Accuracy, "straight straighter"},  // there by their number
                 {StatFilterOption::TopSpin, "endless"},
                 {StatFilterOption::Curl, ""},
                 {StatFilterOption::Driver, "straighter straight"},
                 {StatFilterOption::Wedge, "spin straight"}};
    for (auto& [option, pins] : stats)
        EXPECT_EQ(idsOf(statPinsOf(all.inventory, all.gameData, option)), pins) << enumText(option);

    auto prop = [&](const char* id, int quantity, PaidIn reward, Prop::PinMission mission, GameModeRequired mode) {
        auto& pin = all.add<Prop>(id, quantity);
        pin.rewardType = reward, pin.pinMission = mission, pin.gameModesAllowed = {mode};
    };
    prop("bird", 1, PaidIn::Virtual, Prop::PinMission::HoleScore, GameModeRequired::Any);
    prop("road", 4, PaidIn::SeasonPoints, Prop::PinMission::DriveDistance, GameModeRequired::Tournament);
    prop("laurel", 7, PaidIn::Trophies, Prop::PinMission::H2HOutcome, GameModeRequired::H2H);
    // GameModeRequired::Any fits whatever mode is asked for, so bird stays under Battle and H2H.
    // The mission of laurel fits MatchResult, but its mode is H2H, so asking for Tournament leaves
    // nothing.
    const struct {
        PropFilterOption option;
        std::optional<GameModeRequired> mode;
        const char* pins;
    } props[] = {{PropFilterOption::All, {}, "laurel road bird"},
                 {PropFilterOption::All, GameModeRequired::Battle, "bird"},
                 {PropFilterOption::All, GameModeRequired::H2H, "laurel bird"},
                 {PropFilterOption::Coins, {}, "bird"},
                 {PropFilterOption::DriveDistance, {}, "road"},
                 {PropFilterOption::MatchResult, GameModeRequired::Tournament, ""}};
    for (auto& [option, mode, pins] : props)
        EXPECT_EQ(idsOf(propPinsOf(all.inventory, all.gameData, option, mode)), pins) << enumText(option);
}

// Without texts, their keys stand for them.
TEST(PinWords, NameClubsTogetherAndToursInRuns) {
    World world;
    World::Scope scope(world);
    // The first argument is dropped, so the expected words hold just the key, then name=value for
    // each replacement.
    world.part<Translation>().translate = [](std::string_view, std::string_view key, const Replacements& values) {
        std::string text(key);
        for (auto& [name, value] : values) text += " " + name + "=" + value;
        return text;
    };
    StatPinProgressionItem pin;
    pin.clubModifier = ClubStatType::Accuracy;
    pin.increaseClubAmount = 5;
    using enum ClubType;
    // The order given does not matter: Wood, Driver comes out with the driver first. Three irons
    // and two wedges fold into their categories, while a lone LongIron or Wedge keeps its own
    // name.
    const struct {
        std::vector<ClubType> clubs;
        const char* gear;
    } gears[] = {{{}, "all-clubs"},
                 {{Wood, Driver}, "club.type.plural-driver + club.type.plural-wood"},
                 {{Driver, Wood, LongIron, ShortIron, RoughIron, SandWedge, Wedge},
                  "club.type.plural-driver + club.type.plural-wood + club.category-irons + club.category-wedges"},
                 {{Wedge, LongIron}, "club.type.plural-longiron + club.type.plural-wedge"}};
    for (auto& [clubs, gear] : gears) {
        pin.clubTypesAffected = clubs;
        EXPECT_EQ(wordsOf(pin).gear, gear);
    }
    EXPECT_EQ(wordsOf(pin).description, "stat-description-club statType=stat.accuracy statAmt=+5");
    pin.clubModifier = ClubStatType::None, pin.ballModifier = BallStatType::All;
    pin.ballsAffected = {"ALL"};
    // The clubs of the last case are still in clubTypesAffected; with clubModifier None they no
    // longer count.
    EXPECT_EQ(wordsOf(pin).gear, "all-balls");

    Prop prop;
    prop.pinMission = Prop::PinMission::H2HOutcome, prop.increaseType = RewardBoost::IncreaseType::Percentage;
    // Tours are sorted and neighbours joined, so 5, 1, 3, 2 reads 1-3/5. With Battle as the only
    // mode they are left out of the text.
    prop.toursAllowed = {5, 1, 3, 2};
    prop.gameModesAllowed = {GameModeRequired::Battle};
    EXPECT_EQ(descriptionOf(prop), "prop.desc.H2HOutcome-Percentage gameModes=game-mode.Battle tours=");
    prop.gameModesAllowed = {GameModeRequired::H2H, GameModeRequired::Tournament};
    EXPECT_EQ(descriptionOf(prop),
              "prop.desc.H2HOutcome-Percentage gameModes=game-mode.Tournament/game-mode.H2H "
              "tours=prop.tours val=1-3/5");
}
