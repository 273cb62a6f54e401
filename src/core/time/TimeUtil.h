#pragma once
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

class SimpleMovingAverage {
public:
    explicit SimpleMovingAverage(int numSamples);  // throws std::out_of_range for a number below 1
    void addSample(float value);
    float average() const { return _average; }
    int Count() const { return int(samples.size()); }
    void clearSamples();

private:
    std::deque<float> samples;
    int maxSamples;
    float total = 0, _average = 0;
};

// The time by the server's clock, which all schedules use. It is the device's clock, corrected by the average of the
// measured differences.
namespace TimeUtil {

Instant systemNow();  // the device's clock, not corrected
// A clock that only goes forward. It starts at the time of the device's clock when the game first asked, and adds the
// time that has passed since, awake or asleep, even if somebody sets the device's clock. The server's clock is measured
// against it.
Instant steadyNow();
Instant now();  // in whole microseconds
inline Instant gameTimeNow() { return now(); }
// Adds a measurement. If it differs by more than 60 s, somebody has set a clock, and the older measurements are
// dropped.
void setCurrentServerTimeOffsetAndLatency(Duration serverTimeOffset, Duration roundTripLatency);
float averageServerTimeOffset();  // seconds; 0 before the first measurement
float averageLatency();

// How far New York's time is from UTC at an instant, including daylight saving time.
Duration nyTimeOffset(Instant instant);

struct LocalDateTime {
    LocalDate date;
    int hour = 0, minute = 0, second = 0, dayOfYear = 0;
};
LocalDateTime instantToSystemDateTime(Instant instant);      // in the device's time zone
std::string instantToSimpleISO8601Format(Instant instant);   // "2024-03-05T07:09:11"
std::string instantToSimpleDateTimeString(Instant instant);  // "20240305T070911"
bool isToday(Instant instant);                               // only compares the day of the year

std::int64_t toUnixTime(Instant instant);  // seconds; a half is rounded to the even number
Instant fromUnixTime(std::int64_t seconds);
Duration getDurationMinusInstant(Instant instant);  // the time that has passed since then
Instant getNowTimeMinusInstant(Instant instant);
inline bool isBefore(Instant a, Instant b) { return a < b; }
inline bool isAfter(Instant a, Instant b) { return a > b; }

}

// Changes the game's time scale for a while, and restores it.
namespace TimeScale {
float get();
void push(float value);
void pop();  // sets it to 1 if nothing was pushed
void resetToDefault();
}

// Writes durations for players.
namespace TimeUtilFormatter {
enum class Negative { AsItIs, CountsAsZero };
std::string timeElapsedFormat(Duration duration);
std::string timeElapsedFormatFriends(Duration duration);
std::string timeRemainingFormat(Duration duration, Negative negative = Negative::CountsAsZero);
std::string timeRemainingFormatShort(Duration duration, Negative negative = Negative::CountsAsZero);
std::string timeRemainingFormatMMS(Duration duration, Negative negative = Negative::CountsAsZero);
std::string timeRemainingFormatApproximation(Duration duration, Negative negative = Negative::CountsAsZero);
std::string getDaysRemaining(std::int64_t days);
std::string getHoursRemaining(std::int64_t hours);
std::string getHoursShortRemaining(std::int64_t hours);
}

}
