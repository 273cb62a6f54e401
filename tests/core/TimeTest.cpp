/*
 * Checks the time that the game shows and waits by, from the offset learned from the server
 * through rounding and wording to timer promises, and at the end the packing of texts. The tests
 * steer the fixture's clock themselves, by setting it, letting time pass on it or running frames.
 * Readings of TimeUtil::now() are compared with systemNow() or with an earlier reading, so the
 * date matters only where a test moves the clock to one.
 */
#include "PassTime.h"
#include "core/time/TimeUtil.h"

#include "core/CoreFixture.h"
#include "core/tasks/TaskManager.h"
#include "core/tasks/ZipUtils.h"
#include "core/text/Translation.h"

using namespace Game;

namespace {
struct TimeTest : CoreFixture {};
// The result is dereferenced without a check, so the text must be a time that readInstant can
// read; here it is given literals only.
Instant at(std::string_view text) { return *readInstant(text); }
}

TEST_F(TimeTest, NowFollowsTheServerAndForgetsAClockThatWasSet) {
    // The difference to systemNow() is the correction alone, whatever the clock itself says.
    auto offset = [&] { return toSeconds(TimeUtil::now() - TimeUtil::systemNow()); };
    for (int i = 0; i < 3; ++i) TimeUtil::setCurrentServerTimeOffsetAndLatency(10s, 0s);
    EXPECT_NEAR(offset(), 10, 1e-5);
    // One new report replaces the three old ones: an average of 10, 10, 10 and 80 would give 27.5.
    TimeUtil::setCurrentServerTimeOffsetAndLatency(80s, 0s);
    EXPECT_NEAR(offset(), 80, 1e-5);
    for (int i = 0; i < 20; ++i) TimeUtil::setCurrentServerTimeOffsetAndLatency(90s, 0s);
    EXPECT_NEAR(offset(), 90, 1e-5);
    TimeUtil::setCurrentServerTimeOffsetAndLatency(3600s, 0s);  // more ticks than 32 bits hold
    EXPECT_NEAR(offset(), 3600, 1e-3);
    EXPECT_EQ(TimeUtil::now().time_since_epoch().count() % 10, 0);
    // The inner now() makes the instant and the function measures from the present, so exactly 90
    // s comes out only while the clock stands still between the two readings.
    EXPECT_EQ(TimeUtil::getDurationMinusInstant(TimeUtil::now() - 90s), Duration(90s));
}

// Setting the server's clock takes no time away either: it only leaps forward, and a message is never older than it
// says.
TEST_F(TimeTest, NobodyLosesTimeByAClockThatIsSet) {
    const Instant start = TimeUtil::now();
    auto passed = [&] { return toSeconds(TimeUtil::now() - start); };
    for (const Duration leap : {Duration(20s), Duration(-1h), Duration(24h)}) {
        // The leaps add up, 20 s forward, an hour back, a day forward, and after each one now()
        // must still stand at the start.
        clock->set(clock->utc() + leap);
        EXPECT_NEAR(passed(), 0, 1e-5);
    }
    // Unlike the leaps above, these 50 s really pass and have to be counted.
    passTimeUntil(*clock, clock->utc() + 50s);  // asleep
    EXPECT_NEAR(passed(), 50, 1e-5);
    // Twenty quick answers without an offset come first, so that the slow one below has something
    // to be weighed against.
    for (int i = 0; i < 20; ++i) TimeUtil::setCurrentServerTimeOffsetAndLatency(0s, 100ms);
    TimeUtil::setCurrentServerTimeOffsetAndLatency(15s, 30s);  // a slow answer proves nothing
    EXPECT_LT(passed(), 51);
    // The same kind of shift is believed when the answer took only 100 ms: the 50 s that passed
    // and the 20 s of the offset make 70.
    TimeUtil::setCurrentServerTimeOffsetAndLatency(20s, 100ms);
    EXPECT_NEAR(passed(), 70, 1e-3);
}

