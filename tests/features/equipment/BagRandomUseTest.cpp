/*
 * Lets random users touch the game fifty times each, mostly from the bag, and then compares the
 * phone with the server. The stock is written at the server first, the game is started anew so
 * that it loads it, and after the touches coins, levels and upgrade points must be the same on
 * both sides.
 */
#include "../../RandomUser.h"
#include "models/User.h"

// Somebody touches whatever there is in the bag, and the server takes cards, coins and balls only as it should.
using namespace Game;

TEST(RandomUse, InTheBag) {
    eachRandomUser([](RandomUser& somebody) {
        Phone phone;
        {
            auto& user = phone.onServer().change<User>();
            user.globalProgress->virtualCoins = 5000;
            for (const char* id : {"driver_long_morning", "wood_willow_bend", "putter_steady_hand"})
                user.inventory->clubs[id] = std::make_shared<InventoryClub>(
                    InventoryClub{.clubId = id, .level = 1, .upgradePoints = somebody.random.between(0, 40)});
            for (const char* id : {"compass_1", "tailwind_2", "songbird_1"})
                user.inventory->pins[id] = std::make_shared<InventoryPin>(
                    InventoryPin{.pinId = id, .quantity = somebody.random.between(0, 4)});
            user.inventory->balls["breeze"] = std::make_shared<InventoryBall>(
                InventoryBall{.ballId = "breeze", .quantity = somebody.random.between(0, 5)});
        }
        phone.startAnew();
        for (int step = 0; step < 50; ++step) {
            // Touches can lead out of the bag; where its button is in reach, the next one starts
            // there again.
            if (phone.canTap("bag")) phone.tap("bag");
            somebody.touchSomething(phone);
        }
        somebody.goHome(phone);
        const User& known = phone.onServer().get<User>();
        EXPECT_GE(known.globalProgress->virtualCoins, 0);
        EXPECT_EQ(phone.user()->globalProgress->virtualCoins, known.globalProgress->virtualCoins);
        for (auto& [id, club] : known.inventory->clubs) {
            // `at` throws if the phone lacks a club that the server knows, so a missing one is not
            // passed over.
            const auto& shown = phone.user()->inventory->clubs.at(id);
            EXPECT_EQ(shown->level, club->level) << id;
            EXPECT_EQ(shown->upgradePoints, club->upgradePoints) << id;
        }
        somebody.expectNoErrors();
    });
}
