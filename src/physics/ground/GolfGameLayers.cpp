#include "physics/ground/GolfGameLayers.h"

namespace Game {

using L = GolfGameLayers;

LayerMask L::ballRayCastWithoutFlag() {
    static const LayerMask mask =
        layerMask({LAYER_PLAYABLE_AREA, LAYER_PLAYABLE_AREA_IGNORE_GOLFER_SHADOW, LAYER_PLAYABLE_AREA_IGNORE_SHADOWS,
                   LAYER_NON_PLAYABLE_AREA, LAYER_TRUNK_PHYSICS, LAYER_WATER_GEO, LAYER_CUP});
    return mask;
}

LayerMask L::ballRayCast() {
    static const LayerMask mask = ballRayCastWithoutFlag() | layerMask({LAYER_FLAG});
    return mask;
}

LayerMask L::ballPlacement() {
    static const LayerMask mask =
        layerMask({LAYER_PLAYABLE_AREA, LAYER_PLAYABLE_AREA_IGNORE_GOLFER_SHADOW, LAYER_PLAYABLE_AREA_IGNORE_SHADOWS,
                   LAYER_NON_PLAYABLE_AREA, LAYER_TEE, LAYER_WATER_GEO});
    return mask;
}

LayerMask L::aimable() {
    static const LayerMask mask =
        layerMask({LAYER_PLAYABLE_AREA, LAYER_PLAYABLE_AREA_IGNORE_GOLFER_SHADOW, LAYER_PLAYABLE_AREA_IGNORE_SHADOWS,
                   LAYER_NON_PLAYABLE_AREA, LAYER_WATER_GEO, LAYER_CUP_LID, LAYER_TRANSPARENT_OBJECT});
    return mask;
}

LayerMask L::terrain() {
    static const LayerMask mask = ~layerMask({LAYER_GOLFER, LAYER_BALL, LAYER_FLAG, LAYER_FOLIAGE_PHYSICS,
                                              LAYER_TRUNK_PHYSICS, LAYER_IGNORE_RAYCAST, LAYER_IGNORE_ADSPACE});
    return mask;
}

LayerMask L::foliage() {
    static const LayerMask mask = layerMask({LAYER_FOLIAGE_PHYSICS});
    return mask;
}

LayerMask L::cup() {
    static const LayerMask mask = layerMask({LAYER_CUP});
    return mask;
}

LayerMask L::openCupLid() {
    static const LayerMask mask = layerMask({LAYER_CUP_LID});
    return mask;
}

int L::trunks() {
    static const int layer = layerNamed(LAYER_TRUNK_PHYSICS);
    return layer;
}

}
