#pragma once
#include <string>

#include "ui/views/Window.h"

namespace Game {

// A short text before the lucky shot's screen appears. The code that opens it also closes it.
struct PreLuckyShotPlayTextLoadData {
    std::string message;
};
inline constexpr Window<PreLuckyShotPlayTextLoadData> preLuckyShotPlayTextModal{
    "Blueprints/Modals/PreLuckyShotPlayText"};

}
