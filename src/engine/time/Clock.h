#pragma once
#include <atomic>

#include "engine/time/Time.h"

namespace engine {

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
