#pragma once
#include <string>

namespace Game {

// A few words before the lucky shot's screen comes, at BlueprintPaths::PreLuckyShotPlayTextModal. Who opens it closes
// it.
struct PreLuckyShotPlayTextLoadData {
    std::string message;
};

}
