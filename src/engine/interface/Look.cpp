#include "engine/interface/Look.h"

#include "engine/interface/Pictures.h"
#include "engine/math/Palette.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<ButtonLook> buttonLookClass("ButtonLook");
const ComponentClass<ToggleLook> toggleLookClass("ToggleLook");
const ComponentClass<SliderLook> sliderLookClass("SliderLook");
const ComponentClass<BarLook> barLookClass("BarLook");

constexpr Seconds pressTime{0.08}, releaseTime{0.14}, switchTime{0.18}, growTime{0.5};
constexpr Color litTrack = Palette::cream.withAlpha(0.26f);
constexpr float paleShare = 0.55f;  // of what is disabled without a colour for that
constexpr float paleTrack = 0.35f;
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
    f.optional("line", &ButtonLook::line);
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
    // A later change of state moves the button there, while started sets the first state at once.
    // Without a Pressable on the node nothing is listened to, and show takes the button to be at
    // rest.
    if (auto* button = node().get<Pressable>())
        button->stateChanged.subscribe(this, [this](ButtonState) { show(false); });
}

void ButtonLook::started() {
    // Pictures lets go of a sprite that nobody else has held for some seconds. Keeping these in
    // `ready` leaves them loaded for as long as the look lives, so that showPictures finds them
    // without reading a file.
    for (auto& name : {pressedPicture, disabledPicture, disabledPole})
        if (name) ready.push_back(world().part<Pictures>().find(name->path));
    show(true);
}

// What sinkTo moves: `moving` if it is named, else the element of the face, else that of the
// picture. With none of them it is null, and the button does not sink.
Element* ButtonLook::body() const {
    if (moving) return moving.get();
    return face ? &face->element() : picture ? &picture->element() : nullptr;
}

void ButtonLook::show(bool isAtOnce) {
    auto* button = node().get<Pressable>();
    const ButtonState state = button ? button->state() : ButtonState::rest;
    const bool isDisabled = state == ButtonState::disabled, isWorking = state == ButtonState::working;
    if (face) showFace(*face, state);
    showPictures(state);
    showTexts(isDisabled);
    // Transparent black hides the line without making its node inactive; its own colour comes back
    // with the next state that is not disabled.
    if (line)
        lineColor.show(line->color(), isDisabled ? std::optional(Color(0, 0, 0, 0)) : std::nullopt,
                       [this](Color color) { line->setColor(color); });
    // The dots take the colour that the first label has at this moment. So this stands after
    // showFace and showTexts, which may have changed it.
    if (dots && isWorking)
        if (Label* label = node().findBelow<Label>(Inactive::Include))
            for (Graphic* dot : dots->node().findAllBelow<Graphic>(Inactive::Include)) dot->setColor(label->color());
    if (dots) dots->node().setActive(isWorking);
    // While working, the content is hidden but keeps its place. Disabled, it pales as a whole only
    // if no `disabledText` is given; otherwise showTexts colours the letters, and paling them too
    // would weaken that colour.
    if (content) content->setAlpha(isWorking ? 0 : isDisabled && !disabledText ? paleShare : 1);
    sinkTo(state == ButtonState::pressed ? sink : 0, isAtOnce);
}

void ButtonLook::showFace(Face& shown, ButtonState state) {
    const bool isPressed = state == ButtonState::pressed, isDisabled = state == ButtonState::disabled;
    const bool isFlat = isPressed || isDisabled;
    auto when = [](bool isWanted, auto value) { return isWanted ? std::optional(value) : std::nullopt; };
    // Makes a setter for a plain field of the face. Such fields do not ask for a new drawing
    // themselves, therefore `changed` is called once at the end.
    auto set = [&shown](auto Face::*member) { return [&shown, member](const auto& value) { shown.*member = value; }; };
    faceColor.show(shown.color(),
                   isPressed    ? pressedColor
                   : isDisabled ? disabledColor
                                : std::nullopt,
                   [&shown](Color color) { shown.setColor(color); });
    outlineColor.show(shown.outlineColor, isDisabled ? disabledOutline : std::nullopt, set(&Face::outlineColor));
    lower.show(shown.lower, when(isFlat, 0.0f), set(&Face::lower));
    shadow.show(shown.shadow, when(isFlat, FaceShadow::none), set(&Face::shadow));
    isLit.show(shown.isLit, when(isFlat, false), set(&Face::isLit));
    shown.changed();
}

void ButtonLook::showPictures(ButtonState state) {
    const bool isPressed = state == ButtonState::pressed, isDisabled = state == ButtonState::disabled;
    // A state without a picture name gives an empty optional, so the picture's own sprite stays or
    // returns.
    auto named = [this](const std::optional<PictureName>& name) {
        return name ? std::optional(node().world().part<Pictures>().find(name->path)) : std::nullopt;
    };
    if (picture) {
        shade.show(picture->shade, isPressed || isDisabled ? std::optional(0.0f) : std::nullopt,
                   [this](float dark) { picture->shade = dark; });
        sprite.show(picture->sprite(),
                    isPressed    ? named(pressedPicture)
                    : isDisabled ? named(disabledPicture)
                                 : std::nullopt,
                    [this](const SpritePointer& other) { picture->setSprite(other); });
        picture->changed();
    }
    if (pole)
        poleSprite.show(pole->sprite(), isDisabled ? named(disabledPole) : std::nullopt,
                        [this](const SpritePointer& other) { pole->setSprite(other); });
}

