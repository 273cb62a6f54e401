#pragma once
#include <string>

#include "models/GameDataVocabulary.h"

namespace Game {

// One hole of a match, as it is played there.
struct CourseHoleInfo {
    std::string courseId;
    int hole = 0;
    TeeType tee{};
    PinType pin{};
    int par = 0;
    std::string asset;  // of the course
    bool isTieBreakerHole = false;

    friend bool operator==(const CourseHoleInfo&, const CourseHoleInfo&) = default;
    std::string toString() const {  // for logs, where tee and pin count from 1
        return "[" + courseId + "-h" + std::to_string(hole) + "-t" + std::to_string(int(tee) + 1) + "-pin" +
               std::to_string(int(pin) + 1) + "-par" + std::to_string(par) + "]";
    }
};

}
