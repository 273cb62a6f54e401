#pragma once
#include "engine/picture/Mesh.h"
#include "physics/ball/MiniGolfLane.h"

namespace Game {

// What lies on a lane of mini golf, as one mesh in the lane's own place: rails of wood, banks with a strip of brass, pads
// of brass and pools.
Mesh laneMesh(const MiniGolfLane& lane);
// A bumper in its own place: a post of brass with a band of cream.
Mesh postMesh(float radius);

}
