/*
 * Checks when the input lock begins and ends, and what the player sees of it meanwhile. Locks are
 * added and removed by key through the input manager, and the lock screen follows: it may outlast
 * the last key, because a visual that has appeared stays for a while.
 */
#include "ui/views/LongWait.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {
struct InputLockTest : ViewFixture {
    InputLockController& screen = *input.inputLockView;
    // Gives the game time from adding the lock until the screen is free again, which can be later
    // than the removal. The limit of 10 seconds turns a lock that never ends into a wrong number
    // instead of an endless loop.
    double lockedFor(double seconds, bool showVisual) {
        double from = world.time.game;
        input.addLock("test", showVisual);
        EXPECT_TRUE(screen.isLocked);
        run(seconds);
        input.removeLock("test");
        while (screen.isLocked && world.time.game < from + 10) world.frame();
        return world.time.game - from;
    }
};
}

TEST_F(InputLockTest, TheVisualShowsOnlyWhenItTakesLong) {
    struct {
        double held;
        bool showVisual;
        double up;
    } cases[] = {{0, true, 0}, {0.1, true, 0.1}, {0.5, true, 1}, {3, true, 3}, {0.5, false, 0.5}};
    // A lock of 0.1 s ends at once, as no visual has come up yet. At 0.5 s it has, and stays until
    // 1 s; without a visual the same lock ends at 0.5 s.
    for (auto& each : cases) EXPECT_NEAR(lockedFor(each.held, each.showVisual), each.up, 0.035) << each.held;

    input.addLock("quiet", false);
    run(2);
    EXPECT_FALSE(screen.isLockVisible);
    input.addLock("loud");
    world.frame();
    EXPECT_TRUE(screen.isLockVisible);
    // Removing a key that nobody holds changes nothing, and "quiet" still locks the screen.
    input.removeLock("loud"), input.removeLock("unknown");
    run(1);
    EXPECT_TRUE(screen.isLocked);
    input.removeAllLocks();
    EXPECT_FALSE(screen.isLocked);
}

TEST_F(InputLockTest, OnlyWhoMayWaitForTheServerIsToldSo) {
    const auto& told = interface.findBelow<LongWait>()->content;
    for (LockedBy by : {LockedBy::Device, LockedBy::Server}) {
        const InputLock lock("test", true, by);
        run(5);
        EXPECT_TRUE(screen.isLockVisible);
        EXPECT_EQ(told->isActive(), by == LockedBy::Server);
    }
}

TEST_F(InputLockTest, TheVisualStaysWhileGameTimeStands) {
    input.addLock("test");
    run(0.5);
    EXPECT_TRUE(screen.isLockVisible);
    // The visual's remaining time counts in game time, so it cannot run out while the scale is 0.
    world.time.scale = 0;
    input.removeLock("test");
    run(5);
    EXPECT_TRUE(screen.isLocked);
    world.time.scale = 1;
    run(1);
    EXPECT_FALSE(screen.isLocked);
}

TEST_F(InputLockTest, ALockEndsWithItsOwner) {
    {
        InputLock lock("mine");
        // The emptied lock and the new one both end with this block, and the key must be gone
        // after it.
        InputLock moved = std::move(lock);
        EXPECT_TRUE(input.hasLock("mine"));
    }
    EXPECT_FALSE(input.isLocked());
}

TEST_F(InputLockTest, NoTouchReachesALockedScreen) {
    write("Tappable", "SampleScreen  at=fill\n  Button  at=fill onClick=tap\n    Image  at=fill\n");
    screens.addView("Tappable"), run(1);
    tap({500, 900});
    EXPECT_EQ(current()->taps, 1);
    input.addLock("test", false);
    tap({500, 900});
    EXPECT_EQ(current()->taps, 1);
    input.removeLock("test");
    run(0.1);
    tap({500, 900});
    EXPECT_EQ(current()->taps, 2);
}
