#pragma once
#include <map>
#include <memory>
#include <string_view>

#include "models/PhysicsTuningData.h"
#include "physics/ground/TerrainParameters.h"

namespace Game {

// The physics tuning of the game data by terrain, swing and material. Never changes once made: any thread may ask.
class PhysicsTuning {
public:
    // Throws std::invalid_argument when a terrain or swing type comes twice.
    explicit PhysicsTuning(const PhysicsTuningData& data);

    // Throw std::out_of_range for a type without tuning.
    const SwingTypeInfo& getSwingTypeInfo(SwingType swingType) const { return swingTuningsByType.at(swingType); }
    const TerrainInfo& getTerrainInfo(TerrainType terrainType) const {
        return terrainTuningsByType.at(terrainType).first;
    }

    // By the whole name, whatever its letter case; " (Instance)" at its end does not count. A name with more words, or
    // one without tuning, gets the default ground, although the first word may well name a terrain type.
    const TerrainParameters& getTerrainFromMaterial(std::string_view materialName) const;
    static const TerrainParameters& defaultTerrain();

private:
    std::map<TerrainType, std::pair<TerrainInfo, TerrainParameters>> terrainTuningsByType;
    std::map<SwingType, SwingTypeInfo> swingTuningsByType;
};

}
