/*
 * Holds the numbers that shape a shot: the club gives the launch, the swing type modifies it, and
 * the terrain sets how the ball lies, bounces, skids and rolls. These are plain records without
 * any calculation. Each entry carries the enum value it applies to, and PhysicsTuningData collects
 * the entries in three separate lists.
 */
#pragma once
#include "models/GameDataVocabulary.h"

// The server's settings for how balls behave. The simulation makes its own tables from them.
namespace Game {

// Full is the zero value, so a new SwingTypeInfo describes a full swing until its type is set.
enum class SwingType { Full, Putt };
// Tee is the zero value and thus the type of a new TerrainInfo. Beside the ground of a course, the
// list has obstacles and the parts of the hole, which need bounce values too.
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
    // A constant of the code, the same for all clubs, and not among the described fields. It is in
    // percent, so 50 means half.
    static constexpr float overPowerNeedleSpeedPercent = 50;
    std::string id;
    // Belongs to the key: a club type has different numbers at different levels, so clubType alone
    // does not identify an entry.
    int setLevel = 0;
    ClubType clubType{};
    // All numbers start at 0, so a new entry gives the ball no speed until it is filled.
    float initialSpeed = 0, launchAngle = 0, sideSpin = 0, backSpinDecay = 0, backSpinMin = 0, backSpinMax = 0,
          backSpinMinPower = 0, backSpinMaxPower = 0, speedPitch = 0, pitchAngle = 0, needleSpeed = 0;
    static void describe(auto& f) {
        f("id", &ClubInfo::id), f("setLevel", &ClubInfo::setLevel), f("clubType", &ClubInfo::clubType),
            f("initialSpeed", &ClubInfo::initialSpeed), f("launchAngle", &ClubInfo::launchAngle),
            f("sideSpin", &ClubInfo::sideSpin), f("backSpinDecay", &ClubInfo::backSpinDecay),
            f("backSpinMin", &ClubInfo::backSpinMin), f("backSpinMax", &ClubInfo::backSpinMax),
            f("backSpinMinPower", &ClubInfo::backSpinMinPower), f("backSpinMaxPower", &ClubInfo::backSpinMaxPower),
            f("speedPitch", &ClubInfo::speedPitch), f("pitchAngle", &ClubInfo::pitchAngle),
            f("needleSpeed", &ClubInfo::needleSpeed);
    }
};

struct SwingTypeInfo {
    SwingType swingType{};
    // Start at 1, the neutral value of a factor, unlike the lie modifiers of TerrainInfo, which
    // start at 0.
    float angleMod = 1, spinMod = 1;
    static void describe(auto& f) {
        f("swingType", &SwingTypeInfo::swingType), f("angleMod", &SwingTypeInfo::angleMod),
            f("spinMod", &SwingTypeInfo::spinMod);
    }
};

struct TerrainInfo {
    TerrainType terrainType{};
    float lieSpeedMod = 0, lieAngleMod = 0, lieSpinMod = 0;
    float bounceCor1 = 0, bounceCor2 = 0, mush = 0, bounceSpinDecay1 = 0,
          bounceSpinDecay2 = 0;  // for the first bounce, and for later ones
    // The friction values without a number stand beside the numbered pairs as fields of their own;
    // setting one does not set the others.
    float skidDecay = 0, rollFriction = 0, rollFriction1 = 0, rollFriction2 = 0, slideFriction1 = 0, slideFriction2 = 0;
    // Separate values for putts and chips. They start at 0 and do not take over the general values
    // by themselves.
    float skidDecayPutt = 0, rollFrictionPutt = 0, skidDecayChip = 0, rollFrictionChip = 0, mushChip = 0;
    static void describe(auto& f) {
        f("terrainType", &TerrainInfo::terrainType), f("lieSpeedMod", &TerrainInfo::lieSpeedMod),
            f("lieAngleMod", &TerrainInfo::lieAngleMod), f("lieSpinMod", &TerrainInfo::lieSpinMod),
            f("bounceCor1", &TerrainInfo::bounceCor1), f("bounceCor2", &TerrainInfo::bounceCor2),
            f("mush", &TerrainInfo::mush), f("bounceSpinDecay1", &TerrainInfo::bounceSpinDecay1),
            f("bounceSpinDecay2", &TerrainInfo::bounceSpinDecay2), f("skidDecay", &TerrainInfo::skidDecay),
            f("rollFriction", &TerrainInfo::rollFriction), f("rollFriction1", &TerrainInfo::rollFriction1),
            f("rollFriction2", &TerrainInfo::rollFriction2), f("slideFriction1", &TerrainInfo::slideFriction1),
            f("slideFriction2", &TerrainInfo::slideFriction2), f("skidDecayPutt", &TerrainInfo::skidDecayPutt),
            f("rollFrictionPutt", &TerrainInfo::rollFrictionPutt), f("skidDecayChip", &TerrainInfo::skidDecayChip),
            f("rollFrictionChip", &TerrainInfo::rollFrictionChip), f("mushChip", &TerrainInfo::mushChip);
    }
};

// The lists are vectors and not maps, so the type itself does not ensure that a terrain or a club
// level occurs only once. A reader has to search by the enum value in the entry.
struct PhysicsTuningData {
    std::vector<ClubInfo> clubTunings;
    std::vector<TerrainInfo> terrainTunings;
    std::vector<SwingTypeInfo> swingTypeTunings;
    static void describe(auto& f) {
        f("clubTunings", &PhysicsTuningData::clubTunings), f("terrainTunings", &PhysicsTuningData::terrainTunings);
        f("swingTypeTunings", &PhysicsTuningData::swingTypeTunings);
    }
};

}
