#pragma once
#include <set>
#include <string>

namespace Game {

// The ids of a question: each counts once, and no client of ours asks for more at a time.
inline constexpr std::size_t mostAskedAtOnce = 250;

template <class Ids>
std::set<std::string> once(const Ids& ids, std::size_t most = mostAskedAtOnce) {
    std::set<std::string> all;
    for (auto& id : ids)
        if (all.size() < most) all.insert(id);
    return all;
}

}
