#pragma once
#include "engine/picture/Mesh.h"
#include "physics/ball/MiniGolfLane.h"

namespace Game {

// What stands on a lane of mini golf, as one mesh in the lane's own place: rails of wood, banks with a strip of brass,
// bumpers of brass with a band of cream.
Mesh laneMesh(const MiniGolfLane& lane);

}
