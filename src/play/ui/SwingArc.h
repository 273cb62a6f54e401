#pragma once
#include "engine/interface/Graphic.h"

namespace Game {

using namespace engine;

// The arc of the swing's needle: a band around the middle of its element, with the zones that count.
class SwingArc : public Graphic {
public:
    float radius = 350, width = 72;  // of the middle of the band
    float widest = 50;               // degrees to each side
    // Degrees to each side, within which the ball flies straight or stays near.
    void setZones(float straight, float good);

    void build(QuadList& out) override;
    static void describe(Fields<SwingArc>& f);

private:
    enum class Ends { Round, Cut };
    void addBand(QuadList& out, float angle, float thickness, const Color& color, Ends ends) const;
    float straight = 2, good = 12;
};

}
