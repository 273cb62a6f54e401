/*
 * Builds the layer masks that ray casts and overlap queries use to choose what they meet, and
 * hands each one out through a static getter. The getters all read one shared CourseMasks, so a
 * new mask needs a member there as well as a getter.
 */
#include "physics/ground/GolfGameLayers.h"

namespace Game {

using L = GolfGameLayers;

namespace {

// Worked out once: layers have a number from their first use on.
struct CourseMasks {
    // Has to stay first: members are initialised in the order they are declared, and several masks
    // below read this one.
    LayerMask ground = layerMask({L::LAYER_PLAYABLE_AREA, L::LAYER_PLAYABLE_AREA_IGNORE_GOLFER_SHADOW,
                                  L::LAYER_PLAYABLE_AREA_IGNORE_SHADOWS, L::LAYER_NON_PLAYABLE_AREA});
    LayerMask ballRayCastWithoutFlag = ground | layerMask({L::LAYER_TRUNK_PHYSICS, L::LAYER_WATER_GEO, L::LAYER_CUP});
    LayerMask ballRayCast = ballRayCastWithoutFlag | layerMask({L::LAYER_FLAG});
    LayerMask ballPlacement = ground | layerMask({L::LAYER_TEE, L::LAYER_WATER_GEO});
    LayerMask aimable = ground | layerMask({L::LAYER_WATER_GEO, L::LAYER_CUP_LID, L::LAYER_TRANSPARENT_OBJECT});
    // Inverted, so a layer that is not listed counts as terrain, the tee, the cup and its lid
    // included.
    LayerMask terrain = ~layerMask({L::LAYER_GOLFER, L::LAYER_BALL, L::LAYER_FLAG, L::LAYER_FOLIAGE_PHYSICS,
                                    L::LAYER_TRUNK_PHYSICS, L::LAYER_IGNORE_RAYCAST, L::LAYER_IGNORE_ADSPACE});
    LayerMask foliage = layerMask({L::LAYER_FOLIAGE_PHYSICS});
    LayerMask cup = layerMask({L::LAYER_CUP}), openCupLid = layerMask({L::LAYER_CUP_LID});
    int trunks = layerNamed(L::LAYER_TRUNK_PHYSICS);
};
// Built on the first call, not at program start.
const CourseMasks& masks() {
    static const CourseMasks all;
    return all;
}

}

LayerMask L::ballRayCast() { return masks().ballRayCast; }
LayerMask L::ballRayCastWithoutFlag() { return masks().ballRayCastWithoutFlag; }
LayerMask L::ballPlacement() { return masks().ballPlacement; }
LayerMask L::aimable() { return masks().aimable; }
LayerMask L::terrain() { return masks().terrain; }
LayerMask L::foliage() { return masks().foliage; }
LayerMask L::cup() { return masks().cup; }
LayerMask L::openCupLid() { return masks().openCupLid; }
int L::trunks() { return masks().trunks; }

}
