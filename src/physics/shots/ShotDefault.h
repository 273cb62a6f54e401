#pragma once
#include "models/PhysicsTuningData.h"
#include "physics/shots/ShotSetupDataModel.h"

namespace Game {

// An upright plane of the course: where a point lies to a line of play.
struct ShotPlane {
    Vec3 normal;
    float offset = 0;

    static ShotPlane through(const Vec3& point, const Vec3& normal) { return {normal, -glm::dot(normal, point)}; }
    float distance(const Vec3& point) const { return glm::dot(normal, point) + offset; }
    bool getSide(const Vec3& point) const { return distance(point) > 0; }
};

// A golfer's shot: the launch comes from club, swing, lie and player. A curl turns the launch away from the line of
// play and adds the side spin that brings the ball back onto it.
struct ShotDefault : ShotImpulseSpinBase {
    static constexpr int MAXITER = 10, MAX_Z_ITER = 5;
    static constexpr float MIN_SHOT_ELEVATION_ANGLE_BEFORE_SUPPLEMENTING = 5;  // degrees

    Vec3 dir;                // horizontal, length 1; the only member that travels
    Vec3 sourceToTargetDir;  // as given: may slope
    Vec3 pathLine;           // none unless made from source and target
    Vec3 Source, Target;

    ShotDefault() = default;
    explicit ShotDefault(const Vec3& dir) { updateDir(dir); }
    ShotDefault(const Vec3& source, const Vec3& target);

    const Vec3& GetDirection() const { return dir; }
    const Vec3& GetActualDirection() const { return sourceToTargetDir; }
    void updateDir(const Vec3& newDir);

    Vec3 getImpulse(const ShotSetupDataModel& model) const override;
    Vec3 getSpin(const ShotSetupDataModel& model) const override { return getSpin(model, *this, 0, 0); }
    ShotImpulseSpin getImpulseAndSpin(const ShotSetupDataModel& model) const override;

    // A power or draw/fade of 0 stands for the player's.
    static Vec3 getImpulse(const ShotSetupDataModel& model, const ShotDefault& shot, float extraClubSpeed,
                           bool ignorePushPullAndCurl, float power, float pushPullAndCurl);
    static Vec3 getSpin(const ShotSetupDataModel& model, const ShotDefault& shot, float extraDrawFade, float power);
    static float getBaseSpin(const ShotSetupDataModel& model, float playerPower);
    static float getMaxSideSpinPct(const ShotSetupDataModel& model);
    static float clampSideSpinPct(const ShotSetupDataModel& model, float pct);
    // Degrees added for a target more than 5 degrees uphill, and for a soft swing of a lofted club.
    static float getAccessoryAngle(const ShotDefault& shot, ClubType clubType);
    static float getAccessoryAngleBasedOnPower(float power, ClubType clubType);

    // The upright plane along the line of play, and the one across it through a point: its side lies short of the
    // point.
    ShotPlane getTerrainPathPlane() const { return ShotPlane::through(Target, normalized(glm::cross(up, pathLine))); }
    ShotPlane getTerrainTargetPlane(const Vec3& target) const;
    static bool isCloseToPlane(const ShotPlane& plane, const Vec3& position, float tolerance);

    float getDrawFadeRequiredForCurl(const ShotSetupDataModel& model, const ShotPlane& terrainPathPlane,
                                     const ShotPlane& terrainTargetPlane, float& extraClubSpeed) const;
    float guessExtraClubSpeed(const ShotPlane& terrainTargetPlane, const Vec3& curlFirstBouncePosition,
                              float clubSpeed) const;
    static float getMaxExtraClubSpeedForCurl(float clubSpeed);
    float getExtraClubSpeedRequiredForCurl(const ShotSetupDataModel& model, const ShotPlane& terrainTargetPlane,
                                           float drawFade) const;

    static void describe(auto& f) { f("dir", &ShotDefault::dir); }
};

// Leaves with 0.6 of the speed.
struct ShotDefaultSlower final : ShotDefault {
    using ShotDefault::ShotDefault;
    Vec3 getImpulse(const ShotSetupDataModel& model) const override { return 0.6f * ShotDefault::getImpulse(model); }
};

}
