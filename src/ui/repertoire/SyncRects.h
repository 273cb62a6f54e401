#pragma once
#include "engine/interface/Element.h"

namespace Game {

using namespace engine;

// Keeps the edges of its element in step with those of others, each frame. Edges without a target stay as they are.
class SyncAnchors : public Component {
public:
    Ref<Element> topPositionSync, bottomPositionSync, leftPositionSync, rightPositionSync;
    Edges offsets;  // inwards

    void update() override;
    static void describe(Fields<SyncAnchors>& f);
};

// The same for elements that hang in different parents: their upper right corners count, as the parent sees them.
class SyncSize : public SyncAnchors {
public:
    Ref<Element> screenRect;  // the parent when none is named

    void update() override;
    static void describe(Fields<SyncSize>& f);

private:
    Vec2 cornerOf(const Element& element) const;
};

}
