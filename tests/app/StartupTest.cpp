/*
 * Checks that managers begin only after those they wait for, that mistakes and failures in this
 * are reported by name, and that the stages of a start come in a fixed order. Components register
 * a coroutine with the initializer manager when they are created, and the tests then let frames
 * pass to drive them. What finishes leaves a word in a shared list, which the tests compare with
 * the expected order. The last test does without the fixture's managers and builds a whole startup
 * twice, to show that nothing of the first is left in the second.
 */
#include "app/StartupManager.h"

#include <gmock/gmock.h>

#include "core/CoreFixture.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/tasks/TaskManager.h"
#include "engine/files/Folder.h"
#include "net/PeriodicPing.h"

using namespace Game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> order;  // of the managers that are done

// Takes a number of frames, and waits for others.
template <int number, int frames, class... Dependencies>
struct Step : Component {
    // Registers as soon as it is created, when the managers it depends on may not exist yet. The
    // types in angle brackets are what it waits for.
    void created() override {
        StartupInitializerManager::instance()->addInitializer<Dependencies...>(this, &Step::startupInitializer);
    }
    Routine startupInitializer() {
        // With `frames` at 0 the step is done without giving up a frame; `Step<2, 2, A>` waits for
        // A, then two frames, and then adds "2".
        for (int i = 0; i < frames; ++i) co_await nextFrame();
        order.push_back(std::to_string(number));
    }
};

struct StartupTest : CoreFixture {
    // The list is global and outlives each test, so it must be emptied here or a test would see
    // the words of the one before.
    StartupTest() { order.clear(); }
    StartupInitializerManager& initializers = manager<StartupInitializerManager>();
    LogCapture console;
};

struct AssetBase : Component {};
// Registers under its own class while `Step<11, 2, AssetBase>` waits for the base, so the test
// below also shows that a derived manager satisfies a wait for its base class.
struct Assets : AssetBase {
    void created() override {
        StartupInitializerManager::instance()->addInitializer(this, &Assets::startupInitializer);
    }
    Routine startupInitializer() {
        co_await nextFrame();
        order.push_back("assets");
    }
};

}

// 17 of them, each created before most of what it waits for.
TEST_F(StartupTest, ATangledStartEndsInTheRightOrder) {
    using A = Step<1, 0>;
    using B = Step<2, 2, A>;
    using C = Step<3, 0, B>;
    using D = Step<4, 1, A, C>;
    using E = Step<5, 0, D, B>;
    using F = Step<6, 3>;
    using G = Step<7, 0, F, E>;
    using H = Step<8, 1, G>;
    using I = Step<9, 0, G>;
    using J = Step<10, 0, H, I>;
    using K = Step<11, 2, AssetBase>;
    using L = Step<12, 0, K, J>;
    using M = Step<13, 0, A>;
    using N = Step<14, 1, M>;
    using O = Step<15, 0, N, L>;
    using P = Step<16, 0, O>;
    // The fold adds the managers from left to right, so P comes first and A, on which the others
    // build, last. `type_identity` carries each type as a value, from which the lambda deduces it.
    auto add = [this]<class... T>(std::type_identity<T>...) { (managers.add<T>(), ...); };
    add(std::type_identity<P>(), std::type_identity<O>(), std::type_identity<K>(), std::type_identity<J>(),
        std::type_identity<L>(), std::type_identity<I>(), std::type_identity<H>(), std::type_identity<E>(),
        std::type_identity<G>(), std::type_identity<D>(), std::type_identity<C>(), std::type_identity<N>(),
        std::type_identity<M>(), std::type_identity<B>(), std::type_identity<F>(), std::type_identity<Assets>(),
        std::type_identity<A>());
    std::vector<int> percents;
    initializers.onInitializerStart.subscribe(&initializers,
                                              [&](const std::string&, int percent) { percents.push_back(percent); });
    bool isComplete = false;
    initializers.initializationComplete.subscribe(&initializers, [&] { isComplete = true; });
    // The longest chain waits for four frames in its own steps: B two, D one and H one. Twenty
    // leave room for whatever passes between the steps.
    for (int i = 0; i < 20; ++i) world.frame();
    EXPECT_TRUE(isComplete && initializers.finished());
    EXPECT_EQ(order.size(), 17u);
    // A name that is absent gives `order.size()`, which would count as later than everything. The
    // check for 17 entries above keeps a missing step from passing that way.
    auto place = [](const char* name) { return std::ranges::find(order, name) - order.begin(); };
    // The first pair fixes the element type for the rest. These are direct dependencies and not a
    // full order: steps 8 and 9 both wait only for 7, and either may finish first.
    for (auto [earlier, later] : {std::pair{"1", "2"},
                                  {"2", "3"},
                                  {"3", "4"},
                                  {"4", "5"},
                                  {"5", "7"},
                                  {"6", "7"},
                                  {"7", "8"},
                                  {"8", "10"},
                                  {"assets", "11"},
                                  {"11", "12"},
                                  {"10", "12"},
                                  {"12", "15"},
                                  {"14", "15"},
                                  {"15", "16"}})
        EXPECT_LT(place(earlier), place(later)) << earlier << " " << later;
    // One of 18 is 5.6 percent and is told as 6, so the value is not simply cut off.
    EXPECT_EQ(percents.front(), 6);  // the root is one of 18
    EXPECT_EQ(initializers.percentProgress(), 100);
    // Creating this step registers it after the start is over. The test expects a line in the log
    // for that, not an exception.
    managers.add<Step<17, 0>>();
    EXPECT_TRUE(console.contains("has already begun"));
}

