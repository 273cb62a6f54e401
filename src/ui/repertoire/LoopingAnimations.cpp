/*
 * Small animations that run by themselves. ColorCycle and TextScaleAnimation are driven by tweens
 * on real time, so they do not depend on the game's clock; the others work in update(), where the
 * spinner and the sprite pages advance by the world's time and the rest just follow the node's
 * rotation.
 */
#include "ui/repertoire/LoopingAnimations.h"

#include "engine/random/Random.h"
#include "engine/tween/MotionSetting.h"

namespace Game {

const ComponentClass<ColorCycle> colorCycleClass("ColorCycle");
const ComponentClass<SpriteAnimator> spriteAnimatorClass("SpriteAnimator");
const ComponentClass<RectSpinner> rectSpinnerClass("RectSpinner");
const ComponentClass<ZeroRotation> zeroRotationClass("ZeroRotation");
const ComponentClass<CardBackDisplay> cardBackDisplayClass("CardBackDisplay");
const ComponentClass<TextScaleAnimation> textScaleAnimationClass("TextScaleAnimation");

void ColorCycle::describe(Fields<ColorCycle>& f) {
    f.optional("cycleTarget", &ColorCycle::cycleTarget);
    f.optional("colorChangeInterval", &ColorCycle::colorChangeInterval);
    f.optional("defaultColor", &ColorCycle::defaultColor);
    f.optional("colors", &ColorCycle::colors);
    f.method("startAutoCycle", &ColorCycle::startAutoCycle);
    f.method("stopAutoCycle", &ColorCycle::stopAutoCycle);
    f.method("nextColor", &ColorCycle::nextColor);
}

void ColorCycle::created() {
    if (!cycleTarget) cycleTarget = node().get<Graphic>();
}

void ColorCycle::cleanup() {
    // The automatic cycle lives on in the completion of its tween, so killing the tween ends the
    // chain as well.
    change.kill();
    autoCycle = false;
}

void ColorCycle::goTo(Color color) {
    if (!cycleTarget) return;
    // Starts from the colour shown now, so a change in the middle of a fade does not jump.
    change = tween(this, cycleTarget->color(), color, Seconds(colorChangeInterval), [this](const Color& now) {
                 if (cycleTarget) cycleTarget->setColor(now);
             }).onRealTime();
}

void ColorCycle::startAutoCycle() {
    if (autoCycle || colors.empty()) return;
    cleanup();
    autoCycle = true;
    // Begins with the colour before the current one, as if the cycle had run up to here.
    if (currentColorIndex > 0 && cycleTarget) cycleTarget->setColor(colors[currentColorIndex - 1]);
    goToNextInCycle(currentColorIndex);
}

// Each finished fade starts the next: with three colours the order is 0, 1, 2, 0. The index must
// stay valid, so colors may not shrink while the cycle runs. currentColorIndex is left alone here.
void ColorCycle::goToNextInCycle(std::size_t index) {
    goTo(colors[index]);
    change.onComplete([this, index] { goToNextInCycle((index + 1) % colors.size()); });
}

void ColorCycle::stopAutoCycle() {
    cleanup();
    goTo(defaultColor);
}

void ColorCycle::nextColor() {
    cleanup();
    if (colors.empty()) return;
    // currentColorIndex names the colour this call goes to, and is moved on afterwards for the
    // next call.
    goTo(colors[currentColorIndex]);
    currentColorIndex = (currentColorIndex + 1) % colors.size();
}

void ColorCycle::setDefaultColor(Color color) {
    defaultColor = color;
    // During the automatic cycle the colour is just stored; stopAutoCycle() fades to it.
    if (!autoCycle && cycleTarget) cycleTarget->setColor(color);
}

void SpriteAnimator::describe(Fields<SpriteAnimator>& f) {
    f.optional("loop", &SpriteAnimator::loop);
    f.optional("frameSeconds", &SpriteAnimator::frameSeconds);
    f.optional("sprites", &SpriteAnimator::sprites);
}

void SpriteAnimator::update() {
    if (sprites.empty() || frameSeconds <= 0) return;
    deltaTime += world().time.delta;
    int turned = int(deltaTime / frameSeconds), count = int(sprites.size());
    // Keeps the time left over, so the pace holds at any frame rate. With 0.1 s a page, 0.25 s
    // turns two pages and leaves 0.05 s.
    deltaTime -= float(turned) * frameSeconds;
    // From page 3 of 4, two turns lead to page 1 in a loop; without one the last page stays.
    page = loop ? (page + turned) % count : std::min(page + turned, count - 1);
    if (spr) spr->setSprite(sprites[std::size_t(page)].path);
}

// 360 degrees in 60 seconds.
static constexpr float degreesASecond = 6;  // at a speed of one turn a minute

// Seen from the front, a negative turn about the axis that points away from the player is clockwise.
void RectSpinner::update() {
    node().setLocalRotation(node().localRotation() *
                            eulerRotation({0, 0, -rotationsPerMinute * degreesASecond * world().time.delta}));
}

void ZeroRotation::update() {
    // Sets the world rotation, which cancels whatever turn the parents give the node.
    if (node().rotation() != Quat(1, 0, 0, 0)) node().setRotation(Quat(1, 0, 0, 0));
}

void CardBackDisplay::update() {
    // At exactly 90 degrees the front still shows.
    bool isBack = node().localAngles().y > 90;
    if (cardBack) cardBack->setActive(isBack);
    if (cardFront) cardFront->setActive(!isBack);
}

static constexpr float roundTime = 2, latestStart = 0.5f;  // seconds

void TextScaleAnimation::describe(Fields<TextScaleAnimation>& f) {
    f.optional("scaleText", &TextScaleAnimation::scaleText);
    f.optional("textScaleMin", &TextScaleAnimation::textScaleMin);
    f.optional("textScaleMax", &TextScaleAnimation::textScaleMax);
    f.optional("scaleTimeMin", &TextScaleAnimation::scaleTimeMin);
    f.optional("scaleTimeMax", &TextScaleAnimation::scaleTimeMax);
}

void TextScaleAnimation::started() {
    if (!scaleText) scaleText = Element::on(node());
    // With reduced motion no tween starts, and the text keeps its scale.
    if (world().part<MotionSetting>().isReduced()) return;
    // Runs linearly from 0 to roundTime in roundTime seconds, so the value handed to show() is the
    // time within the round. The random delay keeps several texts from pulsing in step.
    readySequence = tween(this, 0.0f, roundTime, Seconds(roundTime), [this](float seconds) { show(seconds); })
                        .ease(Ease::linear)
                        .loops(-1)
                        .delay(Seconds(world().part<Random>().between(0.0f, latestStart)))
                        .onRealTime();
}

// In the second half of the round the text goes to the other size; then all begins anew.
void TextScaleAnimation::show(float seconds) {
    if (!scaleText) return;
    // Both scale times must be above 0, since they divide. With 0.5 s, a quarter of a second is
    // half the way, which outCubic turns into 1 - 0.5 * 0.5 * 0.5 = 0.875.
    float out = eased(Ease::outCubic, std::clamp(seconds / scaleTimeMin, 0.0f, 1.0f));
    float back = eased(Ease::outCubic, std::clamp((seconds - roundTime / 2) / scaleTimeMax, 0.0f, 1.0f));
    // back stays 0 for the first second, so the scale goes from 1 to textScaleMin and from there
    // to textScaleMax. The end of the round sets it to 1, where the next one begins.
    float scale = seconds >= roundTime ? 1 : mix(mix(1.0f, textScaleMin, out), textScaleMax, back);
    scaleText->node().setLocalScale(Vec3(scale));
}

}
