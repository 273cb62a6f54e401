#pragma once
#include "core/text/NameUtil.h"

namespace Game {

// What somebody has typed, as everybody reads it: one line, at most so many units long, that paints over no other and
// turns no other's direction. Empty when there is nothing to see in it. Server and client both see to it: a line may come
// from elsewhere.
std::string oneLine(std::string_view text, int longest);
std::string withoutBlanksAround(const std::string& text);

}
