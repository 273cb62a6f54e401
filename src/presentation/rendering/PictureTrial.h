#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/ToneMapper.h"

namespace Game {

using namespace engine;

// What developers look at the course through, between the camera and the window. The interface stays as it is.
class PictureTrial {
public:
    // Eyes get used to dark and bright places. While they do, the keywords below change nothing.
    bool mapsTones = false;
    // The picture goes through a shader that knows these keywords: B0 to B4 show it as others see it, with STRESS0 to
    // STRESS4 the graphics card has more and more to do, for the same picture.
    bool obeysKeywords = false;

    static std::string meaningOf(std::string_view keyword);  // empty for one that this shader doesn't know

    // Before each picture, since every cut brings another camera.
    void lookThrough(Scenery& scenery);

private:
    ToneMapper toneMapper;
    MaterialPointer material;
};

}
