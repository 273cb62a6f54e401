#pragma once
#include <vector>

#include "engine/describe/Fields.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// The last lines that a player's clients have sent, for the support team: `player.get<ClientLog>(ClientLog::file)`.
struct ClientLog {
    static constexpr std::size_t mostLines = 1000, longestLine = 2000;  // letters
    static constexpr std::size_t mostBytes = 100'000;                   // of all, since each new line stores them anew
    static constexpr const char* file = "client";

    struct Line {
        Instant clientTime{};
        std::string message;
        static void describe(auto& f) {
            f("clientTime", &Line::clientTime);
            f("message", &Line::message);
        }
    };
    std::vector<Line> lines;
    static void describe(auto& f) { f("lines", &ClientLog::lines); }
};

}
