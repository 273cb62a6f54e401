/*
 * Sends a line to the standard error output, or to the calling thread's innermost LogCapture.
 */
#include "engine/log/Log.h"

#include <cstdio>

namespace engine {

static thread_local LogCapture* logCapture = nullptr;

void log(LogLevel level, std::string_view text) {
    if (logCapture) return void(logCapture->lines.emplace_back(level, text));
    static constexpr const char* marks[] = {"", "warning: ", "error: "};
    // One fwrite for the whole line keeps lines of several threads apart.
    std::string line = marks[int(level)] + std::string(text) + "\n";
    std::fwrite(line.data(), 1, line.size(), stderr);
}

// Each capture puts back the one before it, so they must end in reverse order, on their own
// thread.
LogCapture::LogCapture() : outer(std::exchange(logCapture, this)) {}
LogCapture::~LogCapture() { logCapture = outer; }
bool LogCapture::contains(std::string_view part) const { return count(part) > 0; }
int LogCapture::count(std::string_view part) const {
    return int(
        std::ranges::count_if(lines, [part](auto& line) { return line.second.find(part) != std::string::npos; }));
}

}
