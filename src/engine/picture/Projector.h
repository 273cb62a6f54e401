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

// The shade of something that moves: whatever stands at or below the node, thrown onto the ground by the sun. Things
// that stand still have theirs in the ground's picture.
class Shade final : public Projector {
public:
    float radius = 3;  // feet around the node that throw shade
    float reach = 60;  // feet that the light goes on from there
    int points = 128;  // of the picture that is thrown, each way; where edges are smooth, four times as many

    Shade();
    void prepare(Scenery& scenery, const View& view) override;
    static void describe(Fields<Shade>& f);

private:
    View beams() const override;
    int side() const;
    Material white;
    RenderTargetPointer outline;
    std::int64_t drawnAt = -1;  // frame
};

}
