#pragma once
#include <string>
#include <vector>

#include "engine/text/PlainText.h"

namespace Game {

// "store" and "coins" of a link into the game like "Store/coins": upper and lower case make no difference.
inline std::vector<std::string> partsOfLink(const std::string& link) {
    std::vector<std::string> parts{""};
    for (const char letter : engine::inLowerCase(link))
        if (letter == '/')
            parts.emplace_back();
        else
            parts.back() += letter;
    return parts;
}

}
