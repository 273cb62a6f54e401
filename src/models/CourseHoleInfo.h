#pragma once
#include <string>

#include "models/GameDataVocabulary.h"

namespace Game {

// A hole of a match, with the tee and pin that are played there.
struct CourseHoleInfo {
    std::string courseId;
    int hole = 0;
    TeeType tee{};
    PinType pin{};
    int par = 0;
    std::string asset;  // the course's content
    bool isTieBreakerHole = false;

    friend bool operator==(const CourseHoleInfo&, const CourseHoleInfo&) = default;
    std::string toString() const {  // for logs; tee and pin count from 1 there
        return "[" + courseId + "-h" + std::to_string(hole) + "-t" + std::to_string(int(tee) + 1) + "-pin" +
               std::to_string(int(pin) + 1) + "-par" + std::to_string(par) + "]";
    }
};

}
