#pragma once
#include "engine/interface/Element.h"

namespace Game {

using namespace engine;

// Dims the screen except for one element: four panels surround a hole that follows the element. Its own element covers
// the whole screen.
class SpotlightController : public Component {
public:
    Edges padding;  // around the element
    Ref<Element> center, top, right, bottom, left;

    void spotlightOnRect(Element* rect) { spotlightRect = rect; }  // with none, the panels stay as they are

    void update() override;
    static void describe(Fields<SpotlightController>& f);

private:
    Ref<Element> spotlightRect;
};

// Makes its element smaller until it fits its parent's width.
class ScaleToFitParent : public Component {
public:
    float padding = 0;
    float minScale = 0, maxScale = 1;
    float minWidth = 1244;

    Vec3 getScale() const { return scale; }
    float getSizeDiff() const { return sizeDiff; }  // by how much the height shrinks

    void started() override { update(); }
    void update() override;
    static void describe(Fields<ScaleToFitParent>& f);

private:
    Vec3 scale{1};
    float sizeDiff = 0;
};

}
