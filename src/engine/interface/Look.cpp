#include "engine/interface/Look.h"

#include "engine/interface/Pictures.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<ButtonLook> buttonLookClass("ButtonLook");
const ComponentClass<ToggleLook> toggleLookClass("ToggleLook");
const ComponentClass<BarLook> barLookClass("BarLook");

constexpr Seconds pressTime{0.08}, releaseTime{0.14}, switchTime{0.18}, growTime{0.5};
constexpr float paleShare = 0.55f;  // of what is disabled without a colour for that
constexpr float stripeSpeed = 56;  // units a second
constexpr float dotTime = 0.4f;    // seconds that each of three dots is the brightest

const MotionSetting& motionOf(const Component& component) { return component.node().world().part<MotionSetting>(); }

}

// --- buttons

void ButtonLook::describe(Fields<ButtonLook>& f) {
    f.optional("face", &ButtonLook::face);
    f.optional("picture", &ButtonLook::picture);
    f.optional("pole", &ButtonLook::pole);
    f.optional("moving", &ButtonLook::moving);
    f.optional("content", &ButtonLook::content);
    f.optional("dots", &ButtonLook::dots);
    f.optional("pressedColor", &ButtonLook::pressedColor);
    f.optional("disabledColor", &ButtonLook::disabledColor);
    f.optional("disabledOutline", &ButtonLook::disabledOutline);
    f.optional("disabledText", &ButtonLook::disabledText);
    f.optional("pressedPicture", &ButtonLook::pressedPicture);
    f.optional("disabledPicture", &ButtonLook::disabledPicture);
    f.optional("disabledPole", &ButtonLook::disabledPole);
    f.optional("sink", &ButtonLook::sink);
}

void ButtonLook::created() {
    if (auto* button = node().get<Pressable>()) button->stateChanged.subscribe(this, [this](ButtonState) { show(false); });
}

Element* ButtonLook::body() const {
    if (moving) return moving.get();
    return face ? &face->element() : picture ? &picture->element() : nullptr;
}

void ButtonLook::show(bool isAtOnce) {
    auto* button = node().get<Pressable>();
    ButtonState state = button ? button->state() : ButtonState::rest;
    if (!std::exchange(hasRest, true)) {
        if (face) rest.face = face->color(), rest.outline = face->outlineColor, rest.lower = face->lower, rest.lowerColor = face->lowerColor, rest.shadow = face->shadow;
        if (picture) rest.picture = picture->sprite();
        if (pole) rest.pole = pole->sprite();
        for (Label* label : node().findAllBelow<Label>(Inactive::Include)) texts.emplace_back(label, label->color());
        if (dots && !texts.empty())
            for (Graphic* dot : dots->node().findAllBelow<Graphic>(Inactive::Include)) dot->setColor(texts.front().second);
    }
    bool isPressed = state == ButtonState::pressed, isDisabled = state == ButtonState::disabled;
    if (face) {
        face->setColor(isPressed ? pressedColor.value_or(rest.face) : isDisabled ? disabledColor.value_or(rest.face) : rest.face);
        face->outlineColor = isDisabled ? disabledOutline.value_or(rest.outline) : rest.outline;
        face->lower = isPressed || isDisabled ? 0 : rest.lower;
        face->shadow = isPressed || isDisabled ? FaceShadow::none : rest.shadow;
        face->changed();
    }
    if (picture) {
        auto other = isPressed ? pressedPicture : isDisabled ? disabledPicture : std::optional<PictureName>();
        picture->setSprite(other ? node().world().part<Pictures>().find(other->path) : rest.picture);
    }
    if (pole && disabledPole) pole->setSprite(isDisabled ? node().world().part<Pictures>().find(disabledPole->path) : rest.pole);
    if (disabledText)
        for (auto& [label, color] : texts)
            if (label) label->setColor(isDisabled ? *disabledText : color);
    bool isWorking = state == ButtonState::working;
    if (dots) dots->node().setActive(isWorking);
    if (content) content->setAlpha(isWorking ? 0 : isDisabled && !disabledText ? paleShare : 1);

    float to = isPressed ? sink : 0;
    Element* sinking = body();
    if (!sinking || (to == depth && !motion.isActive())) return;
    auto lower = [this](float now) {
        if (Element* element = body()) element->setNudge({0, -now});
        depth = now;
    };
    motion.kill();
    if (isAtOnce) lower(to);
    else
        motion = tween(this, depth, to, motionOf(*this).ofMove(isPressed ? pressTime : releaseTime), lower)
                     .ease(Ease::outCubic)
                     .onRealTime();
}

