#pragma once
#include "engine/world/Layer.h"

namespace Game {

using namespace engine;

// Names of the layers of a course, and what balls see of them.
struct GolfGameLayers {
    static constexpr auto LAYER_PLAYABLE_AREA = "Playable Area";
    static constexpr auto LAYER_PLAYABLE_AREA_IGNORE_GOLFER_SHADOW = "Playable Area (Ignore Golfer Shadow)";
    static constexpr auto LAYER_PLAYABLE_AREA_IGNORE_SHADOWS = "Playable Area (Ignore Shadows)";
    static constexpr auto LAYER_NON_PLAYABLE_AREA = "Non-Playable Area";
    static constexpr auto LAYER_FLAG = "Flag";
    static constexpr auto LAYER_WATER_GEO = "Water Geo";
    static constexpr auto LAYER_WATER = "Water";
    static constexpr auto LAYER_TEE = "Tee";
    static constexpr auto LAYER_CUP_LID = "OpenCupLid";
    static constexpr auto LAYER_CUP = "Cup";
    static constexpr auto LAYER_TRUNK_PHYSICS = "Trunk Physics";
    static constexpr auto LAYER_FOLIAGE_PHYSICS = "Foliage Physics";
    static constexpr auto LAYER_IGNORE_RAYCAST = "Ignore Raycast";
    static constexpr auto LAYER_IGNORE_SHADOW = "Ignore Shadow";
    static constexpr auto LAYER_GOLFER = "Golfer";
    static constexpr auto LAYER_TREE = "Tree";
    static constexpr auto LAYER_IGNORE_ADSPACE = "AdSpaceCollider";
    static constexpr auto LAYER_BALL = "Ball";
    static constexpr auto LAYER_TRANSPARENT_OBJECT = "MiniGameTransparentObject";

    static LayerMask ballRayCast();  // what stops a ball: the course, trunks, the flag, water, the cup
    static LayerMask ballRayCastWithoutFlag();
    static LayerMask ballPlacement();  // where a ball may be put down
    static LayerMask aimable();        // where an aim may lie: the ground, water, and the cup's lid
    static LayerMask terrain();        // all but what stands or moves on the ground
    static LayerMask foliage();
    static LayerMask cup();
    static LayerMask openCupLid();
    static int trunks();
};

}
