#pragma once
#include "features/social/service/FlaggedContentService.h"

namespace Game {

// What players have reported, for whoever looks into it. In the shared state, by a running number.
struct ContentReport {
    struct Shown {
        std::string name, picture;  // the picture by the path that this server has given it
        static void describe(auto& f) { f("name", &Shown::name), f("picture", &Shown::picture); }
    };
    std::string reporterId;
    Instant when{};
    AddFlaggedContentCommand::Report report;
    Shown player, club;  // as others saw them then: they may have changed since
    static void describe(auto& f) {
        f("reporterId", &ContentReport::reporterId), f("when", &ContentReport::when);
        f("report", &ContentReport::report);
        f("player", &ContentReport::player), f("club", &ContentReport::club);
    }
};

}
