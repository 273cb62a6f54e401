#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"

// How controls show what state they are in. They stand on the control's element.
namespace engine {

// Pressed: darker, lower, without shadow. Disabled: its own colours. Working: three dots in place of the text.
class ButtonLook final : public Component {
public:
    Ref<Face> face;
    Ref<Picture> picture;          // instead of a face, with a picture for each state
    Ref<Picture> pole;             // stands beside it, and is only ever disabled
    Ref<Element> moving;           // what goes down; the face's element when none is named
    Ref<CanvasGroup> content;      // what the dots stand in for
    Ref<Element> dots;
    std::optional<Color> pressedColor, disabledColor, disabledOutline, disabledText;
    std::optional<PictureName> pressedPicture, disabledPicture, disabledPole;
    float sink = 5;

    static void describe(Fields<ButtonLook>& f);
    void created() override;
    void started() override { show(true); }
    void update() override;

private:
    struct Rest {
        Color face, outline, lowerColor, text;
        float lower = 0;
        FaceShadow shadow = FaceShadow::none;
        SpritePointer picture, pole;
    };
    void show(bool isAtOnce);
    Element* body() const;
    Rest rest;
    std::vector<std::pair<Ref<Label>, Color>> texts;
    bool hasRest = false;
    Tween motion;
    float depth = 0;
};

// On and off fade into each other; a ball rolls from one end to the other.
class ToggleLook final : public Component {
public:
    Ref<CanvasGroup> on, off;
    Ref<Element> ball;
    std::vector<Ref<Graphic>> texts;  // texts and icons that change their colour
    std::optional<Color> textOn, textOff;

    static void describe(Fields<ToggleLook>& f);
    void started() override;

private:
    void show(float share);
    void turn(bool isOn);
    float place = 0;
    Tween motion;
};

// A bar that fills from the left in stripes. Waiting, its stripes walk.
class BarLook final : public Component {
public:
    Ref<Element> bar;

    float share() const { return wanted; }
    void setShare(float share);      // grows there
    void setShareAtOnce(float share);
    bool isWaiting() const { return waits; }
    void setWaiting(bool isWaiting);

    static void describe(Fields<BarLook>& f);
    void started() override { show(); }
    void update() override;

private:
    void show();
    float wanted = 0, seen = 0;
    bool waits = false;
    Tween motion;
};

}
