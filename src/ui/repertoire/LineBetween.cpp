/*
 * Lays a line between two elements or two nodes and follows them in each update().
 * LineBetweenSprites works in the space of the common parent, LineBetweenTransforms in world
 * space, where setPositions() can also be called directly with two points.
 */
#include "ui/repertoire/LineBetween.h"

namespace Game {

namespace {
const ComponentClass<LineBetweenSprites> lineBetweenSpritesClass("LineBetweenSprites");
const ComponentClass<LineBetweenTransforms> lineBetweenTransformsClass("LineBetweenTransforms");
constexpr float noLength = 1e-10f;  // squared
}

void LineBetweenSprites::describe(Fields<LineBetweenSprites>& f) {
    f.optional("rect1", &LineBetweenSprites::rect1);
    f.optional("rect2", &LineBetweenSprites::rect2);
}
void LineBetweenTransforms::describe(Fields<LineBetweenTransforms>& f) {
    f("lineRect", &LineBetweenTransforms::lineRect);
    f.optional("trans1", &LineBetweenTransforms::trans1);
    f.optional("trans2", &LineBetweenTransforms::trans2);
}

void LineBetweenSprites::update() {
    if (!rect1 || !rect2) return;
    Vec3 from = rect1->node().localPosition(), way = rect2->node().localPosition() - from;
    Element& own = *Element::of(node());
    // The length counts x and y alone. Ends at (0, 0) and (30, 40) give a length of 50 and a
    // middle at (15, 20).
    own.setSizeAlong(Element::Y, glm::length(Vec2(way)));
    node().setLocalPosition(from + way * 0.5f);
    if (glm::dot(way, way) > noLength) node().setLocalRotation(rotationBetween(up, normalized(way)));
}

void LineBetweenTransforms::update() {
    // No camera is needed, since setPositions() does not use that parameter.
    if (trans1 && trans2) setPositions(nullptr, trans1->position(), trans2->position());
}

void LineBetweenTransforms::setPositions(const Camera*, const Vec3& start, const Vec3& end) {
    Vec3 way = end - start;
    node().setPosition(start + way * 0.5f);
    node().setRotation(glm::dot(way, way) < noLength ? Quat(1, 0, 0, 0) : lookRotation(way, up));
    // Keeps the line's thickness, its x size, and changes just the length.
    if (lineRect) lineRect->setSizeDelta({lineRect->sizeDelta().x, glm::length(way)});
}

}
