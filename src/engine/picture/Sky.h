#pragma once
#include "engine/picture/Picture.h"

namespace engine {

// Morning sky with long flat clouds, and three rings of hills in the haze, behind everything else.
class Sky {
public:
    void draw(Picture& picture, const View& view, DrawList& list);

private:
    void build(Picture& picture);
    ProgramPointer skyProgram, hillProgram;
    GeometryPointer hills;
    int hillCorners = 0;
    Properties corners;
};

}
