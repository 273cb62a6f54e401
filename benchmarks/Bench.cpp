/*
 * Keeps the registered benchmarks, runs those that the first argument selects, and measures and
 * prints for them. Constructors of static `Bench` objects fill the list before `main` goes through
 * it.
 */
#include "Bench.h"

#include <chrono>
#include <cstdio>
#include <ctime>

namespace {

struct Entry {
    std::string_view prefix;
    std::function<void()> run;
};

std::vector<Entry>& entries() {
    // Made at the first call: constructors in other files may register before the statics of this
    // one are set up.
    static std::vector<Entry> all;
    return all;
}

double secondsFor(const std::function<void()>& call, int count) {
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < count; ++i) call();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}

Bench::Bench(std::string_view prefix, std::function<void()> run) { entries().push_back({prefix, std::move(run)}); }

void report(std::string_view name, double value, std::string_view unit) {
    std::printf("%.*s %.6g %.*s\n", int(name.size()), name.data(), value, int(unit.size()), unit.data());
    std::fflush(stdout);
}

double secondsPerCall(const std::function<void()>& call) {
    constexpr double roundSeconds = 0.05;
    // Doubles until a round lasts 0.05 s: a call of 1 µs ends at 65536 calls. The best of five
    // such rounds counts.
    int count = 1;
    while (secondsFor(call, count) < roundSeconds) count *= 2;
    double best = secondsFor(call, count);
    for (int round = 0; round < 4; ++round) best = std::min(best, secondsFor(call, count));
    return best / count;
}

double secondsWorked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

int main(int argc, char** argv) {
    std::string_view wanted = argc > 1 ? argv[1] : "";
    for (auto& entry : entries())
        if (wanted.starts_with(entry.prefix) || entry.prefix.starts_with(wanted)) entry.run();
}
