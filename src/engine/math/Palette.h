#pragma once
#include <optional>
#include <string_view>

#include "engine/math/Color.h"

namespace engine {

// Colours as artists write them: a name of the palette ("brass"), a picture editor's number ("#4285F4"), either with a
// share of opacity ("ink/60%"). None for anything else.
std::optional<Color> readColor(std::string_view text);

}
