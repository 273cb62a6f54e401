/*
 * Tests what the rest of the game leans on: events, singletons that live in the scene, calls from
 * worker threads, signals, time-outs, pluggable services and JSON. Most of it belongs to the
 * current world, so other threads enter a World::Scope first, and work handed to the main thread
 * is done only while frames run. What goes wrong inside these helpers is often just logged, which
 * is why the fixture captures the console.
 */
#include <thread>

#include "core/CoreFixture.h"
#include "core/publisher/SingletonSceneBehaviour.h"
#include "core/repertoire/EventDispatcher.h"
#include "core/repertoire/Json.h"
#include "core/repertoire/Services.h"
#include "core/repertoire/TimeOut.h"
#include "core/repertoire/Utilities.h"
#include "engine/async/Background.h"

using namespace Tarnwick;

namespace {

struct PublisherTest : CoreFixture {
    LogCapture console;
};

struct Host : SingletonSceneBehaviour<Host> {};

// Holds a single settings file, under the path where AdsSettings is looked for.
struct AdsContent final : ContentSource {
    std::optional<std::string> read(std::string_view path) const override {
        return exists(path) ? std::optional<std::string>(R"({"seconds": 5})") : std::nullopt;
    }
    bool exists(std::string_view path) const override { return path == "settings/AdsSettings.json"; }
};
// loads is not described and so does not come from the file; it counts the calls of OnLoaded.
struct AdsSettings {
    int seconds = 0, loads = 0;
    void OnLoaded() { ++loads; }
    static void describe(Fields<AdsSettings>& f) { f("seconds", &AdsSettings::seconds); }
};

struct Speaker {
    virtual ~Speaker() = default;
};
// Writes down how it is plugged in and out, and whether there was a predecessor.
struct Loud : Speaker, IServiceImplementation {
    std::string calls;
    void SetSelfAsImplementation() override {}
    void OnSetAsImplementation(const std::shared_ptr<void>& previous) override {
        calls += previous ? "set after " : "set ";
    }
    void OnRemovedAsImplementation() override { calls += "removed "; }
};

}

TEST_F(PublisherTest, ASubscriberHearsSingleEventsOrAll) {
    EventDispatcher<std::string, int> events;
    Object one, all;
    std::string heard;
    auto note = [&](std::string mark) {
        return [&heard, mark](const std::string& event, int value) {
            heard += mark + event + std::to_string(value) + " ";
        };
    };
    events.AddSubscriber(&all, note("all:"));
    events.AddSubscriber("win", &one, note("old:"));
    // The same subscriber and event again: this handler takes the place of "old:".
    events.AddSubscriber("win", &one, note("one:"));
    // This object already hears every event, so the extra subscription is refused and logged;
    // otherwise it would hear each win twice.
    events.AddSubscriber("win", &all, note("never:"));
    events.Publish("win", 1);
    events.Publish("loss", 2);
    // Those who subscribed to the single event are told before those who hear all.
    EXPECT_EQ(heard, "one:win1 all:win1 all:loss2 ");
    EXPECT_EQ(console.count("Unable to subscribe"), 1);

    heard.clear();
    // This handler empties the list while it is being walked and then throws. Publish must survive
    // both, and the second win reaches nobody.
    events.AddSubscriber(&one, [&](const std::string&, int) {
        events.RemoveAllSubscribers();
        throw std::runtime_error("broken");
    });
    {
        // The subscriber is gone before anything is published, so its handler must not be called.
        Object brief;
        events.AddSubscriber(&brief, note("gone:"));
    }
    events.Publish("win", 3);
    events.Publish("win", 4);
    EXPECT_EQ(heard, "all:win3 ");
}

TEST_F(PublisherTest, TheFirstSingletonStaysAndComesBackAfterASoftRestart) {
    auto& first = managers.add<Host>();
    auto& second = managers.add<Host>();
    EXPECT_EQ(Host::Instance(), &first);
    EXPECT_FALSE(second.isAlive());
    EXPECT_EQ(console.count("there should never be more than 1"), 1);
    bool isPaused = false;
    ApplicationEvents::Instance()->Paused.subscribe(&managers,
                                                    [&](bool paused) { isPaused = paused; });  // made on demand
    world.pause(true);
    EXPECT_TRUE(isPaused);
    EXPECT_NE(world.findNode("Singletons"), nullptr);

    // The loop walks a copy, so it stays valid if destroying a node changes the list of roots.
    for (Node* root : std::vector(world.roots())) root->destroy();
    world.frame();
    // Once destroyed, the singleton is not made again on demand; Instance() gives null until
    // forgetDestroyedSingletons() is called.
    EXPECT_EQ(ApplicationEvents::Instance(), nullptr);
    EXPECT_EQ(world.findNode("Singletons"), nullptr);
    forgetDestroyedSingletons();
    EXPECT_NE(ApplicationEvents::Instance(), nullptr);
    EXPECT_NE(Host::Instance(), nullptr);
}

TEST_F(PublisherTest, WorkersReachTheMainThreadAndHearOfItsFailures) {
    std::atomic<bool> isDone = false;
    std::string told;
    ApplicationEvents* made = nullptr;
    // Instance() and InvokeAndWait are called off the main thread here. The loop below has to run
    // frames meanwhile, because the worker is blocked until the main thread has done its work.
    std::thread worker([&] {
        World::Scope scope(world);
        made = ApplicationEvents::Instance();
        try {
            // The exception is thrown on the main thread and arrives in the worker that waits.
            LoomThreadDispatcher::InvokeAndWait([] { throw std::runtime_error("no"); });
        } catch (const std::exception& error) {
            told = error.what();
        }
        isDone = true;
    });
    while (!isDone) world.frame();
    // made and told are plain variables, read only after the worker has ended.
    worker.join();
    EXPECT_EQ(made, world.find<ApplicationEvents>());
    EXPECT_NE(made, nullptr);
    EXPECT_EQ(told, "no");
}

