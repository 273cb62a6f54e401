#pragma once
#include <sstream>
#include <stdexcept>
#include <string>

#include "engine/describe/Enumeration.h"
#include "engine/text/PlainText.h"

namespace Game {

using namespace engine;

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
