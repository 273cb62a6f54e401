/*
 * Checks how a bag is made from an inventory and how a club is chosen for a lie and a distance.
 * The first test feeds the factory one usable club and two bad entries, then asks the finder about
 * the resulting bag. The second uses the clubs that the sample golfer has from the start.
 */
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "physics/course/Links.h"

namespace Game {

TEST(ClubBag, TakesTheSelectedClubsAndLeavesTheOthersEmpty) {
    Links links;
    Inventory inventory;
    inventory.bags.emplace_back();
    // Puts the club into the inventory and selects it for the first bag, since a club needs both
    // to be taken.
    auto own = [&](const std::string& id, ClubType type) {
        auto club = std::make_shared<InventoryClub>();
        club->clubId = id;
        club->config = std::make_shared<ClubProgressionItem>();
        club->config->clubType = type;
        inventory.clubs[id] = club;
        inventory.bags[0].selectedClubIds.insert(id);
    };
    own("driver_beginner", ClubType::Driver);
    own("of-another-game", ClubType::Wood);
    inventory.bags[0].selectedClubIds.insert("putter_1");  // not owned

    LogCapture log;
    const ClubBag& bag = ClubFactory::createClubBag(inventory, *links.golfer);
    // The bag has eight places however few clubs are selected. A place without a club keeps its
    // entry but has no clubPhysicsParams, so these must be tested before use.
    ASSERT_EQ(bag.clubs.size(), 8u);
    EXPECT_TRUE(bag.clubs[0]->clubPhysicsParams);
    EXPECT_EQ(bag.clubs[0]->clubPhysicsParams->launchAngle, 12);
    for (std::size_t i = 1; i < 8; ++i) EXPECT_FALSE(bag.clubs[i]->clubPhysicsParams) << i;
    // A club missing from the sheet and a selected id that is not owned are both logged and passed
    // over. Neither stops the bag from being made.
    EXPECT_TRUE(log.contains("Unable to find club of-another-game in Clubs sheet"));
    EXPECT_TRUE(log.contains("unable to find selectedClubId putter_1 in users inventory of clubs"));

    // Clubs that nobody owns have no distance.
    links.golfer->clubBag = const_cast<ClubBag*>(&bag);
    EXPECT_EQ(ClubFinder::getMaxDistanceClubForTerrainType(*links.golfer, TerrainType::Tee)->clubType,
              ClubType::Driver);
    // The driver, the only club with parameters, does not count on the fairway. The answer is then
    // null and the distance 0, which callers must expect.
    EXPECT_FALSE(ClubFinder::getMaxDistanceClubForTerrainType(*links.golfer, TerrainType::Fairway));
    EXPECT_EQ(ClubFinder::getMaxDistanceForTerrainType(*links.golfer, TerrainType::Fairway), 0);
}

TEST(ClubFinder, RecommendsTheShortestClubThatReaches) {
    Links links;
    struct Case {
        TerrainType lie;
        float feet;
        ClubType club;
        SwingType swing;
    };
    // The lie matters as much as the distance: 800 feet take a wood from the fairway but the
    // driver from the tee, and 100 feet out of deep rough take the rough iron.
    for (const Case& c : {Case{TerrainType::Fairway, 300, ClubType::Wedge, SwingType::Full},
                          Case{TerrainType::Fairway, 800, ClubType::Wood, SwingType::Full},
                          Case{TerrainType::Tee, 800, ClubType::Driver, SwingType::Full},
                          Case{TerrainType::Tee, 400, ClubType::ShortIron, SwingType::Full},
                          Case{TerrainType::RoughDeep, 100, ClubType::RoughIron, SwingType::Full},
                          Case{TerrainType::Bunker, 600, ClubType::SandWedge, SwingType::Full},
                          Case{TerrainType::Green, 30, ClubType::Putter, SwingType::Putt}}) {
        // Both are filled in by the call. They are made anew for each case, so an answer left from
        // the case before cannot pass.
        ClubType club{};
        SwingType swing{};
        ClubFinder::getRecommendedClub(*links.golfer, c.feet, 0, 0, 0, c.lie, false, false, club, swing);
        EXPECT_EQ(club, c.club) << enumText(c.lie) << " " << c.feet;
        EXPECT_EQ(swing, c.swing);
    }
}

}
