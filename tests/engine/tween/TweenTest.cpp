/*
 * Drives tweens and sequences by hand, frame by frame with sixty to the second, and looks at the
 * value they write and the letters their callbacks log. A tween belongs to an owner and ends with
 * it; its handle can also finish, restart or kill it. Sequences put tweens one after the other or
 * side by side and can place calls at a time counted from their own beginning.
 */
#include "engine/tween/Tween.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace engine;

namespace {
struct Thing : Object {};
// thing is declared after the scope and so ends before it: its tweens lose their owner while their
// world still stands.
struct TweenTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>()}};
    World::Scope scope{world};
    Thing thing;
    float value = 0;
    std::string log;
    auto set() {
        return [this](float now) { value = now; };
    }
    void run(int frames) {
        for (int i = 0; i < frames; ++i) world.frame();
    }
};
}

TEST_F(TweenTest, RunsAfterItsDelayAndCompletesOnce) {
    auto running = tween(
                       &thing, [this] { return value; }, 10.0f, 1s, set())
                       .ease(Ease::linear)
                       .delay(0.5s);
    running.onStart([&] { log += "s"; }).onComplete([&] { log += "c"; });
    run(2);
    value = 4;  // the start is taken when the delay is over
    run(59);
    // 61 frames have run, about 30 of them after the delay: half way from 4 to 10 is 7. Counted
    // from the 0 at creation it would be 5.
    EXPECT_NEAR(value, 7, 0.2f);
    run(40);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(log, "sc");
    EXPECT_FALSE(running.isActive());
}

TEST_F(TweenTest, EndsWithItsOwnerAndWhenKilled) {
    auto owner = std::make_unique<Thing>();
    auto captured = std::make_shared<int>(0);
    tween(owner.get(), 0.0f, 1.0f, 1s, [this, captured](float now) { value = now; }).onComplete([&] { log += "x"; });
    auto killed = tween(&thing, 0.0f, 1.0f, 1s, [](float) {}).onComplete([&] { log += "x"; });
    killed.onKill([&] { log += "k"; });
    auto finished = tween(&thing, 0.0f, 5.0f, 1s, set()).onComplete([&] { log += "f"; });
    run(10);
    owner.reset();
    killed.kill();
    // Only this test still holds it: the death of the owner has freed the callback at once, not in
    // a later frame.
    EXPECT_EQ(captured.use_count(), 1);
    finished.finish();
    EXPECT_EQ(value, 5);
    run(60);
    EXPECT_EQ(log, "kf");
}

// The owner holds the handle, and with it end the callbacks: all but the one that is running.
TEST_F(TweenTest, ACallbackMayEndItsOwner) {
    struct Owner : Thing {
        Tween fade;
        Sequence row;
    };
    for (auto end : {+[](Owner& owner) { owner.fade.finish(); }, +[](Owner& owner) { owner.fade.restart(); },
                     +[](Owner& owner) { owner.row.finish(); }}) {
        auto owner = std::make_unique<Owner>();
        Owner& thing = *owner;
        bool ends = false;
        int calls = 0;
        std::vector<std::weak_ptr<int>> captures;
        auto fade = [&] {
            auto captured = std::make_shared<int>();
            captures.push_back(captured);
            return tween(&thing, 0.0f, 1.0f, 1s, [&, captured](float) {
                if (!ends) return;
                // Watches what this very callback has captured. The reset must not free it before
                // the callback returns, or the rest would run on dead captures.
                std::weak_ptr<int> own = captured;
                ++calls;
                owner.reset();
                ASSERT_FALSE(own.expired());
            });
        };
        thing.fade = fade();
        thing.row.then(fade()).then(fade());
        run(2);
        ends = true;
        end(thing);
        // Neither the restarted tween nor the next one in the row may call again once the owner is
        // gone.
        EXPECT_EQ(calls, 1);
        for (auto& captured : captures) EXPECT_TRUE(captured.expired());
    }
}

