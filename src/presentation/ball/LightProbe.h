#pragma once
#include "models/PhysicsTuningData.h"
#include "physics/course/Hole.h"

namespace Game {

// The colour that a kind of ground throws back onto what lies there. A hole names its own in HoleLightParams.
class LightProbe : public Component {
public:
    Color color;
    static void describe(Fields<LightProbe>& f) { f("color", &LightProbe::color); }
};

// What that ground throws back on the hole. Without probes it is the colour of grass or sand as they are drawn.
Color groundLight(const Hole& hole, TerrainType terrain);

}
