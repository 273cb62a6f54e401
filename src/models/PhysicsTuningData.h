#pragma once
#include "models/GameDataVocabulary.h"

// The server's settings for how balls behave. The simulation makes its own tables from them.
namespace Game {

enum class SwingType { Full, Putt };
enum class TerrainType {
    Tee,
    TeeLynx,
    Fairway,
    FairwayLynx,
    Fringe,
    RoughShallow,
    RoughDeep,
    Green,
    GreenLynx,
    Sand,
    Water,
    Concrete,
    Gravel,
    Mulch,
    Bunker,
    Trunk,
    Foliage,
    CupSide,
    CupBottom,
    FlagPin,
    MGGreen,
    MGWall,
    MGWallBouncy,
    MGBumper,
};

// The physics of a club type at a given level.
struct ClubInfo {
    static constexpr float overPowerNeedleSpeedPercent = 50;
    std::string id;
    int setLevel = 0;
    ClubType clubType{};
    float initialSpeed = 0, launchAngle = 0, sideSpin = 0, backSpinDecay = 0, backSpinMin = 0, backSpinMax = 0,
          backSpinMinPower = 0, backSpinMaxPower = 0, speedPitch = 0, pitchAngle = 0, needleSpeed = 0;
    static void describe(Fields<ClubInfo>& f);
};

struct SwingTypeInfo {
    SwingType swingType{};
    float angleMod = 0, spinMod = 0;
    static void describe(Fields<SwingTypeInfo>& f);
};

struct TerrainInfo {
    TerrainType terrainType{};
    float lieSpeedMod = 0, lieAngleMod = 0, lieSpinMod = 0;
    float bounceCor1 = 0, bounceCor2 = 0, mush = 0, bounceSpinDecay1 = 0,
          bounceSpinDecay2 = 0;  // for the first bounce, and for later ones
    float skidDecay = 0, rollFriction = 0, rollFriction1 = 0, rollFriction2 = 0, slideFriction1 = 0, slideFriction2 = 0;
    float skidDecayPutt = 0, rollFrictionPutt = 0, skidDecayChip = 0, rollFrictionChip = 0, mushChip = 0;
    static void describe(Fields<TerrainInfo>& f);
};

struct PhysicsTuningData {
    std::vector<ClubInfo> clubTunings;
    std::vector<TerrainInfo> terrainTunings;
    std::vector<SwingTypeInfo> swingTypeTunings;
    static void describe(Fields<PhysicsTuningData>& f);
};

}