TEST_F(TweenTest, RoundsGoAsTheirTypeSays) {
    struct Case {
        LoopType type;
        float expected;
    };
    for (auto [type, expected] :
         {Case{LoopType::restart, 0.5f}, {LoopType::yoyo, 0.5f}, {LoopType::incremental, 1.5f}}) {
        auto running = tween(&thing, 0.0f, 1.0f, 1s, set()).ease(Ease::linear).loops(2, type);
        // One and a half rounds: restart and yoyo both stand at 0.5, one rising and the other
        // falling, incremental at 1.5. The second round of yoyo ends where the first began, at 0.
        run(91);
        EXPECT_NEAR(value, expected, 0.02f) << int(type);
        run(60);
        EXPECT_EQ(value, type == LoopType::yoyo ? 0 : type == LoopType::restart ? 1 : 2);
    }
    auto endless = tween(&thing, 0.0f, 1.0f, 0.1s, set()).loops(-1);
    run(1000);
    EXPECT_TRUE(endless.isActive());
}

TEST_F(TweenTest, RealTimeGoesOnWhileGameTimeStandsStill) {
    world.time.scale = 0;
    callLater(&thing, 0.1s, [&] { log += "game"; });
    callLater(&thing, 0.1s, [&] { log += "real"; }).onRealTime();
    // Without a duration no time has to pass, so this one reaches its end although game time
    // stands still.
    tween(&thing, 0.0f, 3.0f, 0s, set());
    run(20);
    EXPECT_EQ(log, "real");
    EXPECT_EQ(value, 3);
}

TEST_F(TweenTest, ASequenceGoesOneAfterTheOther) {
    Sequence sequence;
    auto note = [&](const char* name) { return callLater(&thing, 0.2s, [this, name] { log += name; }); };
    // a and b are due at 0.2 s, c after the wait and its own delay at 0.5 s. 28 frames are 0.47 s,
    // 33 are 0.55 s.
    sequence.then(note("a")).with(note("b")).wait(0.1s).then(note("c"));
    run(14);
    EXPECT_EQ(log, "ab");
    run(14);
    EXPECT_EQ(log, "ab");
    run(5);
    EXPECT_EQ(log, "abc");
}

TEST_F(TweenTest, ASequenceCountsFromItsBeginningAndTellsItsEnd) {
    auto make = [&] {
        log.clear();
        auto note = [this](const char* name) { return [this, name] { log += name; }; };
        Sequence inner;
        inner.then(tween(&thing, 0.0f, 5.0f, 0.1s, set())).wait(0.1s);
        Sequence sequence;
        // 9 is reached at 0.2 s, then the inner sequence goes to 5 until 0.3 s and waits until 0.4
        // s. The cue at 0.1 s and the call at 0.05 s count from the beginning, so a comes before
        // s. The real time set here also carries the inner sequence, which has not asked for it.
        sequence.onRealTime().then(tween(&thing, 0.0f, 9.0f, 0.2s, set())).cue(&thing, 0.1s, note("s"));
        sequence.then(std::move(inner)).at(0.05s, callLater(&thing, 0s, note("a"))).onComplete(&thing, note("c"));
        return sequence;
    };
    world.time.scale = 0;
    Sequence whole = make();
    run(23);
    EXPECT_EQ(log, "as");
    EXPECT_EQ(value, 5);
    run(3);
    EXPECT_EQ(log, "asc");
    EXPECT_FALSE(whole.isActive());

    Sequence early = make();
    value = 0;
    early.finish();
    EXPECT_EQ(log, "ac") << "no sound that it jumps over";
    EXPECT_EQ(value, 5) << "the last one counts";

    Sequence killed = make();
    killed.kill();
    // An empty sequence ends too, but only when its time runs, not inside onComplete().
    Sequence().onComplete(&thing, [this] { log += "empty"; });
    EXPECT_EQ(log, "");
    run(2);
    EXPECT_EQ(log, "") << "game time stands still";
    Sequence().onRealTime().onComplete(&thing, [this] { log += "e"; });
    run(2);
    EXPECT_EQ(log, "e");
}

TEST(Ease, AllBeginAtNoughtAndEndAtOne) {
    // Runs up to custom, so an ease listed after it would go untested.
    for (int ease = 0; ease <= int(Ease::custom); ++ease) {
        EXPECT_NEAR(eased(Ease(ease), 0), 0, 1e-3f) << ease;
        EXPECT_NEAR(eased(Ease(ease), 1), 1, 1e-3f) << ease;
    }
    EXPECT_GT(eased(Ease::outBack, 0.6f), 1);
    EXPECT_NEAR(Curve::through({{0, 0}, {0.6f, 1.12f}, {1, 1}}).at(0.6f), 1.12f, 1e-6f);
}
