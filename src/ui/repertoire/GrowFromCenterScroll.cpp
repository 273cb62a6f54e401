/*
 * Scales the children of a scroll view's content by their horizontal distance from the middle of
 * its window, anew in each lateUpdate().
 */
#include "ui/repertoire/GrowFromCenterScroll.h"

namespace Game {

namespace {
const ComponentClass<GrowFromCenterScroll> growFromCenterScrollClass("GrowFromCenterScroll");
}

void GrowFromCenterScroll::describe(Fields<GrowFromCenterScroll>& f) {
    f.optional("scrollRect", &GrowFromCenterScroll::scrollRect);
    f.optional("scaleFactor", &GrowFromCenterScroll::scaleFactor);
    f.optional("maxDistance", &GrowFromCenterScroll::maxDistance);
}

void GrowFromCenterScroll::created() {
    if (!scrollRect) scrollRect = node().get<ScrollView>();
}

void GrowFromCenterScroll::lateUpdate() {
    if (!scrollRect || !scrollRect->content) return;
    float middle = scrollRect->window().node().position().x;
    for (Node* child : scrollRect->content->node().children()) {
        // With the defaults, an item 25 units away gets 1 - 25 / 200 * 0.8 = 0.9. At 50 units it
        // reaches the lower limit of 0.8 and stays there beyond. maxDistance must not be 0.
        float scale = 1 - std::abs(child->position().x - middle) / maxDistance * scaleFactor;
        Vec3 wanted(std::max(scale, scaleFactor));
        if (child->localScale() != wanted) child->setLocalScale(wanted);
    }
}

}
