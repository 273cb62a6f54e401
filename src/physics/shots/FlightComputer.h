#pragma once
#include <memory>
#include <stop_token>
#include <utility>

#include "engine/async/Promise.h"
#include "physics/shots/ShotSetupDataModel.h"

namespace Game {

struct ShotDefault;

// The air's part in a shot, and quick estimates of where a shot comes down: no wind, no obstacles. Feet and seconds.
class FlightComputer {
public:
    static constexpr int SKIP_STEPS = 4;  // steps taken at once when a caller passes 0
    static constexpr float MIN_POWER = 0.025f, MAX_POWER = 1.75f;
    static constexpr float POWER_NORMALIZER = 0.05f;  // estimated powers come divided by it

    // The settings for estimates: those of the simulation that this thread made last.
    struct Settings {
        float step = 0.02f;
        Vec3 gravity{0, -32.174f, 0};
    };
    static Settings& shared();

    // Feet per second, each second.
    static Vec3 getDragVelocity(const Vec3& velocity, const Vec3& spin, const FlightParameters& parameters);
    static Vec3 getLiftVelocity(const Vec3& velocity, const Vec3& spin, const ShotSetupDataModel& model);
    struct Air {
        Vec3 drag, lift;
    };
    static Air getAir(const Vec3& velocity, const Vec3& spin, const ShotSetupDataModel& model);  // both at once

    // Where the shot first falls through the level of its target. A power or draw/fade of 0 stands for the player's.
    static Vec3 getEstimatedFirstBouncePosition(const ShotSetupDataModel& model, const ShotDefault& shot,
                                                float drawFade, float extraClubSpeed, bool ignorePushPullAndCurl,
                                                float power, int skipSteps);

    static std::pair<float, float> getPowerRange() { return {MIN_POWER, MAX_POWER}; }
    // The power that reaches the point, or the end of the range that comes nearest, divided by POWER_NORMALIZER.
    // Throws Cancelled once the token asks for it.
    static float getEstimatedPowerToReachAimer(const ShotSetupDataModel& model, const Vec3& ballPosition,
                                               const Vec3& aimerPosition, int skipSteps, int maxIter,
                                               std::stop_token token);
    // The same on another thread, with a copy of the set-up: it may change meanwhile. Once cancelled the promise is
    // rejected, or never settles if the work had not begun.
    static Promise<float> runEstimatedPowerToReachAimerTask(const ShotSetupDataModel& model, const Vec3& ballPosition,
                                                            const Vec3& aimerPosition, std::stop_token token);

    struct Cancelled : std::exception {
        const char* what() const noexcept override { return "the estimate was cancelled"; }
    };
};

}
