/*
 * Ties an element to others by working out its place, turn or size anew in update(). The two line
 * components lay their node halfway between two ends, turn it along the way between them and set a
 * length to match. SyncAnchors and SyncSize take edges or corners from target elements instead,
 * and write back only what differs.
 */
#include "ui/repertoire/FollowingElements.h"

namespace engine {

const ComponentClass<LineBetweenSprites> lineBetweenSpritesClass("LineBetweenSprites");
const ComponentClass<LineBetweenTransforms> lineBetweenTransformsClass("LineBetweenTransforms");
const ComponentClass<SyncAnchors> syncAnchorsClass("SyncAnchors");
const ComponentClass<SyncSize> syncSizeClass("SyncSize");
constexpr float noLength = 1e-10f;  // squared

void LineBetweenTransforms::describe(Fields<LineBetweenTransforms>& f) {
    f("lineRect", &LineBetweenTransforms::lineRect);
    f.optional("trans1", &LineBetweenTransforms::trans1);
    f.optional("trans2", &LineBetweenTransforms::trans2);
}

void LineBetweenSprites::update() {
    if (!rect1 || !rect2) return;
    Vec3 from = rect1->node().localPosition(), way = rect2->node().localPosition() - from;
    // Relies on created(), which has called Element::on() for this node.
    Element& own = *Element::of(node());
    own.setSizeAlong(Element::Y, glm::length(Vec2(way)));
    node().setLocalPosition(from + way * 0.5f);
    // Two ends in one place give no direction to normalize, so the last rotation stays.
    if (glm::dot(way, way) > noLength) node().setLocalRotation(rotationBetween(up, normalized(way)));
}

void LineBetweenTransforms::update() {
    if (trans1 && trans2) setPositions(nullptr, trans1->position(), trans2->position());
}

void LineBetweenTransforms::setPositions(const Camera*, const Vec3& start, const Vec3& end) {
    Vec3 way = end - start;
    node().setPosition(start + way * 0.5f);
    // Ends in one place reset the rotation here, whereas LineBetweenSprites keeps its last one.
    node().setRotation(glm::dot(way, way) < noLength ? Quat(1, 0, 0, 0) : lookRotation(way, up));
    if (lineRect) lineRect->setSizeDelta({lineRect->sizeDelta().x, glm::length(way)});
}

void SyncAnchors::describe(Fields<SyncAnchors>& f) {
    f.optional("topPositionSync", &SyncAnchors::topPositionSync);
    f.optional("bottomPositionSync", &SyncAnchors::bottomPositionSync);
    f.optional("leftPositionSync", &SyncAnchors::leftPositionSync);
    f.optional("rightPositionSync", &SyncAnchors::rightPositionSync);
    f.optional("offsets", &SyncAnchors::offsets);
}
void SyncSize::describe(Fields<SyncSize>& f) {
    f.inherit<SyncAnchors>();
    f.optional("screenRect", &SyncSize::screenRect);
}

void SyncAnchors::update() {
    Element* own = Element::of(node());
    if (!own) return;
    Vec2 min = own->offsetMin(), max = own->offsetMax(), oldMin = min, oldMax = max;
    // The offsets push inwards, so they are subtracted at the top and right and added at the
    // bottom and left. With an offset of 8, a target's upper edge at 50 gives 42 and a lower edge
    // at -50 gives -42.
    if (topPositionSync) max.y = topPositionSync->offsetMax().y - offsets.top;
    if (rightPositionSync) max.x = rightPositionSync->offsetMax().x - offsets.right;
    if (bottomPositionSync) min.y = bottomPositionSync->offsetMin().y + offsets.bottom;
    if (leftPositionSync) min.x = leftPositionSync->offsetMin().x + offsets.left;
    if (min != oldMin || max != oldMax) own->setOffsets(min, max);
}

Vec2 SyncSize::cornerOf(const Element& element) const {
    // Adds the rectangle's upper right corner to the node's place in screenRect's space. The
    // element's own scale and rotation do not enter into it, and screenRect must be set before the
    // call.
    return Vec2(screenRect->node().toLocal(element.node().position())) + element.rect().max;
}

void SyncSize::update() {
    Element* own = Element::of(node());
    if (own && !screenRect) screenRect = own->parent();
    if (!own || !screenRect) return;
    Vec2 corner = cornerOf(*own), to = corner, size = own->extent();
    if (topPositionSync) to.y = cornerOf(*topPositionSync).y - offsets.top;
    if (bottomPositionSync) size.y = corner.y - cornerOf(*bottomPositionSync).y - offsets.bottom;
    if (leftPositionSync) to.x = cornerOf(*leftPositionSync).x - offsets.left;
    if (rightPositionSync) size.x = corner.x - cornerOf(*rightPositionSync).x - offsets.right;
    if (size.x != own->width()) own->setSizeAlong(Element::X, size.x);
    if (size.y != own->height()) own->setSizeAlong(Element::Y, size.y);
    // The corner is measured again because a new size may have shifted it. The step is then added
    // to the present position, so an element already in place is not written to.
    Vec2 way = to - cornerOf(*own);
    if (way != Vec2(0)) own->setAnchoredPosition(own->anchoredPosition() + way);
}

}
