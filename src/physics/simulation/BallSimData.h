#pragma once
#include "engine/math/Vector.h"

namespace Game {

using namespace engine;

enum class BallSimState { Launching, Flying, Bouncing, Rolling, InTheCup, Stopped };

// Why a simulation ended.
enum class BallSimStop {
    None,  // still running, or stopped by water
    Natural,
    NaturalRoll,
    NaturalBounce,  // the first bounce was all that was asked for
    NaturalInCup,
    NoTerrainInCup,
    NoTerrainRoll,
    NoTerrainBounce,
    BelowNeg50,
    Over20Seconds,
    Over30Seconds,
    ForcedInCup,
    FellThroughWorld,
};

enum class BallSimType {
    Full,    // a whole shot
    Bounce,  // up to the first bounce
    Putt,    // starts on the ground
};

enum class BallSimResolution { Full, Half, Quarter };

// How far a call of advance goes.
enum class SimSpeed {
    Step,      // as the debug tools ask
    Blocking,  // to the end
    FlatOut,   // to the end, or until the time given has been used up
    RealTime,  // as far as the game's time has moved on
};

// The ball after a step. Feet, seconds; the centre of the ball.
struct BallSimData {
    BallSimState state = BallSimState::Launching;
    bool isSettled = false;  // no more steps
    bool isSunk = false;
    bool foliage = false;  // inside leaves
    Vec3 position, velocity;
    Vec3 velroll;  // of the ball's surface where it touches the ground, from its spin
    int bounceCount = 0;
    float elapsed = 0;  // at the end of the last advance; during one, ask the simulation
    Vec3 spin;

    BallSimData() = default;
    BallSimData(BallSimState state, bool settled, const Vec3& pos, const Vec3& vel, const Vec3& spin)
        : state(state), isSettled(settled), position(pos), velocity(vel), spin(spin) {}

    // Takes over all but isSunk and bounceCount.
    void copy(const BallSimData& other) {
        bool wasSunk = isSunk;
        int bounces = bounceCount;
        *this = other;
        isSunk = wasSunk, bounceCount = bounces;
    }
};

// What a caller chooses when it starts a simulation.
struct BallSimConfig {
    float step = 0;  // seconds; a simulation with 0 never gets anywhere
    SimSpeed speed = SimSpeed::Step;
    BallSimType type = BallSimType::Full;
    BallSimResolution resolution = BallSimResolution::Full;
    Vec3 gravity;
    float radius = 0;  // of the sweeps, feet
    bool useWind = true;
    bool ignoreOpenCup = false;  // the lid over the cup is solid; whether the ball would have dropped is worked out
    bool ignoreFlag = false;
    // The manager may end the simulation on these.
    bool stopOnFallThroughWorld = false, stopOnTimeExceeded = false;
    bool assistAim = false;  // a little pull to the hole on the green
    bool recordInternally = false;
    bool virtualTerrain = false;  // flat ground at virtualHeight instead of the course
    float virtualHeight = 0;

    static BallSimConfig createDefault();
    // Takes over all but assistAim.
    void copy(const BallSimConfig& other) {
        bool assists = assistAim;
        *this = other;
        assistAim = assists;
    }
};

}
