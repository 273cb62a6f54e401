#pragma once
#include "models/PhysicsTuningData.h"
#include "physics/course/Hole.h"

namespace Game {

// What the ground throws back onto a thing that lies on it, as the shader of surfaces takes it ("groundLight").
Vec3 groundLight(const Hole& hole, TerrainType terrain);

}
