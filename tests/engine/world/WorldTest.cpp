/*
 * Builds small trees of nodes with components, steps the world by hand and compares what the hooks
 * have logged. Creating and enabling act at once; starts, updates and the hooks of destroyed
 * things come with a frame. Routines live no longer than the component that started them. Several
 * tests change the tree from inside hooks and destructors, where the world is in the middle of
 * walking it. The expected logs are exact, so a call too many fails as well as a missing one.
 */
#include "engine/world/World.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/async/Background.h"
#include "engine/log/Log.h"

using namespace engine;

namespace {

struct WorldTest : testing::Test {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope{world};
};

// Logs its title and a letter for each hook. The log is held by reference and must outlive the
// component.
struct Diary : Component {
    explicit Diary(std::string& log, std::string name) : log(log), title(std::move(name)) {}
    void created() override { log += title + "c "; }
    void enabled() override { log += title + "e "; }
    void started() override { log += title + "s "; }
    void update() override { log += title + "u "; }
    void lateUpdate() override { log += title + "l "; }
    void disabled() override { log += title + "d "; }
    void destroyed() override { log += title + "x "; }
    std::string& log;
    std::string title;
};

// Adds a component from inside a start and writes M afterwards, so the log shows what add() has
// already called.
struct Maker : Component {
    explicit Maker(std::string& log) : log(log) {}
    void started() override {
        Node::create("made", &node()).add<Diary>(log, "m");
        log += "M ";
    }
    std::string& log;
};

}

TEST_F(WorldTest, HooksComeInTheWrittenOrder) {
    std::string log;
    Node& parent = Node::create("parent");
    parent.add<Maker>(log);
    Node& child = Node::create("child", &parent);
    child.setActive(false);
    child.add<Diary>(log, "a");
    EXPECT_EQ(log, "ac ");  // created although inactive
    log.clear();
    world.frame();
    // add() calls created and enabled before it returns, hence mc me before M. The start waits for
    // its turn.
    EXPECT_EQ(log, "mc me M ms mu ml ");  // made inside a start: its own follows in the same frame
    log.clear();
    child.setActive(true);
    world.frame();
    // ae is written by setActive() itself, the rest by the frame. m updates before a although a
    // was created first.
    EXPECT_EQ(log, "ae as mu au ml al ");
    log.clear();
    Ref<Diary> diary = child.get<Diary>();
    parent.destroy();
    // References go empty at once, while disabled and destroyed wait for the frame.
    EXPECT_FALSE(diary);
    EXPECT_EQ(log, "");
    world.frame();
    EXPECT_EQ(log, "ad ax md mx ");
}

TEST_F(WorldTest, FixedStepsFollowGameTimeAndLongFramesAreCut) {
    struct Counter : Component {
        void fixedUpdate() override { ++count; }
        int count = 0;
    };
    Counter& counter = Node::create("counter").add<Counter>();
    world.frame();  // starts it
    counter.count = 0;
    for (int i = 0; i < 600; ++i) world.frame(1 / 60.0f);
    // Ten seconds in steps of a sixtieth. Of the two seconds that follow only five steps are
    // taken, so a long halt brings no avalanche of them.
    EXPECT_EQ(counter.count, 600);
    world.frame(2);
    EXPECT_EQ(counter.count, 605);
    world.time.scale = 0;
    world.frame(1);
    EXPECT_EQ(counter.count, 605);
}

TEST_F(WorldTest, PlaceFollowsTheParentAndCanBeKept) {
    Node& parent = Node::create("parent");
    parent.setLocalPosition({10, 0, 0});
    parent.setLocalRotation(rotation(90, up));
    parent.setLocalScale(Vec3(2));
    Node& child = Node::create("child", &parent);
    child.setLocalPosition({0, 0, 1});
    // The child's 1 along z is doubled by the scale, turned to x by the rotation and added to 10,
    // which makes 12.
    EXPECT_NEAR(glm::distance(child.position(), Vec3(12, 0, 0)), 0, 1e-5f);
    child.setParent(nullptr, Node::Keep::WorldPlace);
    EXPECT_NEAR(glm::distance(child.position(), Vec3(12, 0, 0)), 0, 1e-5f);
    EXPECT_NEAR(glm::distance(child.forward(), right), 0, 1e-5f);
}

