#pragma once
#include "engine/interface/Graphic.h"

namespace engine {

enum class FaceShadow { none, card, modal, small };

// A painted box with round corners: what cards, buttons, tracks and grounds are made of. Sharp at any size.
class Face : public Graphic {
public:
    float corners = 0;
    float outline = 0;  // inside the edge
    Color outlineColor;
    float dash = 0;   // length of the outline's dashes and of what lies between; 0: a whole line
    float lower = 0;  // a hard edge that looks out below, as a thick board has
    Color lowerColor;
    float stripes = 0;  // width of upright stripes in the second colour
    float stripeShift = 0;
    int rays = 0;        // pairs of them, from the middle outwards, in the two colours
    bool fades = false;  // towards the second colour at the bottom
    bool glows = false;  // from the middle towards the second colour at the edges
    Color secondColor;
    float soft = 0;  // width of a blurred edge: a glow
    FaceShadow shadow = FaceShadow::none;
    bool isLit = false;   // a white line inside the top edge
    bool isRing = false;  // the outline only
    Edges grow;           // reaches beyond its element

    // Each call shows at once; plain fields need `changed`.
    void setCorners(float value) { corners = value, changed(); }
    void setOutline(float width, Color color) { outline = width, outlineColor = color, changed(); }
    void setStripeShift(float shift) { stripeShift = shift, changed(); }

    void build(QuadList& out) override;
    static void describe(Fields<Face>& f);
};

}
