#include "ui/widgets/OnOffToggleController.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<OnOffToggleController> onOffToggleControllerClass("OnOffToggleController");
constexpr Seconds stepTime = 0.2s;  // of each: the old word goes, the knob slides, the new word comes

Tween fadeWord(Object* owner, Ref<Graphic> word, float alpha) {
    return tween(owner, [word] { return word ? word->alpha() : 0.0f; }, alpha, stepTime, [word](float now) {
        if (word) word->setAlpha(now);
    }).onRealTime();
}
}

void OnOffToggleController::describe(Fields<OnOffToggleController>& f) {
    f.optional("onText", &OnOffToggleController::onText);
    f.optional("offText", &OnOffToggleController::offText);
    f("indicator", &OnOffToggleController::indicator);
    f.method("toggle", &OnOffToggleController::toggle);
}

void OnOffToggleController::created() {
    if (auto* button = node().get<Button>()) button->onClick.subscribe(this, [this] { toggle(); });
}

// The knob's way from the middle.
float OnOffToggleController::endPosition() const {
    float way = (Element::of(node())->width() - indicator->width()) / 2;
    return on ? way : -way;
}

void OnOffToggleController::stop() { std::exchange(sequence, {}).kill(); }

void OnOffToggleController::setState(bool isOn) {
    on = isOn;
    updateUI(true);
}

void OnOffToggleController::toggle() {
    on = !on;
    updateUI(false);
    if (onToggleAction) onToggleAction(on);
}

void OnOffToggleController::updateUI(bool instant) {
    stop();
    if (!indicator || !Element::of(node())) return;
    Vec2 at = indicator->anchoredPosition(), to(endPosition(), at.y);
    if (instant || world().part<MotionSetting>().isReduced()) {
        if (onText) onText->setAlpha(on ? 1 : 0);
        if (offText) offText->setAlpha(on ? 0 : 1);
        return indicator->setAnchoredPosition(to);
    }
    const Ref<Graphic>&before = on ? offText : onText, &after = on ? onText : offText;
    if (before) sequence.then(fadeWord(this, before, 0));
    sequence.then(tween(this, at, to, stepTime,
                        [this](Vec2 now) {
                            if (indicator) indicator->setAnchoredPosition(now);
                        })
                      .ease(Ease::outCubic)
                      .onRealTime());
    if (after) sequence.then(fadeWord(this, after, 1));
}

}
