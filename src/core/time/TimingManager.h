#pragma once
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// Measures how long the game takes to start, from the boot scene until the first loading is complete. Code that takes
// part in the start marks its own moments with `split`.
namespace TimingManager {

struct SplitResult {
    std::string what;
    std::int64_t miliseconds = 0, split = 0;  // since the start, and since the moment before; without pauses
    static void describe(auto& f) {
        f("what", &SplitResult::what);
        f("miliseconds", &SplitResult::miliseconds);
        f("split", &SplitResult::split);
    }
};
struct TimingResults {
    std::string device, os;
    std::vector<SplitResult> results;
    static void describe(auto& f) {
        f("device", &TimingResults::device);
        f("os", &TimingResults::os);
        f("results", &TimingResults::results);
    }
};

void reset();  // starts a new measurement
void split(std::string_view where);
void pause();  // while the player is away, or has to answer a question
void resume();
// Ends the measurement. Gives none if it has already ended. After this the functions above do nothing until the next
// `reset`.
std::optional<TimingResults> stop(std::string_view where);

}

}
