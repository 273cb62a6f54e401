#pragma once
#include "engine/describe/Json.h"
#include "physics/ball/Ball.h"

namespace Game {

// Where the shots of a hole begin and end, in the words that analytics count.
class ShotLies {
public:
    static std::string getSimpleLieText(const Ball& ball);  // "green", "rough", "sunk" ...
    // As the lie of the next shot is told.
    static std::string asStart(std::string lie);

    // LIE_START and LIE_END of the shot that has just ended; the next one begins there.
    Json::Object endShot(const Ball& ball);

private:
    std::string lieStart = "tee";
};

}