// Letters, and signs of the icon typeface.
void ButtonLook::showTexts(bool isDisabled) {
    if (!disabledText) return;
    // Gathered when the button becomes disabled, inactive ones included, so that labels made since
    // the last time are found. While the list has entries it is not gathered again.
    if (isDisabled && texts.empty())
        for (Graphic* graphic : node().findAllBelow<Graphic>(Inactive::Include)) {
            auto* sign = dynamic_cast<Picture*>(graphic);
            if (dynamic_cast<Label*>(graphic) || (sign && sign->sprite() && sign->sprite()->isIcon()))
                texts.emplace_back(graphic, Replaced<Color>());
        }
    // On the way back the wanted colour is empty and each Replaced restores its own. The list may
    // be cleared only after that, since the saved colours are in it. A graphic that is gone by now
    // is passed over.
    for (auto& [graphic, color] : texts)
        if (graphic)
            color.show(graphic->color(), isDisabled ? disabledText : std::nullopt, [&graphic = *graphic](Color wanted) {
                if (auto* label = dynamic_cast<Label*>(&graphic))
                    label->setColor(wanted);
                else
                    graphic.setColor(wanted);
            });
    if (!isDisabled) texts.clear();
}

void ButtonLook::sinkTo(float to, bool isAtOnce) {
    // Being at the goal is not enough to stop here: if a press is let go before its tween has made
    // a step, depth is still 0, but the tween would go on to `sink`. It has to be killed below.
    if (!body() || (to == depth && !motion.isActive())) return;
    auto lower = [this](float now) {
        // The body is asked for anew at each step, as it may have gone while the tween runs.
        // `depth` follows what is shown, so the next movement starts there.
        if (Element* element = body()) element->setNudge({0, -now});
        depth = now;
    };
    motion.kill();
    if (isAtOnce)
        lower(to);
    else
        motion = tween(this, depth, to, motionOf(*this).ofMove(to > depth ? pressTime : releaseTime), lower)
                     .ease(Ease::outCubic)
                     .onRealTime();
}

void ButtonLook::update() {
    if (!dots || !dots->isActive()) return;
    // The brightest dot moves on every 0.4 seconds, and the one that comes next is half lit
    // already. At 1.0 seconds, 1.0 / 0.4 gives 2: the third dot has 1, the first 0.65 and the
    // second 0.35.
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
    f.optional("held", &ToggleLook::held);
    f.optional("whole", &ToggleLook::whole);
    f.optional("ball", &ToggleLook::ball);
    f.optional("texts", &ToggleLook::texts);
    f.optional("textOn", &ToggleLook::textOn);
    f.optional("textOff", &ToggleLook::textOff);
}

void ToggleLook::started() {
    auto* toggle = node().get<Toggle>();
    if (!toggle) return;
    // Later values fade through turn; the present one is set below without a movement, so that a
    // toggle that is on does not roll there when it first appears.
    toggle->valueShown.subscribe(this, [this](bool isOn) { turn(isOn); });
    toggle->stateChanged.subscribe(this, [this](ButtonState state) { showState(state); });
    show(toggle->isOn() ? 1 : 0);
    showState(toggle->state());
}

void ToggleLook::showState(ButtonState state) {
    if (held) held->setAlpha(state == ButtonState::pressed ? 1 : 0);
    const float pale = ball ? paleTrack : paleShare;  // the ball stays, so that the track does not shine through it
    if (whole) whole->setAlpha(state == ButtonState::disabled ? pale : 1);
}

void ToggleLook::turn(bool isOn) {
    motion.kill();
    motion =
        tween(this, place, isOn ? 1.0f : 0.0f, motionOf(*this).ofFade(switchTime), [this](float share) { show(share); })
            .ease(Ease::outCubic)
            .onRealTime();
}

// `share` runs from 0 for off to 1 for on. This needs a Toggle on the node for the ball; started
// returns before the first call if there is none.
void ToggleLook::show(float share) {
    place = share;
    if (on) on->setAlpha(share);
    if (off) off->setAlpha(1 - share);
    if (textOn && textOff)
        for (auto& text : texts) {
            if (auto* label = dynamic_cast<Label*>(text.get()))
                label->setColor(lerp(*textOff, *textOn, share));
            else if (text)
                text->setColor(lerp(*textOff, *textOn, share));
        }
    if (!ball || !ball->parent()) return;
    // The way the ball can roll, with its left margin kept free at both ends. In a parent 100
    // wide, a ball of 40 with a margin of 5 has 100 - 40 - 10 = 50 to go, and stands at 25 when
    // share is 0.5.
    float way = ball->parent()->width() - ball->width() - 2 * ball->margin().left;
    // With reduced motion the ball jumps to its end at the first step, while the colours and
    // groups above still fade.
    if (motionOf(*this).isReduced()) share = node().get<Toggle>()->isOn() ? 1 : 0;
    ball->setAnchoredPosition({way * share, ball->anchoredPosition().y});
}

