/*
 * A plain record without logic, which keeps the settings of a simulated shot beside its results.
 * Whoever uses it has to keep the chosen types and their details in step, since nothing here links
 * them.
 */
#pragma once
#include "models/PhysicsTuningData.h"

namespace Game {

// The values that are tried out in the physics tuner, and the result of the last shot.
struct PhysicsTunerBallSimData {
    float playbackspeed = 1;
    float playerPowerSliderValue = 20, playerDrawFadeSliderValue = 0, playerPushPullSliderValue = 0,
          playerCurlSliderValue = 0, playerLoftModSliderValue = 0, playerSpinSliderValue = 1;
    float flightSpinExponent = 0, flightDragScale = 100, flightDragSquareFactor = 0, flightBallLiftFactor = 0,
          flightLiftAngleMod = 0, flightSpinMultiplier = 0;
    float windStrength = 0, windMult = 0.5f;
    float bounceForwardSpinAngle = 0, bounceSideSpinAngle = 0, bounceTopSpinScale = 0, bounceBackSpinScale = 0,
          bounceSideSpinScale = 0;

    ClubType selectedClubType = ClubType::Driver;
    SwingType selectedSwing = SwingType::Full;
    TerrainType selectedLaunchTerrain = TerrainType::Tee, selectedLandingTerrain = TerrainType::Fairway;
    // Empty until someone fills them, although the choices above have a value from the start, so
    // test them before reading.
    std::optional<ClubInfo> selectedClubInfo;
    std::optional<SwingTypeInfo> selectedSwingInfo;
    std::optional<TerrainInfo> selectedLaunchTerrainInfo, selectedLandingTerrainInfo;

    // These start at 0, which alone does not tell a missing shot from a result of 0.
    float shotTime = 0, carryTime = 0, slideTime = 0;  // seconds
    float carryDistance = 0, totalDistance = 0, maxHeight = 0, maxRollSpeed = 0;
};

}
