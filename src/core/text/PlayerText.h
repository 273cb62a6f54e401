#pragma once
#include "core/text/NameUtil.h"

namespace Game {

// Makes a player's text safe to show: a single line with a maximum length, which cannot cover other lines or change
// their direction. Empty if nothing of it can be seen. Both server and client call it, because a text may come from
// elsewhere.
std::string oneLine(std::string_view text, int longest);
std::string withoutBlanksAround(std::string_view text);  // of any kind, such as the wide ones of Japanese keyboards

}
