#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// One button of the testers' menu. Its action gets the text of the menu's text field. Below the button the menu shows
// the promise's result, or why it was rejected.
struct DebugButtonData {
    std::string text;
    std::function<Promise<std::string>(const std::string& text)> action;
};

// The buttons that features add to the testers' menu, each in its start function (app/FeatureStart.h):
//
//     game.testers.add("Clubs", {"Add club points", [](const std::string& points) { ... }});
//
// Without `./play --tester` they are all ignored. The texts of this menu are only in English, because no player sees
// them.
class DebugButtons {
public:
    struct Entry {
        std::string heading;  // entries with the same heading are shown together
        DebugButtonData button;
        std::function<bool()> isWanted;  // called each time the menu opens; none: always shown
    };

    void add(std::string heading, DebugButtonData button, std::function<bool()> isWanted = {}) {
        if (areOn) entries.push_back({std::move(heading), std::move(button), std::move(isWanted)});
    }
    const std::vector<Entry>& all() const { return entries; }
    void clear() { entries.clear(); }  // each start adds the buttons anew

    bool areOn = false;  // this game was started by a tester

private:
    std::vector<Entry> entries;
};

// The groups of buttons that the testers' menu has itself, beside those of features.
void addAccountButtons(DebugButtons& testers);  // also for data that several features share
void addWalletButtons(DebugButtons& testers);   // to give or set what the player owns
void addRoundButtons(DebugButtons& testers);    // shown while a round is played
// Under the heading of the round: what films it, and what is drawn.
void addPictureButtons(DebugButtons& testers, const std::string& heading, const std::function<bool()>& isWanted);
void addHoleButtons(DebugButtons& testers);  // for going to any hole

}
