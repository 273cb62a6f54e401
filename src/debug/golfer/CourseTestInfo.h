#pragma once
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"
#include "physics/ground/Wind.h"

namespace Game {

// The wind of a test.
class WindParameters {
public:
    virtual ~WindParameters() = default;
    virtual Wind getWind() = 0;
    virtual std::string ToString() const = 0;
    virtual Json written() const = 0;  // does not name the kind: `read` knows it by its members

    static std::shared_ptr<WindParameters> read(const Json& json);  // Throws JsonError
};

class FixedWindParameters : public WindParameters {
public:
    FixedWindParameters() = default;
    explicit FixedWindParameters(const Wind& wind) : wind(wind) {}

    Wind getWind() override { return wind; }
    std::string ToString() const override { return "(fixed wind=" + wind.ToString() + ")"; }
    Json written() const override { return toJson(*this); }
    static void describe(auto& f) { f("wind", &FixedWindParameters::wind); }

protected:
    Wind wind;
};

class NoWindParameters final : public FixedWindParameters {};

// Gives a new random wind each time, unless it is locked.
class RandomWindParameters final : public WindParameters {
public:
    RandomWindParameters() = default;
    RandomWindParameters(float minWind, float maxWind, bool isLocked);

    Wind getWind() override;
    std::string ToString() const override;
    Json written() const override { return toJson(*this); }
    void afterRead() { setNewWind(); }
    static void describe(Fields<RandomWindParameters>& f);

private:
    void setNewWind();

    bool isLocked = false;
    float minWind = 0, maxWind = 0;
    Wind wind;
};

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
