#pragma once
#include "debug/golfer/WindParameters.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// A test that picks new random values each time it begins, unless it is locked.
struct ILockableTest {
    bool isLocked = false;
};

// The place where a test is played, and its wind.
class CourseTestInfo : public ILockableTest {
public:
    CourseTestInfo() = default;
    CourseTestInfo(std::string course, std::string asset, int hole, PinType requestedPinType,
                   DisplayTeeType requestedTeeType, int par, std::shared_ptr<WindParameters> windParameters,
                   bool isLocked = false);

    std::string course, asset;  // if `asset` is empty, the game data knows it
    int hole = 0, par = 0;
    PinType requestedPinType{};
    DisplayTeeType requestedTeeType{};
    std::shared_ptr<WindParameters> windParameters;  // or none

    PinType pinType() const { return currentPin; }  // the pin in use; never "random"
    TeeType teeType() const { return currentTee; }
    void setNewPinType();
    void setNewTeeType();
    void handleInit();
    std::string ToString() const;

    void afterRead() { setNewPinType(), setNewTeeType(); }
    static void describe(Fields<CourseTestInfo>& f);

private:
    std::optional<Json> writtenWind() const;
    void readWind(std::optional<Json> json) { windParameters = json ? WindParameters::read(*json) : nullptr; }

    PinType currentPin{};
    TeeType currentTee{};
};

}
