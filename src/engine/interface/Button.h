#pragma once
#include "engine/interface/Element.h"
#include "engine/interface/PointerEvent.h"
#include "engine/object/Event.h"

namespace engine {

enum class ButtonState { rest, pressed, disabled, working };

// Anything that can be pressed: the base of buttons, toggles and sliders. Classes that override the handlers call these
// as well.
class Pressable : public Component, public PressHandler, public HoverHandler {
public:
    bool interactable() const { return isOpen; }  // its own flag only
    void setInteractable(bool interactable);
    bool canBePressed() const;  // with the groups above it
    ButtonState state() const { return current; }
    Event<ButtonState> stateChanged;  // for its look
    std::optional<ButtonState> look() const { return fixed; }
    // Shows it whatever happens: for pictures.
    void setLook(std::optional<ButtonState> state) { fixed = state, refresh(); }

    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent& event) override;
    void pointerEntered(PointerEvent& event) override;
    void pointerLeft(PointerEvent& event) override;

    Element& element() const { return Element::on(node()); }
    void created() override { Element::on(node()); }
    void enabled() override { refresh(); }
    void disabled() override;

protected:
    void refresh();
    bool isWorkingNow = false;

private:
    bool isOpen = true, isHeld = false, isLeft = false;
    ButtonState current = ButtonState::rest;
    std::optional<ButtonState> fixed;
};

class Button : public Pressable, public ClickHandler {
public:
    Event<> onClick;
    void pointerClicked(PointerEvent& event) override;
    void click();  // as if it had been pressed, when it can be

    bool isWorking() const { return isWorkingNow; }  // shows that an answer is awaited, and takes no more
    void setWorking(bool isWorking) { isWorkingNow = isWorking, refresh(); }

    static void describe(Fields<Button>& f);
};

class ToggleGroup;

class Toggle : public Pressable, public ClickHandler {
public:
    Event<bool> onValueChanged;
    Event<bool> valueShown;  // for its look: silent changes too
    bool isOn() const { return on; }
    void setOn(bool isOn);
    void setOnSilently(bool isOn);
    void pointerClicked(PointerEvent& event) override;

    Ref<ToggleGroup> group;  // of which only one is on; found above it
    Ref<Component> graphic;  // shown while it is on, if there is one

    void created() override;
    void enabled() override;
    void destroyed() override;
    static void describe(Fields<Toggle>& f);

private:
    void show();
    bool on = false;
};

// Of all toggles below it, one is on at a time. A click on that one leaves it on, unless none may be on.
class ToggleGroup final : public Component {
public:
    bool allowsNone = false, allowsSeveral = false;
    bool tellsAgain = false;  // also of a click on the one that is on
    Event<int> onSelected;    // by a click, with its index

    // In the order in which they came.
    const std::vector<Toggle*>& toggles() const { return members; }
    int selected() const;    // the first that is on, or -1
    void select(int index);  // without telling anybody, also before it has come; -1 or beyond them: none
    void add(Toggle& toggle);
    void remove(Toggle& toggle);
    static void describe(Fields<ToggleGroup>& f);

private:
    friend class Toggle;
    void clicked(Toggle& toggle, bool wasOn);
    std::vector<Toggle*> members;
    int awaited = -1;
};

class Slider : public Pressable, public DragHandler {
public:
    enum class Direction { right, left, up, down };

    Event<float> onValueChanged;
    float least = 0, most = 1;
    bool wholeNumbers = false;
    Direction direction = Direction::right;
    Ref<Element> handle;  // moves within its parent
    Ref<Element> bar;     // grows within its parent

    float value() const { return number; }
    float share() const { return most > least ? (number - least) / (most - least) : 0; }  // 0 to 1
    void setValue(float value);
    void setValueSilently(float value);
    void setRange(float from, float to) { least = from, most = to, setValue(number); }

    void pointerDown(PointerEvent& event) override;
    void dragBegan(PointerEvent&) override {}
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent&) override {}
    void started() override { show(); }
    static void describe(Fields<Slider>& f);

private:
    void follow(const PointerEvent& event);
    void show();
    float number = 0;
};

}