// --- sliders

void SliderLook::created() {
    if (auto* slider = node().get<Slider>()) slider->stateChanged.subscribe(this, [this](ButtonState) { show(); });
}

void SliderLook::show() {
    auto* slider = node().get<Slider>();
    if (!slider) return;
    const bool isDisabled = slider->state() == ButtonState::disabled;
    for (Graphic* graphic : node().findAllBelow<Graphic>(Inactive::Include)) graphic->setGreyed(isDisabled);
    if (whole) whole->setAlpha(isDisabled ? paleShare : 1);
    if (!slider->handle) return;
    Node& handle = slider->handle->node();
    const float to = slider->state() == ButtonState::pressed ? heldScale : 1, from = handle.localScale().x;
    // Killed before the comparison: a handle that has not begun to grow has scale 1 already when
    // it is let go, but its tween would still make it larger.
    motion.kill();
    if (from == to) return;
    motion = tween(this, from, to, motionOf(*this).ofMove(to > from ? pressTime : releaseTime),
                   [this](float scale) {
                       // Slider and handle are looked up at each step, since either may be gone
                       // before the tween ends.
                       if (auto* slider = node().get<Slider>(); slider && slider->handle)
                           slider->handle->node().setLocalScale(Vec3(scale, scale, 1));
                   })
                 .ease(Ease::outCubic)
                 .onRealTime();
}

// --- bars

void BarLook::describe(Fields<BarLook>& f) {
    f.optional("bar", &BarLook::bar);
    f.optional("track", &BarLook::track);
    f.optional("filling", &BarLook::filling);
    f.optional("least", &BarLook::least);
    // These two go through their setters, so that a share from a blueprint is clamped and shown as
    // one from code is.
    f.property("share", &BarLook::share, &BarLook::setShare);
    f.property("isWaiting", &BarLook::isWaiting, &BarLook::setWaiting);
}

void BarLook::setShare(float share) {
    wanted = std::clamp(share, 0.0f, 1.0f);
    // A bar that cannot be seen yet takes its share without growing. `wanted` is set in both
    // cases, so share() gives the goal even while `seen` is still on its way.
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

void BarLook::started() {
    const Ground* ground = node().findAbove<Ground>();
    // Dark ground is known by the bright letters on it.
    const bool isDark = ground && ground->text.r + ground->text.g + ground->text.b > 1.5f;
    if (Face* face = bar ? bar->node().get<Face>() : nullptr; face && track && isDark) {
        face->setColor(Palette::litMown), face->secondColor = Palette::litMownStripe;
        // The track itself gets the pale light, and what lies below it is made transparent.
        for (Graphic* part : track->node().findAllBelow<Graphic>())
            part->setColor(litTrack.withAlpha(part == track.get() ? litTrack.a : 0));
    }
    show();
}

void BarLook::show() {
    // Waiting shows a full bar but leaves `seen` alone, so the real share is back as soon as the
    // waiting ends.
    float share = waits ? 1 : seen;
    if (filling) filling->setFillAmount(share);
    if (!bar || !bar->parent()) return;
    if (bar->parent()->width() <= 0) bar->parent()->layOutNow();  // the screen may have been built just now
    float whole = bar->parent()->width(), height = bar->parent()->height();
    bar->node().setActive(share > 0);
    // show runs at each step of the growing, so the face is touched only when its transparency
    // really differs. The stripes have a colour of their own and need the same alpha.
    if (Face* face = bar->node().get<Face>(); face && face->alpha() != (waits ? paleShare : 1)) {
        face->secondColor.a = waits ? paleShare : 1;
        face->setAlpha(waits ? paleShare : 1);
    }
    // A bar that is not empty is at least as wide as it is high, or as `least`, but never wider
    // than the whole. With a whole of 200, a height of 20 and a share of 0.05, 10 becomes 20, and
    // the right anchor is 0.1.
    float width = std::max(whole * share, std::min(whole, std::max(height, least)));
    bar->setAnchors({0, 0}, {whole > 0 ? width / whole : share, 1});
    bar->setOffsets(Vec2(0), Vec2(0));
}

void BarLook::update() {
    if (!waits || !bar || motionOf(*this).isReduced()) return;
    if (Face* face = bar->node().get<Face>()) {
        // The pattern repeats after two stripes, so the shift is wrapped there and does not lose
        // precision over time. Stripes of 20 wrap at 40 units, after about 0.7 seconds. The floor
        // of 1 keeps fmod from dividing by zero.
        float shift = face->stripeShift - stripeSpeed * node().world().time.realDelta;
        face->setStripeShift(std::fmod(shift, 2 * std::max(1.0f, face->stripes)));
    }
}

}
