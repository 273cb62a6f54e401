#pragma once
#include "engine/interface/Element.h"

namespace Game {

using namespace engine;

// Keeps the edges of its element in step with the edges of other elements, in each frame. Edges without a target stay
// as they are.
class SyncAnchors : public Component {
public:
    Ref<Element> topPositionSync, bottomPositionSync, leftPositionSync, rightPositionSync;
    Edges offsets;  // inwards

    void update() override;
    static void describe(Fields<SyncAnchors>& f);
};

// Keeps edges in step like SyncAnchors, for elements with different parents: it compares their upper right corners as
// the parent sees them.
class SyncSize : public SyncAnchors {
public:
    Ref<Element> screenRect;  // the parent when none is named

    void update() override;
    static void describe(Fields<SyncSize>& f);

private:
    Vec2 cornerOf(const Element& element) const;
};

}
