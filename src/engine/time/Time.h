#pragma once
#include <atomic>

namespace engine {

using namespace std::chrono_literals;

// Steps of 100 ns: what files and peers count in.
using Duration = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
// A point in time, UTC, since 1970. `Instant()` is 1970-01-01T00:00:00Z.
using Instant = std::chrono::time_point<std::chrono::system_clock, Duration>;
// A day of the calendar without a time zone.
using LocalDate = std::chrono::year_month_day;

// What calls take that wait or move something: 0.25s, 2s and any Duration fit.
using Seconds = std::chrono::duration<double>;

constexpr double toSeconds(Duration d) { return std::chrono::duration<double>(d).count(); }
constexpr Duration seconds(double count) { return Duration(std::int64_t(count * 1e7)); }  // toward zero

// "2024-03-05T07:09:11.25Z"; reading takes any offset and up to nine digits of a second.
std::string toText(Instant instant);
std::optional<Instant> readInstant(std::string_view text);
// "2024-03-05"
std::string toText(LocalDate date);
std::optional<LocalDate> readLocalDate(std::string_view text);
// A stretch of the calendar, "P1W2DT3H": months and years have no fixed length.
struct Period {
    int years = 0, months = 0, weeks = 0, days = 0;
    Duration time{};  // hours and below

    Duration duration() const;  // throws std::domain_error when there are months or years
    friend bool operator==(const Period&, const Period&) = default;
};
std::string toText(const Period& period);
std::optional<Period> readPeriod(std::string_view text);
// "1:02:03:04.5", days first: "-" before a negative one
std::string toText(Duration duration);
std::optional<Duration> readDuration(std::string_view text);

// Where a world's real time comes from. Asked from any thread.
class Clock {
public:
    virtual ~Clock() = default;
    virtual Instant utc() const = 0;
    virtual double monotonic() const = 0;  // seconds since any moment; never goes back
    virtual void frameStarts(float elapsed) { (void)elapsed; }
};

class SystemClock final : public Clock {
public:
    Instant utc() const override;
    double monotonic() const override;
};

// Moves only by the frames that are stepped, or by hand.
class ManualClock final : public Clock {
public:
    explicit ManualClock(Instant start = Instant(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)))
        : now(start) {}
    Instant utc() const override { return now.load(); }
    double monotonic() const override { return passed.load(); }
    void frameStarts(float elapsed) override { advance(elapsed); }
    void advance(double secondsPassed) {
        now = now.load() + seconds(secondsPassed);
        passed = passed.load() + secondsPassed;
    }
    void set(Instant instant) { now = instant; }  // the wall clock alone, as a user or a time server does it

private:
    std::atomic<Instant> now;
    std::atomic<double> passed = 0;
};

}
