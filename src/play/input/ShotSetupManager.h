#pragma once
#include <functional>
#include <stop_token>

#include "core/services/SceneBehaviourSingleton.h"
#include "play/input/Golfer.h"

namespace Game {

// Prepares a golfer's next shot: ball, first aim, club and swing. It keeps nothing itself; everything is written to the
// golfer's `shotSetupData`. Distances are in feet. Clubs that the player does not own are never used.
class ShotSetupManager : public SceneBehaviourSingleton<ShotSetupManager> {
public:
    enum class RELOCATION_REASON { NONE, NON_PLAYABLE_REGION, OBSTACLE_AVOIDANCE };

    // Begins a turn. Ask for the relocation check if the golfer has played on this hole before. Only the computer
    // golfer keeps the aim out of hazards.
    void setupInitialShot(Golfer& golfer, const Vec3& startPosition, bool runRelocationCheckOnStart,
                          bool dontAllowInvalidAiming);
    // Puts the ball back to where the last shot was played from, if it ended where play cannot go on.
    RELOCATION_REASON relocateBallIfNeeded(Ball& ball);
    void updateAimClubSwing(Golfer& golfer, bool dontAllowInvalidAiming);
    // Only the place on the map is right: the caller puts it on the ground. Zero on a hole without a route.
    Vec3 findInitialAimerPosition(const Golfer& golfer, bool dontAllowInvalidAiming) const;

    void autoSelectClubAndSwingType(Golfer& golfer, bool lockClub, bool lockSwing);
    void recommendClubSwing(const Golfer& golfer, const Vec3& target, TerrainType terrainBall, float loft, float draw,
                            bool lockClub, bool lockSwing, ClubType curClub, SwingType curSwing, ClubType& outClub,
                            SwingType& outSwing) const;
    void selectClubAndSwingType(Golfer& golfer, const Club& club);
    void onSelectingClubAndSwingType(Golfer& golfer, ClubType recClub, SwingType recSwing);
    // If the bag has no club of that type, the present one stays.
    void handleClubChange(Golfer& golfer, ClubType clubType);
    void handleSwingTypeChange(Golfer& golfer, SwingType swingType);
    void handleAimingArcUpdated(Golfer& golfer, const ShotSetupDataModel& setup);  // power, push, draw and loft

    // Works out the power that carries the ball to the aim, on another thread. The callback never comes once this is
    // cancelled. `computePowerNow` returns the power at once, and takes 0.2 ms.
    using PowerFound = std::function<void(const std::shared_ptr<ShotSetupDataModel>&, float power)>;
    void computePowerAndRenderPreviewLine(std::shared_ptr<ShotSetupDataModel> setup, const Vec3& ballPosition,
                                          std::stop_token cancel, PowerFound found);
    static float computePowerNow(const ShotSetupDataModel& setup, const Vec3& ballPosition);

    // The clubs that may be played from that terrain, the shortest first.
    static std::vector<std::shared_ptr<Club>> clubsByCarry(const Golfer& golfer, TerrainType terrain);
    static float getMaxClubDistanceForTerrainUnderBall(const Golfer& golfer, TerrainType terrainUnderBall);
    static int getHoleBackOffDistanceForClubType(ClubType clubType);
    static float getInitialPutterPower(const Vec3& source, const Vec3& target);  // 0.05 to 1
    static float getInitialPutterPowerUnclamped(const Vec3& source, const Vec3& target);
};

}