TEST(PublisherThreads, AnEndingGameLetsItsWorkersGo) {
    std::atomic<bool> isWaiting = false;
    // The world is declared after the flag and therefore destroyed before it, so the worker's
    // reference stays valid until the world is gone.
    World game;
    (void)inBackground(game, [&] {
        // No frame ever runs in this test, so the call below can return only because the world
        // ends.
        isWaiting = true;
        LoomThreadDispatcher::InvokeAndWait([] {});
    });
    while (!isWaiting) std::this_thread::yield();
    // The end of the game would otherwise wait for ever.
}

TEST_F(PublisherTest, SignalsAndTimeOuts) {
    struct Bell : Component {
        int rings = 0;
        Signal* signal = nullptr;
        void ring(int times) {
            rings += times;
            // Removes both targets in the middle of a call. The first Invoke still reaches a and
            // b, 2 rings each, and the second reaches nobody, which makes 4.
            signal->RemoveAllTargets();
        }
        static void describe(Fields<Bell>& f) { f.method("ring", &Bell::ring); }
    };
    Signal signal;
    auto& a = Node::create("a").add<Bell>();
    auto& b = Node::create("b").add<Bell>();
    a.signal = b.signal = &signal;
    for (Bell* bell : {&a, &b}) signal.AddTarget(bell->node(), "ring");
    signal.Invoke(2);
    signal.Invoke(2);
    EXPECT_EQ(a.rings + b.rings, 4);

    struct Listener : TimeOutListener {
        std::vector<std::string> heard;
        void OnTimeOut(const std::string& id) override { heard.push_back(id); }
    } listener;
    TimeOut timeOut("ad");
    timeOut.SetComponent(a);
    timeOut.SetTimeOutListener(&listener);
    timeOut.SetTimeOutSeconds(1);
    timeOut.StartTimeOut();
    run(0.5);
    // Starting again begins the second anew: without that it would be over at 1.0, but at 1.4
    // nothing has been heard yet.
    timeOut.StartTimeOut();
    run(0.9);
    EXPECT_TRUE(listener.heard.empty());
    run(1.5);
    EXPECT_EQ(listener.heard.size(), 1u);
    timeOut.StartTimeOut();
    // A time-out that was stopped stays silent, so the count remains at 1.
    timeOut.StopTimeOut();
    run(1.5);
    EXPECT_EQ(listener.heard.size(), 1u);
}

TEST_F(PublisherTest, ServicesArePluggedInAndOut) {
    struct Standard : Speaker {};
    using Provider = ServiceProvider<Speaker, Standard>;
    auto standard = Provider::Implementation();
    auto a = std::make_shared<Loud>(), b = std::make_shared<Loud>();
    Provider::SetImplementation(a);
    Provider::SetImplementation(b);
    // Setting the same object again is no change, so b is neither removed nor told twice.
    Provider::SetImplementation(b);
    EXPECT_EQ(a->calls, "set after removed ");
    EXPECT_EQ(b->calls, "set after ");
    // Null does not unplug anything; ResetImplementation() does, and brings back the very object
    // that was there at first.
    ServiceImplementationHolder<Speaker>::SetImplementation(nullptr);
    EXPECT_EQ(Provider::Implementation(), b);
    Provider::ResetImplementation();
    EXPECT_EQ(Provider::Implementation(), standard);

    // Without content there are no settings. That answer is not kept, since the next call finds
    // the file that was added meanwhile.
    EXPECT_EQ(ResourceConfigAssetSingleton<AdsSettings>::Instance(), nullptr);
    world.part<Content>().add(std::make_shared<AdsContent>());
    EXPECT_EQ(ResourceConfigAssetSingleton<AdsSettings>::Instance()->seconds, 5);
    // The second call returns what is already loaded, so OnLoaded ran once.
    EXPECT_EQ(ResourceConfigAssetSingleton<AdsSettings>::Instance()->loads, 1);
}

TEST_F(PublisherTest, TelemetryIsPlainAscii) {
    Json payload = Json::object({{"a", Json::list({1, 2.5, true, nullptr, 1e20})}, {"é\n\b", "⛳🏌"}});
    std::string text = Serialize(payload);
    // Characters beyond 16 bits are written as a surrogate pair: U+1F3CC becomes d83c and dfcc.
    EXPECT_EQ(text, R"({"a":[1,2.5,true,null,1e+20],"\u00e9\n\b":"\u26f3\ud83c\udfcc"})");
    EXPECT_EQ(Deserialize(text), payload);
    EXPECT_EQ(Deserialize("1E+20").asDouble(), 1e20);
    // Too large for a 64-bit integer, this number is read as a double.
    EXPECT_EQ(Deserialize("99999999999999999999").asDouble(), 1e20);
    EXPECT_TRUE(Deserialize("").isNull());
    // The fraction is counted from the next lower whole number: -0.25 lies 0.75 above -1.
    EXPECT_EQ(Math::Frac(-0.25f), 0.75f);
    EXPECT_EQ(Math::RateLimit(10, 2, 3, 5), 5);
}
