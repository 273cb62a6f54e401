/*
 * Fades two edge shadows by how far the scroll position is from each end, starting a fade only
 * when the wanted opacity changes.
 */
#include "ui/repertoire/ScrollShadows.h"

namespace Game {

namespace {
const ComponentClass<ScrollShadows> scrollShadowsClass("ScrollShadows");
constexpr Seconds shadowFade = 0.1s;
}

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
    // Position 1 is the upper end. At 0.98 and a multiplier of 20 the upper shadow gets 0.4, and
    // the lower one is clamped to 1.
    float beyond[] = {1 - position, position};
    for (int i : {0, 1}) {
        float alpha = isWhole ? 0 : std::clamp(beyond[i] * multiplier, 0.0f, 1.0f);
        // The initial -1 is no possible opacity, so the first update starts a fade for each shadow
        // that is set.
        if (shadows[i] && std::exchange(wanted[i], alpha) != alpha) shadows[i]->fadeTo(alpha, shadowFade);
    }
}

}
