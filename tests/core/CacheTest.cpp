/*
 * Builds caches on a clock that the tests move by hand and checks when loads begin, which entries
 * go and when a value is too old. Loaders either answer at once or keep their promises for the
 * test to settle, so each step of a load can be seen. The batch loaders note the size of every
 * call in calls. The last test covers the circular buffer by itself.
 */
#include "core/cache/GenericCache.h"

#include "core/CoreFixture.h"
#include "core/collections/CircularBuffer.h"
#include "core/collections/Pair.h"

using namespace Game;

namespace {

struct CacheTest : CoreFixture {
    CacheTest() { manager<AutoPromiseTimer>(); }
    using Builder = CacheBuilder<int, std::string>;
    using Batch = BatchLoader<int, std::string>;

    // Answers each key with its text, but never 13.
    Batch::Function fetch() {
        // The function holds this, so a cache that uses it must not load after the fixture has
        // ended. A key left out of the map fails its own promise only.
        return [this](const Batch::Keys& keys, Promise<Batch::Values> values) {
            calls.push_back(keys.Count());
            Batch::Values found;
            for (int key : keys)
                if (key != 13) found[key] = std::to_string(key);
            values.resolve(found);
        };
    }
    std::vector<int> calls;
};

}

TEST_F(CacheTest, KeysOfAShortWhileBecomeOneCall) {
    auto cache =
        Builder().setBatchLoader(fetch(), 0.2f, 8).setEvictionPolicy(LRU_POLICY<int, std::string>(100)).build();
    world.frame();
    std::vector<Promise<std::string>> wanted;
    // The eighth key fills the batch, so the loader runs inside that get, without a frame in
    // between.
    for (int key = 0; key < 8; ++key) wanted.push_back(cache->get(key));
    EXPECT_EQ(calls, std::vector{8});  // full: at once
    // These take the places 8, 9 and 10 in wanted. Three keys don't fill a batch, so they wait for
    // the 0.2 seconds to pass.
    for (int key : {12, 13, 14}) wanted.push_back(cache->get(key));
    // Asking again for a waiting key gives the same promise and adds nothing to the batch, which
    // later counts 3 and not 4.
    EXPECT_EQ(cache->get(12), wanted[8]);
    run(0.15);
    EXPECT_EQ(calls.size(), 1u);
    run(0.1);
    EXPECT_EQ(calls, (std::vector{8, 3}));
    EXPECT_EQ(wanted[10].value(), "14");
    EXPECT_EQ(wanted[9].failure().message(), "Key not returned in batch");
    EXPECT_EQ(cache->get(13), wanted[9]);  // stays failed
    EXPECT_EQ(calls.size(), 2u);
}

TEST_F(CacheTest, AFullCacheForgetsAQuarterTheLeastUsedFirst) {
    int loads = 0;
    auto cache = Builder()
                     .setValueLoader([&](int key, auto promise) { ++loads, promise.resolve(std::to_string(key)); })
                     .setEvictionPolicy(LRU_POLICY<int, std::string>(100))
                     .build();
    // The clock moves before each use, so no two keys are equally old.
    for (int key = 0; key < 100; ++key) clock->advance(1), cache->get(key);
    clock->advance(1), cache->get(0);  // used again
    // The 101st entry exceeds the limit and 25 go: keys 1 to 25, as 0 was just used. Left are 26
    // to 99, 0 and 100.
    clock->advance(1), cache->get(100);
    loads = 0;
    for (int key = 26; key <= 100; ++key) cache->get(key);
    cache->get(0);
    EXPECT_EQ(loads, 0);  // 76 are left
    cache->get(1);
    EXPECT_EQ(loads, 1);
}

TEST_F(CacheTest, ValuesGrowOldAndMayBeSetDuringALoad) {
    std::vector<Promise<std::string>> loads;
    auto cache =
        Builder().setValueLoader([&](int, auto promise) { loads.push_back(promise); }).setMaxTimeToLive(10s).build();
    auto first = cache->get(1);
    cache->set(1, "set");
    EXPECT_EQ(cache->get(1).value(), "set");
    // The load that was under way replaces the set value when it ends.
    loads[0].resolve("loaded");
    EXPECT_EQ(first.value(), "loaded");
    EXPECT_EQ(cache->get(1).value(), "loaded");
    cache->invalidate(1);
    cache->get(1);
    loads[1].resolve("new");
    clock->advance(9.9);
    EXPECT_EQ(cache->get(1).value(), "new");
    // An age of exactly 10 seconds is already too old.
    clock->advance(0.1);
    EXPECT_TRUE(cache->get(1).isPending());
    loads[2].resolve("newest");
    clock->set(clock->utc() - 24h);
    EXPECT_TRUE(cache->get(1).isPending()) << "nobody knows how old it is";
    auto plain = Builder().build();
    EXPECT_EQ(plain->get(4).catchError([](const Failure& failure) { return failure.message(); }).value(),
              "Value not found for key 4 and no loader was specified");
}

// A loader that answers at once may ask the same cache for more in the middle of a batch.
TEST_F(CacheTest, ABatchMayAskForMoreKeys) {
    // Declared before it is built, because the loader calls back into it through this reference.
    std::unique_ptr<ICache<int, std::string>> cache;
    cache = Builder()
                .setBatchLoader(
                    [&](const Batch::Keys& keys, auto values) {
                        calls.push_back(keys.Count());
                        // Key 3 can't join the running batch. It opens the next one, which goes
                        // out after 0.1 seconds with a single key.
                        if (calls.size() == 1) cache->get(3);
                        values.resolve(Batch::Values{{1, "1"}, {2, "2"}, {3, "3"}});
                    },
                    0.1f, 2)
                .build();
    cache->get(1), cache->get(2);
    run(0.2);
    EXPECT_EQ(calls, (std::vector{2, 1}));
}

TEST(CircularBuffer, KeepsTheLatestOfBothEnds) {
    CircularBuffer<int> back(3), front(3);
    // The fourth push drops the 1 from the opposite end.
    for (int i = 1; i <= 4; ++i) back.PushBack(i), front.PushFront(i);
    EXPECT_EQ(back.ToArray(), (std::vector{2, 3, 4}));
    EXPECT_EQ(front.ToArray(), (std::vector{4, 3, 2}));
    EXPECT_EQ(front.Back(), 2);
    front.PopFront(), front.PopBack(), front.PopBack();
    EXPECT_THROW(front.Front(), std::logic_error);
    EXPECT_THROW(back[3], std::out_of_range);
    EXPECT_EQ(CircularBuffer<int>(3, {1, 2, 3}).Back(), 3);
}
