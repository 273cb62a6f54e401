/*
 * Turns loaded tuning data into tables by terrain type and by swing type, and finds the terrain
 * that belongs to a material's name. The constructor fills both tables; each terrain entry keeps
 * the loaded info beside the parameters made from it, and lookups return the latter.
 */
#include "physics/ground/PhysicsTuning.h"

#include <algorithm>
#include <stdexcept>

#include "engine/text/PlainText.h"
#include "physics/ground/Tolerance.h"

namespace Game {

void TerrainParameters::CopyFrom(const TerrainInfo& info) {
    terrainname = enumText(info.terrainType);
    bounceCor1 = info.bounceCor1;
    bounceCor2 = info.bounceCor2;
    mush = info.mush;
    bounceSpinDecay1 = info.bounceSpinDecay1;
    bounceSpinDecay2 = info.bounceSpinDecay2;
    skidDecay = info.skidDecay;
    slideFriction1 = info.slideFriction1;
    slideFriction2 = info.slideFriction2;
    rollFriction = info.rollFriction;
    rollFriction1 = info.rollFriction1;
    rollFriction2 = info.rollFriction2;
    // From here to mushChip, zero means "not set" and the general value is taken: skidDecay 0.5
    // with skidDecayPutt 0 gives 0.5 for putts.
    skidDecayPutt = isZero(info.skidDecayPutt) ? info.skidDecay : info.skidDecayPutt;
    rollFrictionPutt = isZero(info.rollFrictionPutt) ? info.rollFriction : info.rollFrictionPutt;
    skidDecayChip = isZero(info.skidDecayChip) ? info.skidDecay : info.skidDecayChip;
    rollFrictionChip = isZero(info.rollFrictionChip) ? info.rollFriction : info.rollFrictionChip;
    mushChip = isZero(info.mushChip) ? info.mush : info.mushChip;
    lieSpeedMod = info.lieSpeedMod;
    lieAngleMod = info.lieAngleMod;
    lieSpinMod = info.lieSpinMod;
}

bool TerrainParameters::isEquals(const TerrainParameters& other) const {
    using P = TerrainParameters;
    // The name must match exactly, the numbers only nearly. A new parameter has to be added to
    // this list, or a difference in it goes unnoticed.
    return terrainname == other.terrainname &&
           areNear(*this, other, &P::bounceCor1, &P::bounceCor2, &P::mush, &P::bounceSpinDecay1, &P::bounceSpinDecay2,
                   &P::skidDecay, &P::slideFriction1, &P::slideFriction2, &P::rollFriction, &P::rollFriction1,
                   &P::rollFriction2, &P::skidDecayPutt, &P::rollFrictionPutt, &P::skidDecayChip, &P::rollFrictionChip,
                   &P::mushChip, &P::lieSpeedMod, &P::lieAngleMod, &P::lieSpinMod);
}

PhysicsTuning::PhysicsTuning(const PhysicsTuningData& data) {
    // try_emplace keeps the first entry and reports the second, so a duplicate stops construction
    // instead of being dropped silently.
    for (auto& info : data.terrainTunings)
        if (!terrainTuningsByType.try_emplace(info.terrainType, info, TerrainParameters(info)).second)
            throw std::invalid_argument("two tunings for terrain " + std::string(enumText(info.terrainType)));
    for (auto& info : data.swingTypeTunings)
        if (!swingTuningsByType.try_emplace(info.swingType, info).second)
            throw std::invalid_argument("two tunings for swing " + std::string(enumText(info.swingType)));
}

const TerrainParameters& PhysicsTuning::defaultTerrain() {
    static const TerrainParameters terrain;
    return terrain;
}

const TerrainParameters& PhysicsTuning::getTerrainFromMaterial(std::string_view name) const {
    // "Tee (Instance)" becomes "Tee"; a name without the suffix stays whole. Unlike
    // GolfPhysicsUtils::GetTerrainType, everything left is compared, not just the first word.
    name = name.substr(0, name.find(" (Instance)"));
    for (auto& [type, tuning] : terrainTuningsByType)
        if (isSameWord(enumText(type), name)) return tuning.second;
    return defaultTerrain();
}

}
