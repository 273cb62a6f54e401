#include "../../Phone.h"
#include "../../Switches.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"

// Somebody touches whatever there is around tournaments and challenges, in a hurry, with a poor link, and now and then
// with less money than they believe. RANDOM_USE="4711 1" ./test RandomUse plays that one again.
using namespace Game;

static void comeHome(Phone& phone) {
    for (int i = 0; i < 60 && !phone.canTap("playButton"); ++i) {
        if (phone.canTap("saveExitButton"))
            phone.tap("saveExitButton");  // out of a round
        else if (phone.canTap("next"))
            phone.tap("next");  // a bag is seen to its end
        else
            phone.press(Key::Back), phone.rest(1);
    }
}

TEST(RandomUse, OfTournamentsAndChallenges) {
    int first = 0, count = 2;
    switches::randomUse.read(first, count);
    static constexpr const char* links[] = {"tournaments",
                                            "tournaments/vip_categories/grid/quick rounds",
                                            "tournaments/vip_categories",
                                            "tournaments/challenge/whisper_full_loop",
                                            "tournaments/challenge/heron_short_game",
                                            "tournaments/challenge/gone"};
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("player " + std::to_string(seed));
        LogCapture log;
        Random random{std::uint64_t(seed)};
        Phone phone;
        phone.reachMenu();
        std::string story;
        for (int step = 0; step < 50; ++step) {
            if (phone.canTap("pauseButton")) comeHome(phone);
            if (phone.canTap("playButton") || random.between(0, 8) == 0) {
                const char* link = links[std::size_t(random.between(0, int(std::size(links))))];
                story += std::string(link) + ", ";
                World::Scope inHand(phone.world);
                FlowManager::instance()->loadHyperlink(link).ifPossible();
                phone.rest();
            }
            if (random.between(0, 10) == 0)
                phone.asServer([](ServerCall& call) { call.player.change<User>().globalProgress->virtualCoins = 100; });
            if (random.between(0, 8) == 0) phone.link->weather().messagesUntilCut = random.between(1, 4);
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
        comeHome(phone);
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere() << " after " << story;
        World::Scope inHand(phone.world);
        EXPECT_FALSE(InputLockManager::instance()->isLocked()) << story;
        for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line << " after " << story;
    }
}
