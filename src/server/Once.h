#pragma once
#include <set>
#include <string>
#include <vector>

namespace Game {

// Removes repeated ids from a client's question and keeps their order. Our own client never asks for more than this
// number at a time.
inline constexpr std::size_t mostAskedAtOnce = 250;

template <class Ids>
std::vector<std::string> once(const Ids& ids, std::size_t most = mostAskedAtOnce) {
    std::vector<std::string> all;
    std::set<std::string_view> known;
    for (auto& id : ids)
        if (all.size() < most && known.insert(id).second) all.push_back(id);
    return all;
}

}
