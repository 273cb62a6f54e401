/*
 * Names the fields of the physics settings, so that generic code can go through them by name and
 * member. PhysicsTuningData is the root: it has a list each of clubs, terrains and swing types,
 * whose entries are described by their own functions.
 */
#include "models/PhysicsTuningData.h"

#include "engine/describe/Fields.h"

namespace Game {

void ClubInfo::describe(Fields<ClubInfo>& f) {
    // These three tell which club and level the numbers below belong to.
    f("id", &ClubInfo::id), f("setLevel", &ClubInfo::setLevel), f("clubType", &ClubInfo::clubType);
    f("initialSpeed", &ClubInfo::initialSpeed), f("launchAngle", &ClubInfo::launchAngle),
        f("sideSpin", &ClubInfo::sideSpin);
    f("backSpinDecay", &ClubInfo::backSpinDecay), f("backSpinMin", &ClubInfo::backSpinMin),
        f("backSpinMax", &ClubInfo::backSpinMax);
    f("backSpinMinPower", &ClubInfo::backSpinMinPower), f("backSpinMaxPower", &ClubInfo::backSpinMaxPower);
    f("speedPitch", &ClubInfo::speedPitch), f("pitchAngle", &ClubInfo::pitchAngle),
        f("needleSpeed", &ClubInfo::needleSpeed);
}

void SwingTypeInfo::describe(Fields<SwingTypeInfo>& f) {
    // The text and the member must name the same thing: with two floats swapped, the code would
    // still compile and mix up angle and spin.
    f("swingType", &SwingTypeInfo::swingType), f("angleMod", &SwingTypeInfo::angleMod),
        f("spinMod", &SwingTypeInfo::spinMod);
}

void TerrainInfo::describe(Fields<TerrainInfo>& f) {
    f("terrainType", &TerrainInfo::terrainType);
    // How the ball's lie changes a shot; the groups below are about bouncing, then skidding,
    // rolling and sliding.
    f("lieSpeedMod", &TerrainInfo::lieSpeedMod), f("lieAngleMod", &TerrainInfo::lieAngleMod),
        f("lieSpinMod", &TerrainInfo::lieSpinMod);
    f("bounceCor1", &TerrainInfo::bounceCor1), f("bounceCor2", &TerrainInfo::bounceCor2), f("mush", &TerrainInfo::mush);
    f("bounceSpinDecay1", &TerrainInfo::bounceSpinDecay1), f("bounceSpinDecay2", &TerrainInfo::bounceSpinDecay2);
    f("skidDecay", &TerrainInfo::skidDecay), f("rollFriction", &TerrainInfo::rollFriction);
    f("rollFriction1", &TerrainInfo::rollFriction1), f("rollFriction2", &TerrainInfo::rollFriction2);
    f("slideFriction1", &TerrainInfo::slideFriction1), f("slideFriction2", &TerrainInfo::slideFriction2);
    // Putts and chips have their own skid and roll values beside the general ones; only chips also
    // have their own mush.
    f("skidDecayPutt", &TerrainInfo::skidDecayPutt), f("rollFrictionPutt", &TerrainInfo::rollFrictionPutt);
    f("skidDecayChip", &TerrainInfo::skidDecayChip), f("rollFrictionChip", &TerrainInfo::rollFrictionChip),
        f("mushChip", &TerrainInfo::mushChip);
}

// Adding a kind of tuning takes a vector in the class and an entry here.
void PhysicsTuningData::describe(Fields<PhysicsTuningData>& f) {
    f("clubTunings", &PhysicsTuningData::clubTunings), f("terrainTunings", &PhysicsTuningData::terrainTunings);
    f("swingTypeTunings", &PhysicsTuningData::swingTypeTunings);
}

}
