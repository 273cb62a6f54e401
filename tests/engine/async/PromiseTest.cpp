/*
 * Pins down how promises settle, pass values and failures on, and let go of their callbacks.
 * Callbacks hang on an owner, and its end drops them together with what they captured. Several
 * tests need a world, since unhandled rejections are reported in its frames and background results
 * are delivered there.
 */
#include "engine/async/Promise.h"

#include <gtest/gtest.h>

#include "engine/async/Background.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

using namespace engine;

namespace {
struct Owner : Object {};
// A type of its own, so that `as<Refused>()` can tell this failure from others.
struct Refused : std::runtime_error {
    using runtime_error::runtime_error;
};
}

TEST(Promise, CallbacksRunInsideTheSettlingCallAndInOrder) {
    Owner owner;
    std::string order;
    Promise<int> promise;
    promise
        .then(&owner,
              [&](int value) {
                  order += std::to_string(value);
                  return value + 1;
              })
        .then(&owner, [&](int value) { order += std::to_string(value); });
    promise.then(&owner, [&] { order += "c"; });
    promise.resolve(1);
    // The whole chain runs before the next callback of the first promise: 1, then the 2 it
    // returned, then c.
    EXPECT_EQ(order, "12c");
    // On a settled promise the callback runs at once, within `then`.
    promise.then(&owner, [&] { order += "d"; });
    EXPECT_EQ(order, "12cd");
    LogCapture log;
    // The second value is dropped and logged; the first one stays.
    promise.resolve(5);
    EXPECT_EQ(promise.value(), 1);
    EXPECT_TRUE(log.contains("settled twice"));
}

TEST(Promise, AThrowRejectsOnlyTheDerivedPromise) {
    Owner owner;
    Promise<int> promise;
    // The return type has to be written out: a body that only throws would be deduced as void.
    auto failing = promise.then(&owner, [](int) -> int { throw Refused("no"); });
    // The failure skips the callback for values and reaches `catchError`, whose 7 becomes the
    // value of the mended promise.
    auto mended = failing.then(&owner, [](int value) { return value; }).catchError(&owner, [](const Failure& failure) {
        return failure.as<Refused>() ? 7 : 0;
    });
    int ended = 0;
    failing.finally(&owner, [&] { ++ended; }).catchError(&owner, [] {});
    promise.resolve(1);
    EXPECT_TRUE(promise.isResolved());
    EXPECT_TRUE(failing.isRejected());
    EXPECT_EQ(mended.value(), 7);
    EXPECT_EQ(ended, 1);
}

TEST(Promise, TheFirstOfSeveralSettlesItInSilence) {
    LogCapture log;
    // Settling works on a const promise as well.
    const Promise<int> answer;
    answer.resolveIfPending(1);
    answer.resolveIfPending(2);
    answer.rejectIfPending(Refused("closed"));
    EXPECT_EQ(answer.value(), 1);
    EXPECT_FALSE(log.contains("settled twice"));
}

TEST(Promise, AFailureThatNobodyMissesEndsThereAndTheRestGoesOn) {
    World world;
    World::Scope scope(world);
    int unhandled = 0, wentOn = 0;
    world.onUnhandledRejection = [&](const Failure&) { ++unhandled; };
    Promise<>::rejected(Refused("no picture")).ifPossible().then(detached([&] { ++wentOn; }));
    Promise<int>::rejected(Refused("no number")).orTold().then(detached([&] { ++wentOn; }));
    world.frame();
    EXPECT_EQ(unhandled, 0);
    // Only one of the two continuations runs, yet neither failure counts as unhandled.
    EXPECT_EQ(wentOn, 1);
}

TEST(Promise, ADestroyedOwnerDropsCallbackCapturesAndWhatFollows) {
    auto owner = std::make_unique<Owner>();
    Owner other;
    auto captured = std::make_shared<int>(1);
    bool called = false;
    Promise<> promise;
    auto derived = promise.then(owner.get(), [captured, &called] { called = true; });
    derived.then(&other, [&] { called = true; });
    owner.reset();
    // Released as soon as the owner ends, while the promise is still pending.
    EXPECT_EQ(captured.use_count(), 1);
    promise.resolve();
    EXPECT_FALSE(called);
    // What hung on the dropped callback is neither resolved nor rejected.
    EXPECT_TRUE(derived.isPending());
}

