/*
 * Describes the fields of a name list and makes up golfers' names from it. The names depend only
 * on the list and the state of the Random, so an added or moved draw changes them. Whether a name
 * is short enough or taken is left to the caller, who draws again.
 */
#include "features/social/server/ResidentNames.h"

#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"

namespace Game {

void NameList::Country::describe(Fields<Country>& f) {
    f("code", &Country::code), f("hoursFromUtc", &Country::hoursFromUtc);
}
void NameList::describe(Fields<NameList>& f) {
    f("language", &NameList::language), f("share", &NameList::share), f("countries", &NameList::countries);
    f("women", &NameList::women), f("men", &NameList::men), f("families", &NameList::families);
    f("begins", &NameList::begins), f("ends", &NameList::ends), f("joins", &NameList::joins);
}

// The list must not be empty; usefulNames in Residents.cpp drops languages that lack one.
static const std::string& oneOf(const std::vector<std::string>& words, Random& chance) {
    return words.at(std::size_t(chance.between(0, int(words.size()))));
}

NameList::Name NameList::draw(Random& chance, Portrait portrait) const {
    const bool isLatin = language != "ja";
    const std::string& first = oneOf(portrait == Portrait::Woman ? women : men, chance);
    const std::string year = std::to_string(chance.between(60, 100));
    // One place more than there are joins; the last stands for no join.
    const int at = chance.between(0, int(joins.size()) + 1);
    const std::string join = at < int(joins.size()) ? joins.substr(std::size_t(at), 1) : "";
    // Latin names draw 0 to 11, Japanese ones 0 to 9, so these never reach the default with its
    // initial.
    switch (chance.between(0, isLatin ? 12 : 10)) {
        case 0:
        case 1: return {first};
        case 2:
        case 3: return {first + (isLatin ? join : "") + year};
        case 4:
        case 5: {
            const std::string& family = oneOf(families, chance);
            return {isLatin ? first + " " + family : family + first};
        }
        case 6: return {first + (isLatin ? join : "") + std::to_string(chance.between(1, 1000))};
        case 7:
        case 8:
        case 9: {
            std::string text = oneOf(begins, chance) + (isLatin ? join : "") + oneOf(ends, chance);
            if (isLatin && chance.between(0, 3) == 0) text = inLowerCase(text);
            if (chance.between(0, 4) == 0) text += std::to_string(chance.between(1, 100));
            return {text, true};
        }
        default: return {first + " " + firstUnits(oneOf(families, chance), 1)};
    }
}

}