TEST_F(StartupTest, CirclesAndSecondInitializersAreNamed) {
    struct First : Component {
        Routine run() { co_return; }
    };
    struct Second : Component {
        Routine run() { co_return; }
    };
    struct SecondAgain : Second {
        Routine runToo() { co_return; }
    };
    struct Third : Component {
        Routine run() { co_return; }
    };
    // Gives the message of a `StartupError`, or an empty text if the call went through. Any other
    // exception leaves the lambda and fails the test.
    auto text = [](auto call) -> std::string {
        try {
            call();
        } catch (const StartupError& error) {
            return error.what();
        }
        return "";
    };
    auto& first = managers.add<First>();
    auto& second = managers.add<Second>();
    auto& again = managers.add<SecondAgain>();
    auto& third = managers.add<Third>();
    initializers.addInitializer<First>(&second, &Second::run);
    initializers.addInitializer<Second>(&third, &Third::run);
    // Second already waits for First and Third for Second, so letting First wait for Third would
    // close the circle. The edge is refused, yet First still runs: it leads the list of names
    // below.
    EXPECT_EQ(text([&] { initializers.addInitializer<Third>(&first, &First::run); }),
              "Adding First to Third forms a cycle in the graph: Third -> First->Second->Third");
    // `SecondAgain` is a class of its own, but its base already has an initializer, and the two
    // count as one entry.
    EXPECT_EQ(text([&] { initializers.addInitializer(&again, &SecondAgain::runToo); }),
              "Callback already added for Type: Second");
    struct Fourth : Component {
        Routine run() { co_return; }
    };
    struct GameFourth : Fourth {};
    // The address of an inherited method has the type of the class that declares it, here
    // `Fourth`, and that is the name reported below although the object is a `GameFourth`.
    initializers.addInitializer(&managers.add<GameFourth>(), &GameFourth::run);
    std::vector<std::string> names;
    initializers.onInitializerComplete.subscribe(&initializers,
                                                 [&](const std::string& name, int) { names.push_back(name); });
    world.frame();
    EXPECT_TRUE(initializers.finished());
    EXPECT_THAT(names, ElementsAre("First", "Second", "Third", "Fourth"));  // after the class that declares the routine
}

TEST_F(StartupTest, AFailureSaysWhoWaits) {
    // Never registers an initializer, so what waits for it can never begin.
    struct Missing : Component {};
    struct Broken : Component {
        Routine run() {
            throw std::runtime_error("no disk");
            co_return;
        }
    };
    using Patient = Step<1, 0, Broken>;
    using Other = Step<2, 1>;
    using Hopeless = Step<3, 0, Missing>;
    managers.add<Patient>();
    initializers.addInitializer(&managers.add<Broken>(), &Broken::run);
    managers.add<Other>();
    managers.add<Hopeless>();
    std::string told;
    initializers.initializationFailed.subscribe(&initializers,
                                                [&](const Failure& failure) { told = failure.message(); });
    for (int i = 0; i < 3; ++i) world.frame();
    // The message names both the manager that threw and the one held up by it, `Patient`.
    EXPECT_THAT(told, HasSubstr("Broken failed: no disk; this keeps waiting: Step"));
    EXPECT_TRUE(console.contains("Missing failed: others wait for it"));
    // Just the exception is reported; the wait for `Missing` shows up in the log alone.
    EXPECT_THAT(reported, ElementsAre(told));
    EXPECT_THAT(order, ElementsAre("2"));  // the rest goes on
}

