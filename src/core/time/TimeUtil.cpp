/*
 * Keeps the game's clock and time scale, and turns times and durations into texts. The clock has
 * two layers: steady time, counted by the monotonic clock from one reading of the device's clock,
 * and on top of it the averaged offset to the server. Measurements change that average, and `now`
 * adds it through an atomic copy. The clock and the stack of time scales are parts of the current
 * world, so each world has its own. The formatters first split a duration into whole units and
 * then choose a translated text by its size.
 */
#include "core/time/TimeUtil.h"

#include <ctime>

#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

namespace Game {

SimpleMovingAverage::SimpleMovingAverage(int numSamples) : maxSamples(numSamples) {
    // The window must hold at least one sample: with 0, addSample would take the front of an empty
    // queue.
    if (numSamples < 1) throw std::out_of_range("numSamples can't be negative or 0.");
}

// Keeps a running total, so that a new sample costs the same whatever the window's size. It
// divides by the samples present, not by the window: after 2 and 4 in a window of 20 the average
// is 3.
void SimpleMovingAverage::addSample(float value) {
    if (int(samples.size()) >= maxSamples) {
        total -= samples.front();
        samples.pop_front();
    }
    samples.push_back(value);
    total += value;
    _average = total / float(samples.size());
}

void SimpleMovingAverage::clearSamples() {
    samples.clear();
    total = _average = 0;
}

namespace {

constexpr float largestDrift = 60;  // seconds that a measurement may differ from the average
// In seconds. A message cannot be newer than the server's clock says. So if it comes from further ahead than this, the
// server's clock has jumped forward.
constexpr float largestLead = 2;

// The member `clock` must stay declared before `start` and `startedAt`, because both are
// initialized from it, and members are initialized in the order of their declaration.
struct ServerClock {
    explicit ServerClock(World& world) : clock(world.clock()), start(clock.utc()), startedAt(clock.monotonic()) {}
    const Clock& clock;
    const Instant start;
    const double startedAt;  // the same moment on the monotonic clock
    SimpleMovingAverage offset{20}, latency{20};
    // Counts in ticks of 100 ns, ten million to a second. Only this copy is atomic; the two
    // averages have no lock, so measurements must not be added from several threads at once.
    std::atomic<std::int64_t> ticks = 0;  // the average that `now` adds; other threads read it too
};

struct TimeScales {
    std::vector<float> stack;
};

std::tm localTime(Instant instant) {
    // Rounds down, not toward zero, so that half a second before 1970 belongs to second -1 and not
    // to second 0.
    std::time_t time = std::time_t(std::chrono::floor<std::chrono::seconds>(instant).time_since_epoch().count());
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}

}

namespace TimeUtil {

Instant systemNow() { return World::current().clock().utc(); }

Instant steadyNow() {
    const auto& own = World::current().part<ServerClock>();
    return own.start + seconds(own.clock.monotonic() - own.startedAt);
}

Instant now() {
    Instant corrected = steadyNow() + Duration(World::current().part<ServerClock>().ticks);
    // Dividing and multiplying by 10 drops the last digit of the 100 ns ticks: 12345678 becomes
    // 12345670.
    return Instant(Duration(corrected.time_since_epoch().count() / 10 * 10));
}

void setCurrentServerTimeOffsetAndLatency(Duration serverTimeOffset, Duration roundTripLatency) {
    auto& clock = World::current().part<ServerClock>();
    float offset = float(toSeconds(serverTimeOffset));
    const float latency = float(toSeconds(roundTripLatency)), lead = offset - clock.offset.average();
    // A measurement far off in either direction starts the average anew, but the small limit holds
    // only for a lead, after half the round trip is taken off. With an average of 5 s and a
    // latency of 1 s, an offset of 9 s leads by 3.5 s and drops the old samples, while 7 s leads
    // by 1.5 s and is averaged in.
    if (clock.offset.Count() > 0 && (std::abs(lead) > largestDrift || lead - latency / 2 > largestLead)) {
        clock.offset.clearSamples();
        clock.latency.clearSamples();
    }
    clock.offset.addSample(offset);
    clock.latency.addSample(latency);
    // Must come after addSample, because clearing sets the average to 0, and other threads would
    // for a moment read a time without any correction.
    clock.ticks = std::int64_t(clock.offset.average() * 1e7f);
}

float averageServerTimeOffset() { return World::current().part<ServerClock>().offset.average(); }
float averageLatency() { return World::current().part<ServerClock>().latency.average(); }

// Valid since 2007: daylight saving time goes from 2 a.m. on the second Sunday of March to 2 a.m. on the first Sunday
// of November.
Duration nyTimeOffset(Instant instant) {
    using namespace std::chrono;
    // The year is that of UTC. In the first hours of January New York is still in the old year,
    // but both years then have winter time, so the result is the same.
    auto year = year_month_day(floor<days>(instant)).year();
    // Both changes happen at 2 a.m. local time, which is 7:00 UTC while the offset is -5 hours,
    // and 6:00 UTC while it is -4. In 2024 summer time lasts from March 10, 7:00 UTC, until just
    // before November 3, 6:00 UTC.
    Instant begins = sys_days(year / March / Sunday[2]) + hours(7),
            ends = sys_days(year / November / Sunday[1]) + hours(6);
    return instant >= begins && instant < ends ? hours(-4) : hours(-5);
}

LocalDateTime instantToSystemDateTime(Instant instant) {
    std::tm local = localTime(instant);
    // std::tm counts years from 1900, and months and days of the year from 0. March 5, 2024 comes
    // as year 124, month 2 and day of the year 64, and leaves as 2024, 3 and 65.
    LocalDate date{std::chrono::year(local.tm_year + 1900), std::chrono::month(unsigned(local.tm_mon + 1)),
                   std::chrono::day(unsigned(local.tm_mday))};
    return {date, local.tm_hour, local.tm_min, local.tm_sec, local.tm_yday + 1};
}

// Gives local time without a zone, so the text alone does not tell which instant was meant.
std::string instantToSimpleISO8601Format(Instant instant) {
    auto [date, hour, minute, second, day] = instantToSystemDateTime(instant);
    return toText(date) + formatted("T%02d:%02d:%02d", hour, minute, second);
}

std::string instantToSimpleDateTimeString(Instant instant) {
    auto [date, hour, minute, second, day] = instantToSystemDateTime(instant);
    return formatted("%04d%02u%02uT%02d%02d%02d", int(date.year()), unsigned(date.month()), unsigned(date.day()), hour,
                     minute, second);
}

bool isToday(Instant instant) { return localTime(instant).tm_yday == localTime(now()).tm_yday; }
std::int64_t toUnixTime(Instant instant) { return std::int64_t(std::nearbyint(toSeconds(instant.time_since_epoch()))); }
Instant fromUnixTime(std::int64_t seconds) { return Instant(std::chrono::seconds(seconds)); }
Duration getDurationMinusInstant(Instant instant) { return now() - instant; }
Instant getNowTimeMinusInstant(Instant instant) { return now() - getDurationMinusInstant(instant); }

}

namespace TimeScale {

float get() { return World::current().time.scale; }

void push(float value) {
    World& world = World::current();
    // Saves the scale that was valid until now, not the new one, so each push needs its own pop.
    // From 1, pushing 0.5 and then 0 leaves 1 and 0.5 on the stack, and the next pop brings back
    // 0.5.
    world.part<TimeScales>().stack.push_back(world.time.scale);
    world.time.scale = value;
}

void pop() {
    World& world = World::current();
    auto& stack = world.part<TimeScales>().stack;
    if (stack.empty()) return resetToDefault();
    world.time.scale = stack.back();
    stack.pop_back();
}

void resetToDefault() {
    // Forgets the saved scales too, so a pop that comes later finds the stack empty and also ends
    // at 1.
    World::current().part<TimeScales>().stack.clear();
    World::current().time.scale = 1;
}

}

namespace TimeUtilFormatter {

namespace {

struct Parts {
    // Each unit is computed from the one before it, so the order of declaration below matters.
    // 90061 seconds give 1501 minutes, 25 hours and 1 day; for the rest within a larger unit,
    // callers take the remainder themselves.
    explicit Parts(Duration duration)
        : seconds(std::chrono::duration_cast<std::chrono::seconds>(duration).count()),
          minutes(seconds / 60),
          hours(minutes / 60),
          days(hours / 24) {}
    std::int64_t seconds, minutes, hours, days;  // each is the whole time in that unit, rounded toward zero
};

Duration held(Duration duration, Negative negative) {
    return negative == Negative::CountsAsZero ? std::max(duration, Duration(0)) : duration;
}

std::string counted(std::string_view file, std::string_view key, std::int64_t count) {
    return translate(file, key, {{"value", std::to_string(count)}});
}

std::string counted(std::string_view key, std::int64_t count) { return counted("common", key, count); }

// Writes "1d 4h", "2h 14m" or "38m", and "45s" in the last minute.
std::string shortTime(const Parts& time) {
    constexpr int daysWithHours = 3;
    auto say = [](const char* key, std::int64_t first, std::int64_t second) {
        return translate("common", key, {{"first", std::to_string(first)}, {"second", std::to_string(second)}});
    };
    // From three days on the hours are left out: 52 hours show 2 days and 4 hours, 76 hours only 3
    // days. A negative time, possible with Negative::AsItIs, fails each of these tests and is
    // written in seconds.
    if (time.days >= daysWithHours) return say("time.short-days", time.days, 0);
    if (time.days >= 1) return say("time.short-days-hours", time.days, time.hours % 24);
    if (time.hours >= 1) return say("time.short-hours-minutes", time.hours, time.minutes % 60);
    return time.minutes >= 1 ? say("time.short-minutes", time.minutes, 0) : say("time.short-seconds", time.seconds, 0);
}

// For times of one day and more.
std::string daysAndHours(const Parts& time) {
    // Hours are named only during the second day: 24 hours give just the day, 27 the day and 3
    // hours, 50 only 2 days.
    if (time.days >= 2) return getDaysRemaining(time.days);
    std::int64_t rest = time.hours % 24;
    std::string day = translate("common", "time.day");
    if (rest == 0) return day;
    const std::string hours = rest > 1 ? getHoursRemaining(rest) : translate("common", "time.hour");
    return translate("common", "time.day-and-hours", {{"day", day}, {"hours", hours}});
}

}

// Puts a space between number and unit, except in Japanese.
static std::string withUnit(std::int64_t count, std::string_view unit) {
    constexpr std::uint8_t kanaAndIdeographs = 0xe3;  // first byte in UTF-8 of such letters, or a higher one
    const std::string name = counted(unit, count);
    // The cast is needed because char may be signed, and 0xe3 would then compare as a negative
    // number. A Latin letter lies below the limit and gets the space, as does an empty name.
    const bool isJoined = !name.empty() && std::uint8_t(name[0]) >= kanaAndIdeographs;
    return std::to_string(count) + (isJoined ? "" : " ") + name;
}
std::string getDaysRemaining(std::int64_t days) { return withUnit(days, "time.days-noRep"); }
std::string getHoursRemaining(std::int64_t hours) { return withUnit(hours, "time.hours-noRep"); }
std::string getHoursShortRemaining(std::int64_t hours) { return withUnit(hours, "time.hours-short-noRep"); }

std::string timeElapsedFormat(Duration duration) {
    // A moment that lies in the future counts as no time passed, and so reads as now.
    Parts time(std::max(duration, Duration(0)));
    if (time.minutes < 2) return translate("common", "time.now");
    if (time.hours < 1) return counted("time.min-ago-plural", time.minutes);
    if (time.days < 1) return counted(time.hours < 2 ? "time.hr-ago" : "time.hr-ago-plural", time.hours);
    if (time.days == 1) return counted("time.day-ago", 1);
    // Weeks are rounded down, so 13 days are still one week. Days 2 to 6 give 0 weeks and are
    // written as days.
    std::int64_t weeks = time.days / 7;
    if (weeks == 0) return counted("time.day-ago-plural", time.days);
    return counted(weeks == 1 ? "time.week-ago" : "time.week-ago-plural", weeks);
}

std::string timeElapsedFormatFriends(Duration duration) {
    Parts time(std::max(duration, Duration(0)));
    if (time.hours < 2) return translate("friends", "less-than", {{"value", counted("time.hr-ago", 1)}});
    if (time.hours < 12) return counted("time.hr-ago-plural", time.hours);
    // Goes by hours passed, not by the calendar: 12 to 23 hours count as earlier today and 24 to
    // 47 as yesterday, whatever the hour of the day.
    if (time.hours < 24) return counted("friends", "earlier-today", time.hours);
    if (time.days < 2) return translate("friends", "yesterday");
    if (time.days < 7) return counted("time.day-ago-plural", time.days);
    return translate("friends", time.days < 14 ? "last-week" : "a-while-ago");
}

std::string timeRemainingFormat(Duration duration, Negative negative) {
    Parts time(held(duration, negative));
    return time.days >= 1 ? daysAndHours(time) : shortTime(time);
}

std::string timeRemainingFormatShort(Duration duration, Negative negative) {
    return shortTime(Parts(held(duration, negative)));
}

std::string timeRemainingFormatMMS(Duration duration, Negative negative) {
    Parts time(held(duration, negative));
    // Hours stay within the minutes, which may pass 59: 3725 seconds give "62:05".
    return formatted("%02lld:%02d", static_cast<long long>(time.minutes), int(time.seconds % 60));
}

std::string timeRemainingFormatApproximation(Duration duration, Negative negative) {
    Parts time(held(duration, negative));
    if (time.days >= 1) return timeRemainingFormat(duration, negative);
    // Below one day only the largest unit is named, rounded down, so 119 minutes read as one hour.
    if (time.hours > 1) return getHoursRemaining(time.hours);
    if (time.hours == 1) return translate("common", "time.hour");
    if (time.minutes > 1) return counted("time.minutes", time.minutes);
    if (time.minutes == 1) return translate("common", "time.minute");
    return counted("time.seconds", time.seconds);
}

}

}
