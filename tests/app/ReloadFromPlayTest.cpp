
#include "../Switches.h"
#include "Phone.h"
#include "app/ReloadManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/random/Random.h"
#include "features/tournaments/round/RoundByTouches.h"
#include "models/User.h"
#include "play/Finger.h"
#include "play/modes/GameModeBaseDriver.h"

// The game starts anew while somebody plays: at any moment of each mode, also behind the loading picture, before the
// results or with a window open. RELOADS="0 200" ./test ReloadFromPlay does so two hundred times, "17 1" the
// seventeenth again.
using namespace Game;

namespace {

struct WayToPlay {
    const char* name;
    std::vector<const char*> taps;
};
const WayToPlay ways[] = {{"a match", {"playButton", "headToHeadButton", "playFlag"}},
                          {"lucky shot", {"playButton", "MiniGamesCard", "playFlag"}},
                          {"mini golf", {"playButton", "MiniGamesCard", "playButton"}},
                          {"practice", {"playButton", "practiceButton"}},
                          {"a tournament", {}}};

// Ends together with the services, and looks who could still ask them for something.
struct LastService : ServiceLocator::IDestroy {
    explicit LastService(int& modesLeft) : modesLeft(modesLeft) {}
    void destroy() override { modesLeft += int(World::current().findAll<GameModeBaseDriver>(true).size()); }
    int& modesLeft;
};

}

TEST(ReloadFromPlay, TheSamePlayerIsAtHomeAgain) {
    int first = 0, count = int(std::size(ways));
    switches::reloads.read(first, count);
    Phone phone;
    const std::string player = phone.user()->id;
    for (int number = first; number < first + count; ++number) {
        const WayToPlay& way = ways[std::size_t(number) % std::size(ways)];
        SCOPED_TRACE(std::to_string(number) + ", " + way.name);
        Random random(std::uint64_t(number) * 2654435761u + 1);
        for (const char* name : way.taps) phone.tap(name);
        if (way.taps.empty()) EXPECT_TRUE(RoundByTouches(phone).enter());
        const bool isLoading = number >= int(std::size(ways)) && random.unit() < 0.3f;
        const double length = isLoading ? random.between(0.0f, 3.0f) : random.between(10.0f, 60.0f);
        Finger finger(phone.world, [&] { phone.frame(); });
        for (const double end = phone.world.time.real + length; phone.world.time.real < end; phone.frame())
            if (GameModeManager::getCurrentGameMode()) finger.play();
        if (random.between(0, 3) == 0) phone.press(Key::Back);
        EXPECT_TRUE(isLoading || GameModeManager::getCurrentGameMode()) << phone.whatIsThere();
        int modesLeft = 0;
        ServiceLocator::instance()->registerService(std::make_shared<LastService>(modesLeft));
        phone.startAnew();
        EXPECT_EQ(modesLeft, 0) << "a mode outlived its services";
        ASSERT_TRUE(phone.user() && phone.user()->id == player);
        // A match that was left goes on; the menu comes after it.
        const auto isHome = [&] { return phone.canTap("playButton") && phone.canTap("settings"); };
        for (int i = 0; i < 50 && !(isHome() && (phone.rest(3), isHome())); ++i) phone.press(Key::Back), phone.rest(5);
        EXPECT_TRUE(isHome()) << phone.whatIsThere();
        if (testing::Test::HasFailure()) return;
    }
}
