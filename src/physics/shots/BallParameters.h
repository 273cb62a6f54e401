#pragma once
#include <memory>
#include <string>

#include "engine/describe/Fields.h"
#include "models/PhysicsTuningData.h"

namespace Game {

// The ball's body and how lively it is. A copy shares the table of bounce multipliers until it gets one of its own.
struct BallParameters {
    using TerrainMultipliers = OrderedMap<TerrainType, float>;
    static constexpr float DEFAULT_COR_MULT = 1;

    float mass = 0.003f;
    float radius = 0.1f;  // feet
    std::string ballId;

    TerrainMultipliers& terrainBounceCORMult() const { return *bounceMult; }
    float getBounceMult(TerrainType terrain) const;
    void updateBallConfig(std::string newBallId, TerrainMultipliers terrainBounceCORMult);
    float momentOfInertia() const { return 0.4f * mass * radius * radius; }
    float massLessMoment() const { return 0.4f * radius * radius; }
    bool isEquals(const BallParameters& other) const;  // whatever the multipliers

    static void describe(Fields<BallParameters>& f);

private:
    TerrainMultipliers readMultipliers() const { return *bounceMult; }
    void addMultipliers(TerrainMultipliers read);

    std::shared_ptr<TerrainMultipliers> bounceMult = std::make_shared<TerrainMultipliers>();
};

}
