#pragma once
#include "engine/picture/Projector.h"

namespace engine {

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