namespace {

struct TestCoreSystemsManager : SceneBehaviourSingleton<TestCoreSystemsManager> {
    void created() override {
        SceneBehaviourSingleton::created();
        StartupInitializerManager::instance()->addInitializer<Game::ServiceLocator>(
            this, &TestCoreSystemsManager::startupInitializer);
    }
    Routine startupInitializer() {
        co_await nextFrame();
        order.push_back("core");
    }
};
// This name is also what the manager's node is called in the list that the last test reads.
const ComponentClass<TestCoreSystemsManager> coreSystemsManagerClass("Test.CoreSystemsManager");

struct Greeting {
    virtual ~Greeting() = default;
};

// The overridden stages leave words in `order`. `addManagers` leaves none itself; its trace is the
// "core" of the manager it adds, which comes a frame later.
struct TestStartup : StartupManager {
    CrashManager::LoadData getCrashManagerLoadData() override {
        return {.platformInitString = "secret-key", .crashManagerEnvironment = "test", .buildNumber = 7};
    }
    void preInitialize() override { order.push_back("first"); }
    void addManagers() override { addSceneBehaviour<TestCoreSystemsManager>(); }
    void registerServices() override {
        order.push_back("services");
        Game::ServiceLocator::instance()->registerService<Greeting>(std::make_shared<Greeting>());
    }
    void handleLoadingComplete() override { order.push_back("loaded"); }
    void showFatalOutOfSpaceMessage(const Failure&) override { order.push_back("disk full"); }
};

}

TEST_F(StartupTest, TheStartGoesStageByStageAndAgainAfterASoftRestart) {
    // The startup creates managers of its own, so the fixture's must be gone first; the frame lets
    // their destruction take effect.
    managers.destroy();
    world.frame();
    for (int round = 0; round < 2; ++round) {
        order.clear();
        auto& startup = Node::create("GameManagers").add<TestStartup>();
        world.frame();
        // Subscribed between the two frames: the managers exist by now, but the core one still
        // waits for its frame, so loading cannot be complete yet.
        startup.onLoadingComplete.subscribe(&startup, [] { order.push_back("flow"); });
        EXPECT_FALSE(StartupManager::coreLoaded());
        world.frame();
        EXPECT_THAT(order, ElementsAre("first", "services", "core", "loaded", "flow"));
        EXPECT_TRUE(StartupManager::coreLoaded() && StartupManager::loadingComplete());
        std::vector<std::string> names;
        for (Node* node : startup.getAllManagers()) names.push_back(node->name());
        EXPECT_THAT(names, ElementsAre("Qorvane.Core.CoreGame.StartupInitializerManager",
                                       "Game.Services.ServiceLocator", "Qorvane.Core.EventHub.EventHub",
                                       "Qorvane.Core.EventBusRef", "Qorvane.Core.CorePubSub.SubscriptionNotifier",
                                       "Qorvane.Core.CoreLoom.TaskManager", "Qorvane.Core.AutoPromiseTimer",
                                       "Qorvane.Core.CoreConnection.PeriodicPing", "Test.CoreSystemsManager"));
        startup.destroySceneBehaviour<TestCoreSystemsManager>();
        // Of the nine managers above only the one from `addManagers` has been removed.
        EXPECT_EQ(startup.getAllManagers().size(), 8u);

        console.lines.clear();
        Promise<> quiet, loud;
        // Both promises are rejected with nobody listening. The non-fatal one must stay out of the
        // log and the other must appear in it.
        quiet.reject(NonFatalException("expected"));
        loud.reject(std::runtime_error("unexpected"));
        world.post([] { throw FileError("replay", std::make_error_code(std::errc::no_space_on_device)); });
        world.frame();
        world.frame();
        EXPECT_FALSE(console.contains("'expected'"));
        // In the second round a handler left over from the first would tell it again and make this
        // 2.
        EXPECT_EQ(console.count("'unexpected'"), 1);  // installed again, told once
        EXPECT_EQ(order.back(), "disk full");
        startup.node().destroy();
        world.frame();
        // The static state must be gone here, or the next round would find the start complete
        // before it began.
        EXPECT_FALSE(StartupManager::loadingComplete() || StartupInitializerManager::instanceValid());
    }
    EXPECT_FALSE(console.contains("secret-key"));
}
