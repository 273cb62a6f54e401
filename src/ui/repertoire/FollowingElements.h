#pragma once
#include "engine/interface/Element.h"

namespace engine {
class Camera;

// Stretches its element, as a line, from one element to another. All three must have the same parent.
class LineBetweenSprites : public Component {
public:
    Ref<Element> rect1, rect2;
    void created() override { Element::on(node()); }
    void update() override;
    static void describe(auto& f) {
        f.optional("rect1", &LineBetweenSprites::rect1);
        f.optional("rect2", &LineBetweenSprites::rect2);
    }
};

// The same between two points of the world.
class LineBetweenTransforms : public Component {
public:
    Ref<Element> lineRect;
    Ref<Node> trans1, trans2;
    void setPositions(const Camera* camera, const Vec3& start, const Vec3& end);  // the line is the same for any camera
    void update() override;
    static void describe(Fields<LineBetweenTransforms>& f);
};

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
