#pragma once
#include <deque>
#include <string>

#include "engine/time/Time.h"

namespace Game {

using namespace engine;

class SimpleMovingAverage {
public:
    explicit SimpleMovingAverage(int numSamples);  // throws std::out_of_range below 1
    void addSample(float value);
    float average() const { return _average; }
    int Count() const { return int(samples.size()); }
    void clearSamples();

private:
    std::deque<float> samples;
    int maxSamples;
    float total = 0, _average = 0;
};

// Schedules go by the server's clock: the device's, corrected by the average of the measured differences.
namespace TimeUtil {

Instant systemNow();  // the device's clock as it is
Instant now();        // whole microseconds
inline Instant gameTimeNow() { return now(); }
// Adds a measurement. One that lies over 60 s off says that a clock was set: the older ones no longer count.
void setCurrentServerTimeOffsetAndLatency(Duration serverTimeOffset, Duration roundTripLatency);
float averageServerTimeOffset();  // seconds; 0 before the first measurement
float averageLatency();

// The offset of America/New_York at an instant, daylight saving time included.
Duration nyTimeOffset(Instant instant);

struct LocalDateTime {
    LocalDate date;
    int hour = 0, minute = 0, second = 0, dayOfYear = 0;
};
LocalDateTime instantToSystemDateTime(Instant instant);      // in the device's time zone
std::string instantToSimpleISO8601Format(Instant instant);   // "2024-03-05T07:09:11"
std::string instantToSimpleDateTimeString(Instant instant);  // "20240305T070911"
bool isToday(Instant instant);                               // by the day of the year alone

std::int64_t toUnixTime(Instant instant);  // seconds, half to even
Instant fromUnixTime(std::int64_t seconds);
Duration getDurationMinusInstant(Instant instant);  // since then
Instant getNowTimeMinusInstant(Instant instant);
inline bool isBefore(Instant a, Instant b) { return a < b; }
inline bool isAfter(Instant a, Instant b) { return a > b; }

}

// The game's time scale, changed for a while and put back.
namespace TimeScale {
float get();
void push(float value);
void pop();  // 1 when nothing was pushed
void resetToDefault();
}

// Durations as players read them.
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
