#pragma once
#include "engine/describe/Json.h"
#include "physics/ball/Ball.h"

namespace Game {

// Where the shots of a hole begin and end, in the words that analytics uses.
class ShotLies {
public:
    static std::string getSimpleLieText(const Ball& ball);  // "green", "rough", "sunk" ...
    // Returns the lie in the form in which it is reported for the beginning of a shot.
    static std::string asStart(std::string lie);

    // LIE_START and LIE_END of the shot that has just ended. The next shot begins at its end.
    Json::Object endShot(const Ball& ball);

private:
    std::string lieStart = "tee";
};

}
