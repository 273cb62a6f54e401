#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace Game {

// Where somebody stood in the order of `Entry::DESCENDING_SORT`, from 0, when `takeBack` undoes what he has earned
// since. Throws std::invalid_argument with that message when he is not among them.
template <class Entry, class F>
int placeBefore(std::vector<Entry> entries, const std::string& userId, const char* otherwise, F takeBack) {
    const auto his = std::ranges::find(entries, userId, &Entry::userId);
    if (his == entries.end()) throw std::invalid_argument(otherwise);
    takeBack(*his);
    std::ranges::stable_sort(entries, Entry::DESCENDING_SORT);
    return int(std::ranges::find(entries, userId, &Entry::userId) - entries.begin());
}

}
