/*
 * Decorates lists with edge shadows, items that grow towards the middle and striped rows. Shadows
 * and growth are worked out again in each frame from the scroll position, but write or fade just
 * on a change. A stripe is settled by its row's index, which the row finds itself unless code has
 * set it first.
 */
#include "ui/repertoire/ListDecorations.h"

namespace Game {

const ComponentClass<ScrollShadows> scrollShadowsClass("ScrollShadows");
const ComponentClass<GrowFromCenterScroll> growFromCenterScrollClass("GrowFromCenterScroll");
const ComponentClass<ZebraStripe> zebraStripeClass("ZebraStripe");
constexpr Seconds shadowFade = 0.1s;

void ScrollShadows::describe(Fields<ScrollShadows>& f) {
    f("topShadow", &ScrollShadows::topShadow);
    f("bottomShadow", &ScrollShadows::bottomShadow);
    f.optional("multiplier", &ScrollShadows::multiplier);
}

void ScrollShadows::update() {
    if (!scrollView || !scrollView->content) return;
    float position = scrollView->normalizedPosition().y;
    bool isWhole = scrollView->content->height() <= scrollView->window().height();  // nothing lies beyond
    Ref<Graphic> shadows[] = {topShadow, bottomShadow};
    // The position is 1 at the top and 0 at the bottom. At 0.98 the upper shadow gets 0.02 * 20 =
    // 0.4 and the lower one is cut to 1.
    float beyond[] = {1 - position, position};
    for (int i : {0, 1}) {
        float alpha = isWhole ? 0 : std::clamp(beyond[i] * multiplier, 0.0f, 1.0f);
        // A fade starts just when its goal changes; otherwise it would begin anew in each frame.
        // The initial -1 equals no opacity, so the first update sets both shadows.
        if (shadows[i] && std::exchange(wanted[i], alpha) != alpha) shadows[i]->fadeTo(alpha, shadowFade);
    }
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
        float scale = 1 - std::abs(child->position().x - middle) / maxDistance * scaleFactor;
        // Full size in the middle, and no smaller than scaleFactor at any distance.
        Vec3 wanted(std::max(scale, scaleFactor));
        if (child->localScale() != wanted) child->setLocalScale(wanted);
    }
}

void ZebraStripe::started() {
    // An index given by code before this point wins over the counted one.
    if (indexSet || !node().parent()) return;
    auto rows = node().parent()->findAllBelow<ZebraStripe>();
    // Counts the stripes found below the common parent, so rows without this component do not
    // shift the pattern.
    setIndex(int(std::ranges::find(rows, this) - rows.begin()));
}

void ZebraStripe::setIndex(int index) {
    indexSet = true;
    // Rows 1, 3 and 5 show the background. A background that was active at creation stays on in
    // the even rows too.
    if (bgAlternating) bgAlternating->setActive(index % 2 || isShownAnyway);
}

}
