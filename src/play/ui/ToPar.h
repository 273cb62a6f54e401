#pragma once
#include "core/text/NumberExtensions.h"

namespace Game {

// How a score stands to par: "+5", "E" or "-2".
inline std::string toParText(int overPar) {
    return overPar ? (overPar > 0 ? "+" : "") + toText(overPar, NumberFormat::Thousands) : "E";
}

}
