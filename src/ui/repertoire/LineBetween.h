#pragma once
#include "engine/interface/Element.h"

namespace engine {
class Camera;
}

namespace Game {

using namespace engine;

// Stretches its element, as a line, from one element to another. All three must have the same parent.
class LineBetweenSprites : public Component {
public:
    Ref<Element> rect1, rect2;
    void created() override { Element::on(node()); }
    void update() override;
    static void describe(Fields<LineBetweenSprites>& f);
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

}
