#pragma once
#include <functional>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/describe/Enumeration.h"
#include "engine/text/PlainText.h"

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

// Reads the text field of the testers' menu word by word, such as "heron 4 2 1". A word that does not fit throws a
// message, which the menu shows.
class TesterWords {
public:
    explicit TesterWords(const std::string& text) : rest(text) {}

    std::string word(const std::string& orElse = {}) {
        std::string next;
        return rest >> next ? next : orElse;
    }
    template <class N = int>
    N number(N orElse) {
        const std::string next = word();
        if (next.empty()) return orElse;
        if (const auto found = readNumber<N>(next); found && isFinite(*found)) return *found;
        throw std::invalid_argument("\"" + next + "\" is no number, or too large a one");
    }
    // Reads a name of the enumeration; upper and lower case are the same.
    template <class E>
    E oneOf(E orElse) {
        const std::string next = word();
        if (next.empty()) return orElse;
        std::string all;
        for (auto& [name, value] : enumTable<E>()) {
            if (isSameWord(next, name)) return E(value);
            all += (all.empty() ? "" : ", ") + std::string(name);
        }
        throw std::invalid_argument("There is no \"" + next + "\", only " + all);
    }

private:
    template <class N>
    static bool isFinite(N number) {
        return number - number == 0;
    }
    std::istringstream rest;
};

}
