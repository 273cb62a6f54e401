#pragma once
#include "engine/picture/Renderer.h"

namespace engine {

// Throws its material onto the ground along its node's z axis, as a lamp throws a slide: shades, rings, marks. The
// picture lies across the node's x and y axes.
class Projector : public Renderer {
public:
    bool isFlat = true;  // parallel beams
    float flatSize = 1;  // half the height of what they cover, feet
    float aspect = 1;    // width by height
    float field = 60;    // upright angle of the beams otherwise, degrees
    float near = 0.1f, far = 100;
    LayerMask ignoredLayers = 0;

    Projector();
    void draw(Scenery& scenery, const View& view, DrawList& list) override;
    static void describe(Fields<Projector>& f);

protected:
    virtual View beams() const;
};

}