TEST_F(TimeTest, NewYorkKeepsItsSummerTime) {
    // The change comes at 2:00 local time: 07:00 UTC in March, when New York is still five hours
    // behind, and 06:00 UTC in November, when it is four behind. Each pair of lines stands one
    // second before the change and exactly on it.
    EXPECT_EQ(TimeUtil::nyTimeOffset(at("2026-03-08T06:59:59Z")), Duration(-5h));
    EXPECT_EQ(TimeUtil::nyTimeOffset(at("2026-03-08T07:00:00Z")), Duration(-4h));
    EXPECT_EQ(TimeUtil::nyTimeOffset(at("2026-11-01T05:59:59Z")), Duration(-4h));
    EXPECT_EQ(TimeUtil::nyTimeOffset(at("2026-11-01T06:00:00Z")), Duration(-5h));
}

TEST_F(TimeTest, DaysAndSecondsAsStoredTimesHaveThem) {
    // isToday compares with the present, so the clock has to stand on a known day first.
    passTimeUntil(*clock, at("2026-05-01T12:00:00Z"));
    EXPECT_TRUE(TimeUtil::isToday(at("2023-05-01T12:00:00Z")));  // the year does not count
    EXPECT_FALSE(TimeUtil::isToday(at("2026-05-03T12:00:00Z")));
    // Halves go to the even second: 1.5 s and 2.5 s both give 2, where cutting would give 1 and 2,
    // and rounding up would give 2 and 3.
    for (auto [milliseconds, whole] : {std::pair{500, 0}, {1500, 2}, {2500, 2}, {-1500, -2}})
        EXPECT_EQ(TimeUtil::toUnixTime(Instant(milliseconds * 1ms)), whole);
}

TEST_F(TimeTest, DurationsAreWordedByTheirSize) {
    world.part<Translation>().translate = [](std::string_view file, std::string_view key, const Replacements& values) {
        std::string text = (file == "common" ? "" : std::string(file) + ":") + std::string(key);
        // The first value is known by its address and gets the opening bracket. The loop must
        // therefore go by reference, since a copy would never have that address.
        for (auto& [name, value] : values) text += (&value == &values[0].second ? "(" : ", ") + value;
        return values.empty() ? text : text + ")";
    };
    using namespace TimeUtilFormatter;
    // The format is a plain function pointer, so the lambdas below can be used in a Case only as
    // long as they capture nothing.
    struct Case {
        std::string (*format)(Duration);
        Duration duration;
        std::string text;
    };
    auto remaining = [](Duration d) { return timeRemainingFormat(d); };
    auto brief = [](Duration d) { return timeRemainingFormatShort(d); };
    auto about = [](Duration d) { return timeRemainingFormatApproximation(d); };
    auto minutes = [](Duration d) { return timeRemainingFormatMMS(d); };
    // Smaller units are cut and not rounded: 119 s is one minute and 13 days are one week. The
    // remaining time names the hours beside one day, so 25 h gives both, but no longer beside two,
    // so 49 h is just two days. An elapsed time below zero counts as now.
    for (auto& [format, duration, text] : {Case{timeElapsedFormat, 90s, "time.now"},
                                           {timeElapsedFormat, 3h, "time.hr-ago-plural(3)"},
                                           {timeElapsedFormat, 24h * 13, "time.week-ago(1)"},
                                           {timeElapsedFormat, -5h, "time.now"},
                                           {timeElapsedFormatFriends, 1h, "friends:less-than(time.hr-ago(1))"},
                                           {timeElapsedFormatFriends, 13h, "friends:earlier-today(13)"},
                                           {timeElapsedFormatFriends, 30h, "friends:yesterday"},
                                           {remaining, 24h + 30min, "time.day"},
                                           {remaining, 25h, "time.day-and-hours(time.day, time.hour)"},
                                           {remaining, 27h, "time.day-and-hours(time.day, 3 time.hours-noRep(3))"},
                                           {remaining, 49h, "2 time.days-noRep(2)"},
                                           {remaining, 23h + 5s, "time.short-hours-minutes(23, 0)"},
                                           {brief, 75h, "time.short-days(3, 0)"},
                                           {brief, 25h, "time.short-days-hours(1, 1)"},
                                           {brief, 119s, "time.short-minutes(1, 0)"},
                                           {brief, 59s, "time.short-seconds(59, 0)"},
                                           {minutes, 75min + 5s, "75:05"},
                                           {about, 90min, "time.hour"},
                                           {about, 90s, "time.minute"},
                                           {about, 45s, "time.seconds(45)"}})
        EXPECT_EQ(format(duration), text);
}

