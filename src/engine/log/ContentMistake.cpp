/*
 * Logs every mistake; the standard output gets each distinct line once, and only after
 * showContentMistakes.
 */
#include "engine/log/ContentMistake.h"

#include <cstdio>

#include "engine/log/Log.h"

namespace engine {

namespace {
std::mutex mutex;
bool areShown = false;
std::set<std::string> shown;
}

void tellContentMistake(std::string_view mistake) {
    const std::string line = "content/" + std::string(mistake);
    logError(line);
    std::lock_guard lock(mutex);
    // A mistake told before the switch is not remembered, so a repeat still prints.
    if (!areShown || !shown.insert(line).second) return;
    std::printf("%s\n", line.c_str());
    std::fflush(stdout);
}

void showContentMistakes() {
    std::lock_guard lock(mutex);
    areShown = true;
}

}
