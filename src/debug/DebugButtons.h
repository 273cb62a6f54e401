#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// One button of the testers' menu. It takes what stands in the menu's text field; what its promise brings, or why it was
// rejected, is shown below it.
struct DebugButtonData {
    std::string text;
    std::function<Promise<std::string>(const std::string& text)> action;
};

// What features bring to the testers' menu, each in its function for the start (app/FeatureStart.h):
//
//     game.testers.add("Clubs", {"Add club points", [](const std::string& points) { ... }});
//
// Without `./play --tester` nothing is kept of it. Texts of this menu are English alone: no player sees them.
class DebugButtons {
public:
    struct Entry {
        std::string heading;  // those of one heading stand together
        DebugButtonData button;
        std::function<bool()> isWanted;  // asked each time that the menu opens; none: always
    };

    void add(std::string heading, DebugButtonData button, std::function<bool()> isWanted = {}) {
        if (areOn) entries.push_back({std::move(heading), std::move(button), std::move(isWanted)});
    }
    const std::vector<Entry>& all() const { return entries; }
    void clear() { entries.clear(); }  // each start adds them anew

    bool areOn = false;  // this game was started by a tester

private:
    std::vector<Entry> entries;
};

}
