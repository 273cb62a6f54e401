#pragma once
#include "engine/picture/Scenery.h"

namespace engine {

// Morning sky with long flat clouds, and three rings of hills in the haze, behind everything else.
class Sky {
public:
    void draw(Scenery& scenery, const View& view, DrawList& list);

private:
    void build(Scenery& scenery);
    std::array<std::pair<ProgramPointer, ProgramPointer>, 2> programs;  // of sky and hills; [1]: for a usual day
    GeometryPointer hills;
    int hillCorners = 0;
    Properties values;  // of its shaders
};

}