void ButtonLook::update() {
    if (!dots || !dots->isActive()) return;
    int bright = int(node().world().time.real / dotTime) % 3, index = 0;
    for (Graphic* dot : dots->node().findAllBelow<Graphic>()) {
        dot->setAlpha(index == bright ? 1 : index == (bright + 1) % 3 ? 0.65f : 0.35f);
        ++index;
    }
}

// --- toggles

void ToggleLook::describe(Fields<ToggleLook>& f) {
    f.optional("on", &ToggleLook::on);
    f.optional("off", &ToggleLook::off);
    f.optional("ball", &ToggleLook::ball);
    f.optional("texts", &ToggleLook::texts);
    f.optional("textOn", &ToggleLook::textOn);
    f.optional("textOff", &ToggleLook::textOff);
}

void ToggleLook::started() {
    auto* toggle = node().get<Toggle>();
    if (!toggle) return;
    toggle->valueShown.subscribe(this, [this](bool isOn) { turn(isOn); });
    show(toggle->isOn() ? 1 : 0);
}

void ToggleLook::turn(bool isOn) {
    motion.kill();
    motion = tween(this, place, isOn ? 1.0f : 0.0f, motionOf(*this).ofFade(switchTime), [this](float share) { show(share); })
                 .ease(Ease::outCubic)
                 .onRealTime();
}

void ToggleLook::show(float share) {
    place = share;
    if (on) on->setAlpha(share);
    if (off) off->setAlpha(1 - share);
    if (textOn && textOff)
        for (auto& text : texts) {
            if (auto* label = dynamic_cast<Label*>(text.get())) label->setColor(lerp(*textOff, *textOn, share));
            else if (text) text->setColor(lerp(*textOff, *textOn, share));
        }
    if (!ball || !ball->parent()) return;
    float way = ball->parent()->width() - ball->width() - 2 * ball->margin().left;
    if (motionOf(*this).isReduced()) share = node().get<Toggle>()->isOn() ? 1 : 0;
    ball->setAnchoredPosition({way * share, ball->anchoredPosition().y});
}

// --- bars

void BarLook::describe(Fields<BarLook>& f) {
    f("bar", &BarLook::bar);
    f.property("share", &BarLook::share, &BarLook::setShare);
    f.property("isWaiting", &BarLook::isWaiting, &BarLook::setWaiting);
}

void BarLook::setShare(float share) {
    wanted = std::clamp(share, 0.0f, 1.0f);
    if (!isAttached() || !isActive()) return setShareAtOnce(wanted);
    motion.kill();
    motion = tween(this, seen, wanted, motionOf(*this).ofMove(growTime), [this](float now) { seen = now, show(); })
                 .ease(Ease::inOutCubic)
                 .onRealTime();
}
void BarLook::setShareAtOnce(float share) {
    motion.kill();
    wanted = seen = std::clamp(share, 0.0f, 1.0f);
    show();
}
void BarLook::setWaiting(bool isWaiting) {
    waits = isWaiting;
    show();
}

void BarLook::show() {
    if (!bar || !bar->parent()) return;
    float share = waits ? 1 : seen, whole = bar->parent()->width(), height = bar->parent()->height();
    bar->node().setActive(share > 0);
    if (Face* face = bar->node().get<Face>()) face->setAlpha(waits ? paleShare : 1);
    // Never narrower than its round ends.
    float width = std::max(whole * share, std::min(whole, height));
    bar->setAnchors({0, 0}, {whole > 0 ? width / whole : share, 1});
    bar->setOffsets(Vec2(0), Vec2(0));
}

void BarLook::update() {
    if (!waits || !bar || motionOf(*this).isReduced()) return;
    if (Face* face = bar->node().get<Face>()) {
        float shift = face->stripeShift - stripeSpeed * node().world().time.realDelta;
        face->setStripeShift(std::fmod(shift, 2 * std::max(1.0f, face->stripes)));
    }
}

}
