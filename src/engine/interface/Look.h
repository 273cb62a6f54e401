#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "engine/interface/TextField.h"

namespace engine {

// A value that gives way to another for a while, as a button's colour while it is pressed. What others set meanwhile
// stays.
template <class T>
class Replaced {
public:
    // Without a wanted value the own one comes back.
    template <class Set>
    void show(const T& current, const std::optional<T>& wanted, Set set) {
        if (own && !(current == shown)) own.reset();
        if (wanted) {
            if (!own) own = current;
            shown = *wanted;
            if (!(current == shown)) set(shown);
        } else if (own) {
            set(*std::exchange(own, {}));
        }
    }

private:
    std::optional<T> own;
    T shown{};
};

// How controls show what state they are in. They stand on the control's element.
// Pressed: darker, lower, without shadow. Disabled: its own colours. Working: three dots in place of the text.
class ButtonLook final : public Component {
public:
    Ref<Face> face;
    Ref<Picture> picture;      // instead of a face, with a picture for each state
    Ref<Picture> pole;         // stands beside it, and is only ever disabled
    Ref<Element> moving;       // what goes down; the face's element when none is named
    Ref<CanvasGroup> content;  // what the dots stand in for
    Ref<Element> dots;
    Ref<Graphic> line;  // gone while disabled
    // `disabledText` colours signs, too.
    std::optional<Color> pressedColor, disabledColor, disabledOutline, disabledText;
    std::optional<PictureName> pressedPicture, disabledPicture, disabledPole;
    float sink = 5;

    static void describe(Fields<ButtonLook>& f);
    void created() override;
    void started() override;
    void update() override;

private:
    void show(bool isAtOnce);
    void showFace(Face& shown, ButtonState state);
    void showPictures(ButtonState state);
    void showTexts(bool isDisabled);
    void sinkTo(float depth, bool isAtOnce);
    Element* body() const;

    Replaced<Color> faceColor, outlineColor, lineColor;
    Replaced<float> lower, shade;
    Replaced<FaceShadow> shadow;
    Replaced<bool> isLit;
    Replaced<SpritePointer> sprite, poleSprite;
    std::vector<std::pair<Ref<Graphic>, Replaced<Color>>> texts;
    std::vector<SpritePointer> ready;  // of the other states: a press shows at once
    Tween motion;
    float depth = 0;
};

// On and off fade into each other; a ball rolls from one end to the other. Disabled, the whole pales.
class ToggleLook final : public Component {
public:
    Ref<CanvasGroup> on, off;
    Ref<CanvasGroup> held;   // shown while it is pressed
    Ref<CanvasGroup> whole;  // what pales
    Ref<Element> ball;
    std::vector<Ref<Graphic>> texts;  // texts and icons that change their colour
    std::optional<Color> textOn, textOff;

    void finish() { motion.finish(); }  // shows at once what it is now
    static void describe(Fields<ToggleLook>& f);
    void started() override;

private:
    void show(float share);
    void showState(ButtonState state);
    void turn(bool isOn);
    float place = 0;
    Tween motion;
};

// The handle grows under the finger. Disabled, the whole pales and loses its colour.
class SliderLook final : public Component {
public:
    Ref<CanvasGroup> whole;  // what pales
    float heldScale = 1.24f;
    static void describe(auto& f) {
        f.optional("whole", &SliderLook::whole), f.optional("heldScale", &SliderLook::heldScale);
    }
    void created() override;
    void started() override { show(); }

private:
    void show();
    Tween motion;
};

// A bar that fills from the left in stripes, or a picture that does. Waiting, its stripes walk.
class BarLook final : public Component {
public:
    Ref<Element> bar;
    Ref<Graphic> track;    // on dark ground both are lit
    Ref<Picture> filling;  // instead of a bar that grows, a picture that is shown as far as it is full
    float least = 0;       // units of a bar that is not empty; its round ends in any case

    float share() const { return wanted; }
    void setShare(float share);  // grows there
    void setShareAtOnce(float share);
    bool isWaiting() const { return waits; }
    void setWaiting(bool isWaiting);

    static void describe(Fields<BarLook>& f);
    void started() override;
    void update() override;

private:
    void show();
    float wanted = 0, seen = 0;
    bool waits = false;
    Tween motion;
};

// Shows on a text field's frame whether somebody writes there, whether what stands there is wrong, and whether it is
// closed.
class FieldLook final : public Component {
public:
    Ref<Face> face;
    Ref<Label> sentence;   // says what is wrong
    Ref<Element> warning;  // holds it, with a sign; there only then
    Color writingOutline, errorOutline, disabledOutline, disabledColor, disabledText;

    static void describe(Fields<FieldLook>& f);
    void created() override;
    void started() override { show(); }

private:
    void show();
    Replaced<Color> outlineColor, color, textColor;
    Replaced<float> outline;
};

}