namespace {

// Creates, stops, re-parents and destroys others in every hook, and notices if a dead one is called.
struct Troublemaker : Component {
    // The generator is shared by all of them, so one seed fixes the whole course of events.
    explicit Troublemaker(std::mt19937& random) : random(random) {}
    void created() override { trouble(); }
    void enabled() override { trouble(); }
    void started() override {
        EXPECT_FALSE(std::exchange(hasStarted, true));
        trouble();
    }
    void fixedUpdate() override {
        EXPECT_TRUE(hasStarted);
        trouble();
    }
    void update() override {
        EXPECT_TRUE(hasStarted);
        trouble();
    }
    void lateUpdate() override {
        EXPECT_TRUE(hasStarted);
        trouble();
    }
    // disabled and destroyed may run after the destruction was asked for, when isAlive() is
    // already false.
    void disabled() override { trouble(true); }
    void destroyed() override {
        isGone = true;
        trouble(true);
    }
    void trouble(bool mayBeDead = false) {
        EXPECT_TRUE(mayBeDead || isAlive());
        EXPECT_FALSE(isGone && !mayBeDead);
        auto all = world().findAll<Troublemaker>(true);
        if (all.empty()) return;
        Troublemaker& other = *all[random() % all.size()];
        switch (random() % 14) {
            case 0:
                if (all.size() < 60) Node::create("n", &other.node()).add<Troublemaker>(random);
                break;
            case 1:
                if (all.size() < 60) other.node().add<Troublemaker>(random);
                break;
            case 2:
                if (random() % 3 == 0) other.node().destroy();
                break;
            case 3: other.destroy(); break;
            case 4: other.node().setActive(!other.node().isActive()); break;
            case 5: other.setEnabled(!other.isEnabled()); break;
            case 6:
                // A node must not come to hang below itself, so nothing that this node is inside
                // of is moved under it.
                if (!node().isInside(other.node())) other.node().setParent(&node());
                break;
            case 7: other.node().setParent(nullptr); break;
            case 8: startRoutine(wander(this)); break;
            case 9: other.stopAllRoutines(); break;
            case 10: Node::create("n", &node()).add<Troublemaker>(random); break;
            case 11: node().destroyChildren(); break;
        }
    }
    // self is used after each wait without a guard: the routine has to end together with the
    // component that started it.
    static Routine wander(Troublemaker* self) {
        for (int i = 0; i < 5; ++i) {
            co_await nextFrame();
            EXPECT_TRUE(self->isAlive());
            self->trouble();
        }
    }
    std::mt19937& random;
    bool hasStarted = false, isGone = false;
};

}

TEST_F(WorldTest, ComponentsThatDisturbEachOtherInEveryHookNeverCallTheDead) {
    std::mt19937 random(7);
    for (int frame = 0; frame < 10'000; ++frame) {
        // The crowd may kill itself off, and then a new root goes on with the same generator.
        if (world.find<Troublemaker>() == nullptr) Node::create("root").add<Troublemaker>(random);
        world.frame();
    }
}

TEST_F(WorldTest, WhatGetsBelowADestroyedNodeGoesWithIt) {
    struct Heir : Component {  // leaves a child wherever it can
        explicit Heir(std::string& log) : log(log) {}
        void disabled() override { leave("d"); }
        void destroyed() override { leave("x"); }
        void leave(std::string when) { Node::create(when, &node()).add<Diary>(log, when); }
        std::string& log;
    };
    std::string log;
    Node& parent = Node::create("parent");
    parent.add<Heir>(log);
    Node& moved = Node::create("moved");
    moved.add<Diary>(log, "m");
    // From here on parent is doomed, but the node itself stands until the frame, so the calls
    // below can still name it.
    parent.destroy();

    Node& late = Node::create("late", &parent);
    late.add<Diary>(log, "l");
    Node::create("later", &late).add<Diary>(log, "L");
    moved.setParent(&parent);
    parent.destroyChildren();
    late.setSiblingIndex(0);
    EXPECT_FALSE(Ref<Node>(late));
    EXPECT_FALSE(Ref<Node>(moved));
    for (int i = 0; i < 3; ++i) world.frame();
    // Only moved had lived before it came under the doomed parent, so it alone is told of its end.
    // What was created below a dead node, by the test or by Heir, does not even get its created().
    EXPECT_EQ(log, "mc me md mx ");
}

