/*
 * Hides its node at the start, fades it in once the layer of the view above has shown, and hides
 * it at once when the layer hides.
 */
#include "ui/framework/utils/FadeOnShow.h"

#include "ui/framework/UILayer.h"

namespace Qorvane {

namespace {
const ComponentClass<FadeOnShow> fadeOnShowClass("FadeOnShow");
constexpr Seconds fadeTime = 0.3s;
}

void FadeOnShow::started() {
    canvasGroup = node().getOrAdd<CanvasGroup>();
    canvasGroup->setAlpha(0);
    auto* view = node().findAbove<UIView>();
    if (!view || !view->layer) return;
    UILayer* layer = view->layer.get();
    layer->onViewDidShow.subscribe(this, [this, layer](UIView*) {
        // Unsubscribes itself, so a later show does not start the fade again.
        layer->onViewDidShow.unsubscribe(this);
        canvasGroup->fadeTo(1, fadeTime);
    });
    layer->onViewHide.subscribe(this, [this, layer](UIView*) {
        layer->onViewHide.unsubscribe(this);
        canvasGroup->setAlpha(0);
    });
}

}