// A request that its own callback keeps: the end of the owner ends all three, once.
TEST(Promise, ACallbackMayKeepWhatHoldsItsPromise) {
    auto request = std::make_shared<Promise<int>>();
    std::weak_ptr<Promise<int>> watched = request;
    {
        Owner owner;
        // A circle: the request holds the promise, the promise its callback, and the callback the
        // request. Letting go of the pointer frees nothing; only the end of the owner opens the
        // circle.
        request->then(&owner, [request](int value) { return value; });
        request.reset();
        EXPECT_FALSE(watched.expired());
    }
    EXPECT_TRUE(watched.expired());
}

TEST(Promise, AnOwnerMayEndInItsOwnCallback) {
    auto owner = std::make_unique<Owner>();
    auto captured = std::make_shared<int>(1);
    Promise<> promise;
    int seen = 0;
    // The owner ends while its callback runs, so the captures must live until the call returns:
    // `captured` is read after the reset and released only then.
    promise.then(owner.get(), [&, captured] {
        owner.reset();
        seen = *captured;
    });
    promise.resolve();
    EXPECT_EQ(seen, 1);
    EXPECT_EQ(captured.use_count(), 1);
}

TEST(Promise, ALongChainNeedsNoDeepStack) {
    Owner owner;
    Promise<int> start;
    Promise<int> last = start;
    // Settling by one nested call per link could use up the stack here.
    for (int i = 0; i < 100'000; ++i) last = last.then(&owner, [](int value) { return value + 1; });
    start.resolve(0);
    EXPECT_EQ(last.value(), 100'000);
}

TEST(Promise, CombinationsSettleAsTheirParts) {
    Promise<int> a, b, c;
    auto all = allOf(std::vector{a, b});
    auto first = firstOf(std::vector{a, b, c});
    b.resolve(2);
    EXPECT_EQ(first.value(), 2);
    EXPECT_TRUE(all.isPending());
    a.resolve(1);
    // Values come in the order of the list, though b was settled before a.
    EXPECT_EQ(all.value(), (std::vector{1, 2}));
    auto failing = allOf(std::vector{a, c});
    c.reject(Refused("late"));
    EXPECT_TRUE(failing.failure().as<Refused>());
    int begun = 0;
    // The steps are functions and not promises, so that a step begins only after the one before it
    // has succeeded. The second one fails, and the third is never called.
    auto row = inSequence({[&] {
                               ++begun;
                               return Promise<>::resolved();
                           },
                           [&] {
                               ++begun;
                               return Promise<>::rejected(Refused("2"));
                           },
                           [&] {
                               ++begun;
                               return Promise<>::resolved();
                           }});
    EXPECT_TRUE(row.isRejected());
    EXPECT_EQ(begun, 2);
    // Both failures are expected, so they are given a handler.
    failing.catchError([] {}), row.catchError([] {});
}

TEST(Promise, OnlyUnhandledRejectionsAreReportedAndOnce) {
    World world;
    World::Scope scope(world);
    Owner owner;
    std::vector<std::string> reported;
    world.onUnhandledRejection = [&](const Failure& failure) { reported.push_back(failure.message()); };
    auto handledLater = Promise<>::rejected(Refused("handled"));
    auto unhandled = Promise<int>::rejected(Refused("unhandled")).then(&owner, [](int) {});
    // Handled after it was rejected but before a frame has run, which is early enough.
    handledLater.catchError(&owner, [] {});
    world.frame();
    // The second frame shows that nothing is reported twice.
    world.frame();
    EXPECT_EQ(reported, std::vector<std::string>{"unhandled"});
}

TEST(Background, ResultsAndFailuresComeBackToTheWorldsThread) {
    World world;
    World::Scope scope(world);
    Owner owner;
    auto thread = std::this_thread::get_id();
    int sum = 0, done = 0;
    for (int i = 0; i < 100; ++i)
        inBackground(world,
                     [i, &world] {
                         // The work has to see the same world as current on its own thread. The 50
                         // fails on purpose.
                         if (&World::current() != &world || i == 50) throw Refused("50");
                         return i;
                     })
            .then(&owner,
                  [&](int value) {
                      sum += value, ++done;
                      EXPECT_TRUE(std::this_thread::get_id() == thread);
                  })
            .catchError(&owner, [&] { ++done; });
    while (done < 100) world.frame();
    // 0 to 99 make 4950, and the failed 50 is missing from them.
    EXPECT_EQ(sum, 4950 - 50);
}
