#pragma once
#include "engine/describe/Json.h"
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

}
