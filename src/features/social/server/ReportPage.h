#pragma once
#include "features/social/service/FlaggedContentService.h"

namespace Game {

// What players have reported, for whoever looks into it. In the shared state, by a running number.
struct ContentReport {
    std::string reporterId;
    Instant when{};
    AddFlaggedContentCommand::Report report;
    static void describe(auto& f) {
        f("reporterId", &ContentReport::reporterId), f("when", &ContentReport::when);
        f("report", &ContentReport::report);
    }
};

}
