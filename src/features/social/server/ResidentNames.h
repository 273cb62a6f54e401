#pragma once
#include <set>

#include "engine/describe/Fields.h"
#include "engine/files/Folder.h"
#include "engine/random/Random.h"

namespace Game {

using namespace engine;

enum class Portrait { Woman, Man };

// One list of content/people/names.json: what golfers of one language call themselves.
struct NameList {
    struct Country {
        std::string code;
        int hoursFromUtc = 0;
        static void describe(Fields<Country>& f);
    };
    std::string language;
    int share = 0;  // of all golfers, in proportion to the other languages
    std::vector<Country> countries;
    std::vector<std::string> women, men, families;
    std::vector<std::string> begins, ends;  // two words that make an invented name
    std::string joins;                      // what stands between words or numbers: one of these, or nothing
    static void describe(Fields<NameList>& f);

    struct Name {
        std::string text;
        bool isFancy = false;  // invented; it tells nothing about its owner
    };
    Name draw(Random& chance, Portrait portrait) const;
};

}
