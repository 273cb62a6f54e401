#pragma once
#include <functional>
#include <string_view>

// Figures of ./bench: one line "name value unit" each. A benchmark registers itself under the prefix of its figures:
//     static Bench sweeps("physics", [] { report("physics.roll_sweep", nanoseconds, "ns"); });
struct Bench {
    Bench(std::string_view prefix, std::function<void()> run);
};

void report(std::string_view name, double value, std::string_view unit);

// Seconds that one call takes: the best of several rounds, each long enough for the clock.
double secondsPerCall(const std::function<void()>& call);
constexpr double fromSeconds = 1000;  // to milliseconds

// Of this thread alone: neither neighbours on the machine nor the picture's own threads count.
double secondsWorked();

// How often this thread has asked for memory.
int allocations();
