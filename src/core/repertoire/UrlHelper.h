#pragma once
#include <string>
#include <string_view>

#include "engine/object/OrderedMap.h"

namespace Game::UrlHelper {

// Reads "https://a/b?x=1&y=2;x=3" as x: "1,3" and y: "2". The parameters keep the order of the text, which is not
// decoded.
engine::OrderedMap<std::string, std::string> decodeQueryParameters(std::string_view uri);

}
