/*
 * Keeps an element invisible until the layer of the screen around it reports a view as shown, then
 * fades it in. The layer's hide event sets it back to invisible.
 */
#include "ui/repertoire/FadeOnShow.h"

#include "ui/views/UILayer.h"

namespace Game {

namespace {
const ComponentClass<FadeOnShow> fadeOnShowClass("FadeOnShow");
constexpr Seconds fadeTime = 0.3s;
}

void FadeOnShow::started() {
    canvasGroup = node().getOrAdd<CanvasGroup>();
    canvasGroup->setAlpha(0);
    UIView* view = node().findAbove<UIView>();
    while (view && !view->layer) view = view->parentView.get();  // a panel is shown with its screen
    // Without a layer no event would come, so the element appears at once.
    if (!view) return canvasGroup->setAlpha(1);
    UILayer* layer = view->layer.get();
    layer->onViewDidShow.subscribe(this, [this, layer](UIView*) {
        layer->onViewDidShow.unsubscribe(this);
        canvasTween = canvasGroup->fadeTo(1, fadeTime);
    });
    layer->onViewHide.subscribe(this, [this, layer](UIView*) {
        layer->onViewHide.unsubscribe(this);
        // A fade still running would raise the alpha again after the next line.
        canvasTween.kill();
        canvasGroup->setAlpha(0);
    });
}

}
