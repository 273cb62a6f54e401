/*
 * Looks up, replaces and merges the ball's bounce multipliers, which sit in a table that copies of
 * the ball may share.
 */
#include "physics/shots/BallParameters.h"

#include "physics/ground/Tolerance.h"

namespace Game {

// A terrain that is not in the table gets 1, which leaves the bounce as it is.
float BallParameters::getBounceMult(TerrainType terrain) const {
    const float* found = bounceMult->get(terrain);
    return found ? *found : DEFAULT_COR_MULT;
}

// Makes a new table instead of writing into the old one, so copies that share the old one keep
// their values.
void BallParameters::updateBallConfig(std::string newBallId, TerrainMultipliers multipliers) {
    ballId = std::move(newBallId);
    bounceMult = std::make_shared<TerrainMultipliers>(std::move(multipliers));
}

bool BallParameters::isEquals(const BallParameters& other) const {
    return areNear(*this, other, &BallParameters::mass, &BallParameters::radius) && ballId == other.ballId;
}

// Writes into the shared table: entries for other terrains stay, and copies see the change.
void BallParameters::addMultipliers(TerrainMultipliers read) {
    for (auto& [terrain, multiplier] : read) (*bounceMult)[terrain] = multiplier;
}

void BallParameters::describe(Fields<BallParameters>& f) {
    f("mass", &BallParameters::mass);
    f("radius", &BallParameters::radius);
    f("ballId", &BallParameters::ballId);
    f.property("terrainBounceCORMult", &BallParameters::readMultipliers, &BallParameters::addMultipliers);
}

}
