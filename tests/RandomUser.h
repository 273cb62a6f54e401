#pragma once

#include "Phone.h"
#include "Switches.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "ui/views/InputLockManager.h"

namespace Game {

// A player in a hurry who touches whatever is there. Their number alone decides what they do.
struct RandomUser {
    explicit RandomUser(int seed) : seed(seed), random(std::uint64_t(seed)) {}

    void touchSomething(Phone& phone) {
        const auto names = phone.choices();
        if (names.empty()) return phone.rest(2);
        const std::string& name = names[std::size_t(random.between(0, int(names.size())))];
        story += name + ", ";
        phone.tap(name, random.unit() < 0.5f ? 0.05 : 1);
        if (random.between(0, 10) == 0) phone.press(Key::Back);
    }
    // The window that shows what a bag held has a "playButton", too, and may come by itself.
    static bool isHome(Phone& phone) { return phone.canTap("playButton") && phone.canTap("settings"); }
    // The back key always leads home; a bag is opened to its end, and a round is left by its menu.
    void goHome(Phone& phone) {
        for (int i = 0; i < 30 && !isHome(phone); ++i) {
            if (phone.canTap("flagButton")) {  // a message that has to be read
                phone.tap("flagButton", 5);
                continue;
            }
            if (phone.canTap("next")) phone.tap("next");
            if (phone.canTap("saveExitButton")) phone.tap("saveExitButton");
            phone.press(Key::Back), phone.rest(1);
        }
        EXPECT_TRUE(isHome(phone)) << phone.whatIsThere() << " after " << story;
        phone.rest(2);
    }
    // Goes there from home again and again, over a poor link. In the end the player is home, and nothing of it is left.
    void liveIn(Phone& phone, const std::string& place, int steps = 60) {
        for (int step = 0; step < steps; ++step) {
            if (isHome(phone)) phone.tap(place);
            if (random.between(0, 8) == 0) phone.link->weather().messagesUntilCut = random.between(1, 4);
            touchSomething(phone);
        }
        goHome(phone);
        expectNoErrors();
        World::Scope inHand(phone.world);
        EXPECT_FALSE(InputLockManager::instance()->isLocked()) << story;
    }
    void expectNoErrors() const {
        for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line << " after " << story;
    }

    const int seed;
    LogCapture log;
    Random random;
    std::string story;
};

// RANDOM_USE="4711 1" ./test RandomUse lets number 4711 play again; without it, a few numbers play.
inline void eachRandomUser(const std::function<void(RandomUser&)>& plays, int count = 2) {
    int first = 0;
    switches::randomUse.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("player " + std::to_string(seed));
        RandomUser user(seed);
        plays(user);
    }
}

}
