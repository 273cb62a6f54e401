#pragma once
#include <string>
#include <string_view>

#include "engine/object/OrderedMap.h"

namespace Game::UrlHelper {

// Of "https://a/b?x=1&y=2;x=3": x is "1,3", y is "2". In the order of the text, which is not decoded.
engine::OrderedMap<std::string, std::string> decodeQueryParameters(std::string_view uri);

}