TEST_F(TimeTest, WaitsGoOnRealTimeAndCanBeTakenBack) {
    // At ten million seconds neighbouring float values are a whole second apart, so a frame added
    // to such a float would be lost.
    clock->advance(1e7);  // the machine has run for months: a frame must still count
    auto& timer = manager<AutoPromiseTimer>();
    // With a scale of 0 the scaled time stands still; the waits below must end all the same.
    world.time.scale = 0;
    world.frame();
    auto second = timer.WaitFor(1), none = timer.WaitFor(0), cancelled = timer.WaitFor(0.1f);
    auto failing = timer.WaitUntil([](auto&) -> bool { throw std::runtime_error("no"); });
    failing.ifPossible();
    // Only the first call takes the wait back. A second one, or one with an empty promise, finds
    // nothing and says so.
    EXPECT_TRUE(timer.Cancel(cancelled));
    EXPECT_FALSE(timer.Cancel(cancelled));
    EXPECT_FALSE(timer.Cancel(Promise<>()));
    world.frame();
    // Even a wait of 0 is not over in the first frame after it was asked for, but in the second.
    EXPECT_TRUE(none.isPending());
    world.frame();
    EXPECT_TRUE(none.isResolved());
    // An exception from the condition ends up in its promise and does not break the frame for the
    // other waits.
    EXPECT_TRUE(failing.isRejected());
    // The second is measured closely: still pending after 0.95 s, done after 1.05 s.
    run(0.95);
    EXPECT_TRUE(second.isPending());
    run(0.1);
    EXPECT_TRUE(second.isResolved());
    // Its 0.1 s are long over, so a cancelled wait is neither resolved nor rejected.
    EXPECT_TRUE(cancelled.isPending());
}

TEST_F(TimeTest, TextsSurviveZippingAndBase64) {
    manager<TaskManager>();
    // The length is given because a string made from the literal alone would end before the zero
    // byte.
    for (std::string text : {std::string(), std::string("Birdie für Jürgen \0!", 21), std::string(300'000, 'x')})
        EXPECT_EQ(ZipUtils::unzipBytesToString(
                      ZipUtils::decodeStringToBytes(ZipUtils::encodeBytesToString(ZipUtils::zipStringToBytes(text)))),
                  text);
    EXPECT_EQ(ZipUtils::encodeBytesToString("golf!"), "Z29sZiE=");
    // In order: a length that is no multiple of four, padding in the middle, a character outside
    // the alphabet, and padding without data.
    for (std::string_view wrong : {"Z29", "Z2=s", "Z29s!A==", "===="})
        EXPECT_THROW(ZipUtils::decodeStringToBytes(wrong), std::runtime_error) << wrong;
    // The limit applies to the unzipped text, so a small input that would grow to 300,000
    // characters is refused.
    EXPECT_THROW(ZipUtils::unzipBytesToString(ZipUtils::zipStringToBytes(std::string(300'000, 'x')), 1000),
                 std::runtime_error);
    // The asynchronous way does not throw at the call; the failure is read from the promise once
    // it has settled.
    auto damaged = ZipUtils::unzipBytesToStringAsync("not gzip");
    damaged.catchError([] { return std::string(); });
    settle(damaged);
    ASSERT_TRUE(damaged.failure().as<NonFatalException>());
    EXPECT_TRUE(damaged.failure().message().starts_with("Failed to unzip inputBytes: "));
}