TEST_F(WorldTest, CleanUpMayAddToTheTreeThatEnds) {
    struct Cleanup {
        Node& node;
        std::string& log;
        ~Cleanup() {
            // Twenty nodes and twenty components from each routine's end make the tree grow while
            // it is being taken down.
            for (int i = 0; i < 20; ++i) Node::create("left", &node).add<Diary>(log, "l"), node.add<Diary>(log, "a");
        }
    };
    struct Walker : Component {
        Routine walk(std::string& log) {
            Cleanup cleanup{*node().parent(), log};
            // Not over within the test: only the end of the walker destroys cleanup.
            co_await wait(1h);
        }
    };
    std::string log;
    Node& parent = Node::create("parent");
    for (int i = 0; i < 3; ++i) {
        auto& walker = Node::create("child", &parent).add<Walker>();
        walker.startRoutine(walker.walk(log));
    }
    parent.destroy();
    for (int i = 0; i < 2; ++i) world.frame();
    EXPECT_EQ(log, "");
}

TEST(World, WorkThatGoesOnWhenTheGameEndsStillHasAllParts) {
    struct Archive {
        explicit Archive(std::atomic<bool>& isOpen) : isOpen(isOpen) { isOpen = true; }
        ~Archive() { isOpen = false; }
        std::atomic<bool>& isOpen;
    };
    struct Shelf {
        std::optional<Archive> archive;
    };
    std::atomic<bool> isOpen = false, wasOpen = false;
    {
        World world;
        World::Scope scope(world);
        // Brings in what background work needs before Shelf exists. Were the parts ended simply in
        // reverse order, the Archive would close while the work below still runs.
        inBackground(world, [] {});
        world.part<Shelf>().archive.emplace(isOpen);
        inBackground(world, [&] {
            // Long enough for the world to begin its end meanwhile, which has to wait for this
            // work before the Archive closes.
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            wasOpen = isOpen.load();
        });
    }
    EXPECT_TRUE(wasOpen);
    EXPECT_FALSE(isOpen);
}

TEST_F(WorldTest, TheNextFrameIsNotThisOne) {
    struct Starter : Component {
        std::vector<std::int64_t> frames;
        void started() override { startRoutine(count()); }
        Routine count() {
            while (true) {
                frames.push_back(world().time.frame);
                co_await nextFrame();
            }
        }
    };
    auto& starter = Node::create("starter").add<Starter>();
    for (int i = 0; i < 3; ++i) world.frame();
    // The routine begins inside the start in frame 1. If nextFrame() came back in that same frame,
    // 1 would stand here twice.
    EXPECT_EQ(starter.frames, (std::vector<std::int64_t>{1, 2, 3}));
}

TEST_F(WorldTest, RoutinesWaitAndCleanUp) {
    struct Cleanup {
        std::string& log;
        ~Cleanup() { log += "clean "; }
    };
    struct Walker : Component {
        Routine inner() {
            log += "in ";
            co_await wait(1s);
            log += "out ";
        }
        Routine walk(Promise<int> promise) {
            Cleanup cleanup{log};
            log += "start ";
            co_await inner();
            int value = co_await promise;
            log += std::to_string(value) + " ";
            co_await until([this] { return isOpen; });
            node().destroy();
            co_await nextFrame();
            log += "never ";
        }
        std::string log;
        bool isOpen = false;
    };
    Walker& walker = Node::create("walker").add<Walker>();
    Promise<int> promise;
    // This log lives inside the walker and dies with it, hence seen for the last check.
    std::string& log = walker.log;
    walker.startRoutine(walker.walk(promise));
    EXPECT_EQ(log, "start in ");
    for (int i = 0; i < 61; ++i) world.frame();
    EXPECT_EQ(log, "start in out ");
    promise.resolve(5);
    world.frame();
    EXPECT_EQ(log, "start in out 5 ");
    std::string seen;
    walker.isOpen = true;
    // Subscribed in the walker's name, so it falls silent with the walker. Had it run, seen would
    // hold the whole log.
    world.beforeDrawing.subscribe(&walker, [&] { seen = log; });
    // Everything comes in by parameter, not by capture: parameters are copied into the routine,
    // while the lambda itself is gone at the end of this statement.
    walker.startRoutine([](Walker* self, std::string* seen) -> Routine {
        Cleanup cleanup{*seen};
        co_await endOfFrame();
        self->log += "end ";
    }(&walker, &seen));
    world.frame();
    EXPECT_EQ(seen, "clean ");  // ended with its owner, before its wait was over
}
