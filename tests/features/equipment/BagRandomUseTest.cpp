#include "Phone.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "models/User.h"

// Somebody touches whatever there is in his bag, in a hurry, and the server takes cards, coins and balls only as it
// should. RANDOM_USE="4711 1" ./test RandomUse plays that one again.
using namespace Game;

TEST(RandomUse, InTheBag) {
    int first = 0, count = 2;
    if (const char* wanted = std::getenv("RANDOM_USE")) std::sscanf(wanted, "%d %d", &first, &count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("player " + std::to_string(seed));
        LogCapture log;
        Random random{std::uint64_t(seed)};
        Phone phone;
        {
            auto& user = phone.onServer().change<User>();
            user.globalProgress->virtualCoins = 5000;
            for (const char* id : {"driver_long_morning", "wood_willow_bend", "putter_steady_hand"})
                user.inventory->clubs[id] = std::make_shared<InventoryClub>(
                    InventoryClub{.clubId = id, .level = 1, .upgradePoints = random.between(0, 40)});
            for (const char* id : {"compass_1", "tailwind_2", "songbird_1"})
                user.inventory->pins[id] = std::make_shared<InventoryPin>(
                    InventoryPin{.pinId = id, .quantity = random.between(0, 4)});
            user.inventory->balls["breeze"] =
                std::make_shared<InventoryBall>(InventoryBall{.ballId = "breeze", .quantity = random.between(0, 5)});
        }
        phone.startAnew();
        std::string story;
        for (int step = 0; step < 50; ++step) {
            if (phone.canTap("bag")) phone.tap("bag");
            const auto names = phone.choices();
            if (names.empty()) {
                phone.rest(2);
                continue;
            }
            const std::string& name = names[std::size_t(random.between(0, int(names.size())))];
            story += name + ", ";
            phone.tap(name, random.unit() < 0.5f ? 0.05 : 1);
            if (random.between(0, 10) == 0) phone.press(Key::Back);
        }
        for (int i = 0; i < 12 && !phone.canTap("playButton"); ++i) phone.press(Key::Back), phone.rest(1);
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere() << " after " << story;
        phone.rest(2);
        const User& known = phone.onServer().get<User>();
        EXPECT_GE(known.globalProgress->virtualCoins, 0);
        EXPECT_EQ(phone.user()->globalProgress->virtualCoins, known.globalProgress->virtualCoins);
        for (auto& [id, club] : known.inventory->clubs) {
            const auto& shown = phone.user()->inventory->clubs.at(id);
            EXPECT_EQ(shown->level, club->level) << id;
            EXPECT_EQ(shown->upgradePoints, club->upgradePoints) << id;
        }
        for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line << " after " << story;
    }
}
