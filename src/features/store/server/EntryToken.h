#pragma once
#include <algorithm>
#include <vector>

namespace Game {

// Entries to events that cost real money are bought in the store before. The player's record keeps their prices until they
// are used. False if there is none for this price.
inline bool useEntryToken(std::vector<float>& tokens, float price) {
    const auto token = std::ranges::find(tokens, price);
    if (token == tokens.end()) return false;
    tokens.erase(token);
    return true;
}

}
