#pragma once
#include "features/social/service/FlaggedContentService.h"

namespace Game {

// In the shared state, by a running number: what players have reported, for who looks into it.
struct ContentReport {
    std::string reporterId;
    Instant when{};
    AddFlaggedContentCommand::Report report;
    static void describe(Fields<ContentReport>& f) {
        f("reporterId", &ContentReport::reporterId), f("when", &ContentReport::when);
        f("report", &ContentReport::report);
    }
};

}
