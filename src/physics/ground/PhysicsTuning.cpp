#include "physics/ground/PhysicsTuning.h"

#include <algorithm>
#include <stdexcept>

#include "engine/text/PlainText.h"

namespace Game {

PhysicsTuning::PhysicsTuning(const PhysicsTuningData& data) {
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
    name = name.substr(0, name.find(" (Instance)"));
    for (auto& [type, tuning] : terrainTuningsByType)
        if (isSameWord(enumText(type), name)) return tuning.second;
    return defaultTerrain();
}

}
