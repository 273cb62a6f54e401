#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/describe/Fields.h"
#include "models/PhysicsTuningData.h"

namespace Game {

// How the ball bounces, slides and rolls on one kind of ground, and how it leaves a lie there.
struct TerrainParameters {
    std::string terrainname;   // of the terrain type
    float bounceCor1 = 0.2f;   // restitution of the first bounce; the ball's own factor comes on top
    float bounceCor2 = 0.03f;  // of later ones
    float mush = 0.33f;        // how far soft ground turns a hard bounce back towards where it came from
    // Part of the spin that the first and later bounces take.
    float bounceSpinDecay1 = 0.1f, bounceSpinDecay2 = 0.02f;
    float skidDecay = 2;                           // friction while sliding
    float slideFriction1 = 0, slideFriction2 = 0;  // what comes with the speed and its square; in the cup only
    float rollFriction = 1.3f;                     // friction while rolling
    float rollFriction1 = 0, rollFriction2 = 0;
    float skidDecayPutt = 2, rollFrictionPutt = 1.3f;
    float skidDecayChip = 2, rollFrictionChip = 1.3f, mushChip = 0.5f;
    float lieSpeedMod = 1, lieAngleMod = 1, lieSpinMod = 1;  // scale the launch of a ball that lies here

    TerrainParameters() = default;
    explicit TerrainParameters(const TerrainInfo& info) { CopyFrom(info); }
    // A value for putts or chips that is 0 stands for the general one.
    void CopyFrom(const TerrainInfo& info);
    bool isEquals(const TerrainParameters& other) const;

    static void describe(auto& f) {
        f("terrainname", &TerrainParameters::terrainname);
        f("bounceCor1", &TerrainParameters::bounceCor1);
        f("bounceCor2", &TerrainParameters::bounceCor2);
        f("mush", &TerrainParameters::mush);
        f("bounceSpinDecay1", &TerrainParameters::bounceSpinDecay1);
        f("bounceSpinDecay2", &TerrainParameters::bounceSpinDecay2);
        f("skidDecay", &TerrainParameters::skidDecay);
        f("slideFriction1", &TerrainParameters::slideFriction1);
        f("slideFriction2", &TerrainParameters::slideFriction2);
        f("rollFriction", &TerrainParameters::rollFriction);
        f("rollFriction1", &TerrainParameters::rollFriction1);
        f("rollFriction2", &TerrainParameters::rollFriction2);
        f("skidDecayPutt", &TerrainParameters::skidDecayPutt);
        f("rollFrictionPutt", &TerrainParameters::rollFrictionPutt);
        f("skidDecayChip", &TerrainParameters::skidDecayChip);
        f("rollFrictionChip", &TerrainParameters::rollFrictionChip);
        f("mushChip", &TerrainParameters::mushChip);
        f("lieSpeedMod", &TerrainParameters::lieSpeedMod);
        f("lieAngleMod", &TerrainParameters::lieAngleMod);
        f("lieSpinMod", &TerrainParameters::lieSpinMod);
    }
};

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
