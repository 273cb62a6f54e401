#include "../../RandomUser.h"
#include "EndedHole.h"
#include "models/User.h"
#include "play/modes/GameModeManager.h"

// Two players touch whatever there is on tours, in matches and on their results, against each other or the computer.
// The link breaks, the game is killed, holes end: each finds home, and nobody's coins are forgotten.
using namespace Game;

// In a match the back key asks whether to give up.
static void leave(Phone& phone) {
    phone.rest(1);
    for (int tries = 0; tries < 40 && !phone.canTap("playButton"); ++tries) {
        const auto ways = {"plainButton", "quietButton"};
        const auto way = std::ranges::find_if(ways, [&](const char* name) { return phone.canTap(name); });
        if (way == ways.end())
            phone.press(Key::Back), phone.rest(1);
        else
            phone.tap(*way, 2);
    }
    EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
}

TEST(RandomUse, OfMatches) {
    eachRandomUser([](RandomUser& somebody) {
        Random& random = somebody.random;
        Phone ada, bob{{.with = &ada}};
        const std::array<Phone*, 2> both{&ada, &bob};
        for (Phone* phone : both) phone->onServer().change<User>().globalProgress->virtualCoins = 100'000;
        for (Phone* phone : both) phone->startAnew();
        for (int step = 0; step < 60; ++step) {
            Phone& phone = *both[std::size_t(random.between(0, 2))];
            somebody.story += &phone == &ada ? "Ada: " : "Bob: ";
            if (World::Scope inHand(phone.world); !GameModeManager::getCurrentGameMode()) {
                leave(phone);
                if (testing::Test::HasFailure()) return somebody.expectNoErrors();
                phone.play("headToHeadButton");
                if (phone.canTap("playFlag")) phone.tap("playFlag", random.between(0.2f, 20.0f));
            }
            if (random.between(0, 20) == 0) phone.link->weather().messagesUntilCut = random.between(1, 6);
            if (random.between(0, 30) == 0) phone.killAndStart(), somebody.story += "(killed), ";
            if (random.between(0, 5) == 0 && matchPlayedBy(phone.server, phone.user()->id)) {
                const int strokesMore = random.between(-1, 2);
                phone.server.attempt("a hole ends", [&] { endHole(phone.server, phone.user()->id, strokesMore); });
                somebody.story += "(the hole ends), ";
            }
            somebody.touchSomething(phone);
        }
        for (Phone* phone : both) phone->link->weather() = {};
        ada.rest(5);
        for (Phone* phone : both) {
            leave(*phone);
            phone->rest(2);
            EXPECT_FALSE(matchPlayedBy(phone->server, phone->user()->id)) << somebody.story;
            EXPECT_EQ(phone->user()->globalProgress->virtualCoins,
                      phone->onServer().get<User>().globalProgress->virtualCoins)
                << somebody.story;
        }
        std::erase_if(somebody.log.lines, [](auto& line) {  // a search for a shot may try one that never rests
            return line.second.starts_with("Stopping the simulation");
        });
        somebody.expectNoErrors();
    });
}
