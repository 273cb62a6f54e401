#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// How long the game takes to start: the moments on the way, from the boot scene until the first loading is complete.
// Whoever has a part in it marks its own with `split`.
namespace TimingManager {

struct SplitResult {
    std::string what;
    std::int64_t miliseconds = 0, split = 0;  // since the start, since the moment before; without pauses
    static void describe(Fields<SplitResult>& f) {
        f("what", &SplitResult::what);
        f("miliseconds", &SplitResult::miliseconds);
        f("split", &SplitResult::split);
    }
};
struct TimingResults {
    std::string device, os;
    std::vector<SplitResult> results;
    static void describe(Fields<TimingResults>& f) {
        f("device", &TimingResults::device);
        f("os", &TimingResults::os);
        f("results", &TimingResults::results);
    }
};

void reset();  // begins anew
void split(std::string_view where);
void pause();  // while the player is away, or is asked something
void resume();
// Ends the measurement: none when it has ended before. The calls above then do nothing until the next `reset`.
std::optional<TimingResults> stop(std::string_view where);

}

}
