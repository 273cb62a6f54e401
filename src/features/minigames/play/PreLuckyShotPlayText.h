#pragma once
#include <string>

namespace Game {

// A short text before the lucky shot's screen appears, at BlueprintPaths::PreLuckyShotPlayTextModal. The code that
// opens it also closes it.
struct PreLuckyShotPlayTextLoadData {
    std::string message;
};

}
