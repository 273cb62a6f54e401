#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace Game {

// The place that a player had, from 0, in the order of `Entry::DESCENDING_SORT`, before earning what `takeBack` undoes.
// Throws std::invalid_argument with the message `otherwise` when the player is not among the entries.
template <class Entry, class F>
int placeBefore(std::vector<Entry> entries, const std::string& userId, const char* otherwise, F takeBack) {
    const auto entry = std::ranges::find(entries, userId, &Entry::userId);
    if (entry == entries.end()) throw std::invalid_argument(otherwise);
    takeBack(*entry);
    std::ranges::stable_sort(entries, Entry::DESCENDING_SORT);
    return int(std::ranges::find(entries, userId, &Entry::userId) - entries.begin());
}

}
