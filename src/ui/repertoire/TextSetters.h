#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "ui/widgets/VisibilityManager.h"

// Components that let other parts of a blueprint follow a text, a toggle or a picture.
namespace Game {

// Copies a text to other labels, when it is enabled or whenever the text changes.
class TextValueRelay : public Component {
public:
    Ref<Label> sourceText;  // when none is named, the first call only finds the one on its own node
    std::vector<Ref<Label>> targetTexts;
    bool runConstantly = false;
    Event<> onTextUpdate;
    void UpdateTextValues();
    void enabled() override { UpdateTextValues(); }
    void update() override;
    static void describe(Fields<TextValueRelay>& f);

private:
    std::string previousSourceTextValue;
};
class MatchTypesetValue : public Component {
public:
    Ref<Label> source;
    std::vector<Ref<Label>> targets;
    void update() override;
    static void describe(auto& f) {
        f.optional("source", &MatchTypesetValue::source);
        f.optional("targets", &MatchTypesetValue::targets);
    }

private:
    std::string previousValue;
};

// Reports that a text has changed, at most once in a while of real time.
class TypesetValueChangedParameterSetter : public Component {
public:
    Ref<Label> typesetText;
    Event<> eventMessages;
    std::int64_t minIntervalMilliseconds = 0;
    void started() override;
    void update() override;
    static void describe(Fields<TypesetValueChangedParameterSetter>& f);

private:
    std::string lastValue;
    double lastUpdateTime = -1e9;
};

// Makes its element as large as the letters of a text.
class TypesetValueSizeFitter : public Component {
public:
    Ref<Label> text;
    Ref<Element> rectTransform;  // its own when none is named
    Vec2 padding{0}, offset{0};
    bool updateConstantly = false;
    void OnUpdate();
    void enabled() override { OnUpdate(); }
    void lateUpdate() override;
    static void describe(Fields<TypesetValueSizeFitter>& f);

private:
    std::string previousTextValue;
    Vec2 previousPadding{0}, previousOffset{0};
};

// Gives a text a colour for each state, made from the text's own colour.
class NewTypesetColorSetter : public Component, public IDisableUIWhenInvisible {
public:
    enum class States { idle, disabled, press, hover };
    Ref<Label> typesetLabel;
    States currentState = States::idle;
    void started() override;
    void update() override;
    static void describe(auto& f) {
        f.optional("typesetLabel", &NewTypesetColorSetter::typesetLabel);
        f("currentState", &NewTypesetColorSetter::currentState);
    }

private:
    Color colors[4];
    States previousState = States::idle;
};

class ToggleGroupEventMessenger : public Component {
public:
    Ref<ToggleGroup> toggleGroup;
    Event<> onAnyToggleSelected, onNoToggleSelected;
    void CheckForSelectedToggles();  // in the next frame, when the click has taken effect
    void CheckToggles();
    void CancelDelay();  // cancels a check that waits for the next frame
    void disabled() override { CancelDelay(); }
    static void describe(Fields<ToggleGroupEventMessenger>& f);
};

class ToggleRectSize : public Component {
public:
    Ref<Element> rectTransform;  // its own when none is named
    Vec2 toggledSize{0};
    bool toggle = false;
    void Toggle(bool newState);
    void started() override;
    void update() override;
    static void describe(Fields<ToggleRectSize>& f);

private:
    std::optional<Vec2> originalSize;  // before the first change
    bool lastToggle = false;
};

// Fires events when its toggle goes on or off, and puts that toggle into the group above this component.
class ToggleStateParameterSetter : public Component {
public:
    Ref<Toggle> toggle;
    Event<> toggleOnMessages, toggleOffMessages;  // fired at the start and after each change
    void OnToggleStateChanged(bool newState);
    void started() override;
    static void describe(Fields<ToggleStateParameterSetter>& f);

private:
    bool lastIsOnState = false;
};

class SimpleImageColorSetter : public Component {
public:
    Ref<Graphic> image;
    int activeColor = 1;  // 1 to 5
    Color color1{1, 1, 1, 1}, color2{1, 1, 1, 1}, color3{1, 1, 1, 1}, color4{1, 1, 1, 1}, color5{1, 1, 1, 1};
    void changeToColor(int colorNumber);
    void enabled() override { changeToColor(activeColor); }
    static void describe(Fields<SimpleImageColorSetter>& f);
};

// --- pictures

class ImageBinder : public Component {
public:
    Ref<Picture> sourceImage;
    std::vector<Ref<Picture>> targetImages;
    void started() override;
    void update() override;
    static void describe(auto& f) {
        f.optional("sourceImage", &ImageBinder::sourceImage);
        f.optional("targetImages", &ImageBinder::targetImages);
    }

private:
    SpritePointer lastImage;
};
class ImageFillToAnchor : public Component {
public:
    Ref<Picture> filledImage;
    Ref<Element> rectTransform;
    void created() override { update(); }
    void update() override;
    static void describe(auto& f) {
        f("filledImage", &ImageFillToAnchor::filledImage);
        f("rectTransform", &ImageFillToAnchor::rectTransform);
    }

private:
    float lastFill = -1;
};
// A picture with a border at its ends only, which keeps the ends round at any height. With `isShadow` it reaches beyond
// its pill.
class PillImage : public Picture {
public:
    bool isShadow = false;
    Ref<Element> heightRect;  // the pill's element; its own when none is named
    void started() override { reachBeyond(); }
    void lateUpdate() override;
    static void describe(Fields<PillImage>& f);

private:
    void reachBeyond();
    float reachedFor = 0;  // the pill's height when the shadow was last fitted
};
class ImageSwapper : public Component {
public:
    bool swap = false;
    PictureName sprite2;
    void SwapImage(bool swapIt);
    void update() override;
    static void describe(Fields<ImageSwapper>& f);

private:
    SpritePointer sprite1;
    bool checkSwap = false;
};

// Moves the visible part of a picture, by itself or with four numbers that states animate.
class RawImageUVAnimator : public Component {
public:
    Vec2 uvAnimationRate{1, 0}, uvOffset{0};  // in picture widths and heights; the rate is for a second of game time
    void lateUpdate() override;
    static void describe(auto& f) {
        f("uvAnimationRate", &RawImageUVAnimator::uvAnimationRate);
        f("uvOffset", &RawImageUVAnimator::uvOffset);
    }
};
class RawImageUVScroller : public Component, public IDisableUIWhenInvisible {
public:
    Ref<Picture> rawImage;
    float xScrollAmount = 0, yScrollAmount = 0, tileWidth = 1, tileHeight = 1;
    void update() override;
    static void describe(Fields<RawImageUVScroller>& f);

private:
    Vec4 last{0};  // something else may move the picture meanwhile
};

}
