#include "ui/widgets/UIToolTipItem.h"

#include "engine/input/Input.h"
#include "engine/world/World.h"

namespace Game {

const ComponentClass<UIToolTipItem> uiToolTipItemClass("UIToolTipItem");
constexpr float closedScale = 0.5f;

void UIToolTipItem::created() {
    cg = node().getOrAdd<CanvasGroup>();
    cg->setAlpha(0);
    cg->blocksRaycasts = false;  // it is only read: what lies below answers, above all while nobody sees it
}

void UIToolTipItem::scaleTo(float scale, Seconds duration, State after) {
    sequence.kill();
    sequence = tween(this, node().localScale().x, scale, duration,
                     [this](float now) {
                         node().setLocalScale({now, now, 1});
                     })
                   .ease(Ease::outCubic)
                   .onRealTime()
                   .onComplete([this, after] { isShowing = after; });
}

void UIToolTipItem::setData(const std::string& text, Node* newAnchor) {
    anchor = newAnchor;
    toolTipTextLabel->setText(text);
    node().setLocalScale({closedScale, closedScale, 1});
    fading.kill();
    cg->setAlpha(0);
    isShowing = State::Opening;
    scaleTo(1, 0.3s, State::Shown);
    fading = callLater(this, 0.1s, [this] { fading = cg->fadeTo(1, 0.15s); }).onRealTime();
}

// While the finger stays down, the closing starts anew in each frame, so it ends soon after the touch.
void UIToolTipItem::update() {
    if (anchor) node().setPosition(anchor->position());
    if (isShowing != State::Shown || !world().part<Input>().isAnyDown()) return;
    scaleTo(closedScale, 0.2s, State::Hidden);
    fading = cg->fadeTo(0, 0.1s);
}

}
