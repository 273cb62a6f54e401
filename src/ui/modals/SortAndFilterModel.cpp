/*
 * Builds the filters and sorts that a list offers, and finds their translated names by file and
 * key.
 */
#include "ui/modals/SortAndFilterModel.h"

#include "core/text/Translation.h"

namespace Game {

namespace {

// Keys of texts are written in small letters; ids are plain ASCII.
std::string smallLetters(std::string text) {
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    return text;
}

}

// A filter made with only the id "Rare" looks up "rare" in "filter", while its id stays "Rare".
// The key reads this->id, because the parameter has been moved from by then.
SimpleFilter::SimpleFilter(std::string id, const std::string& file, const std::string& key)
    : id(std::move(id)),
      file(file.empty() ? "filter" : smallLetters(file)),
      key(smallLetters(key.empty() ? this->id : key)) {}
std::string SimpleFilter::Name() const { return translate(file, key); }

SimpleSort::SimpleSort(std::string id, bool isAscending, const std::string& file, const std::string& key)
    : id(std::move(id)),
      file(file.empty() ? "sort" : smallLetters(file)),
      key(smallLetters(key.empty() ? this->id : key)),
      isAscendingDefaultSortOrder(isAscending) {}
std::string SimpleSort::Name() const { return translate(file, key); }
}
