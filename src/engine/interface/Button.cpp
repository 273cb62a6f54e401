/*
 * Turns presses, hovering, clicks and drags into the states and values of buttons, toggles and
 * sliders. The pointer handlers keep a few flags in Pressable, from which refresh() derives one
 * ButtonState and announces it when it differs. A toggle joins its group when enabled; setOn()
 * keeps the group's rule, while the silent setters bypass it. A slider turns the pointer's place
 * into a number, and the number back into anchors for its handle and bar.
 */
#include "engine/interface/Button.h"

#include "engine/interface/Group.h"

namespace engine {

namespace {
const ComponentClass<Button> buttonClass("Button");
const ComponentClass<Toggle> toggleClass("Toggle");
const ComponentClass<ToggleGroup> toggleGroupClass("ToggleGroup");
const ComponentClass<Slider> sliderClass("Slider");
}

// --- what all have in common

bool Pressable::canBePressed() const {
    if (!isOpen || !isActive()) return false;
    // The climb begins at its own node. A group that ignores those above it still has its own say,
    // since its flag is read before the loop ends; inactive groups have none.
    for (Node* above = &node(); above; above = above->parent()) {
        auto* group = above->get<CanvasGroup>();
        if (!group || !group->isActive()) continue;
        if (!group->interactable) return false;
        if (group->ignoresParentGroups) break;
    }
    return true;
}

void Pressable::setInteractable(bool interactable) {
    isOpen = interactable;
    refresh();
}

// The first case that holds wins: a closed button that is working shows disabled. Groups above are
// not asked here. The new state is stored before the event goes out, so a listener that reads
// state() finds it.
void Pressable::refresh() {
    ButtonState next = !isOpen             ? ButtonState::disabled
                       : isWorkingNow      ? ButtonState::working
                       : isHeld && !isLeft ? ButtonState::pressed
                                           : ButtonState::rest;
    if (fixed) next = *fixed;
    if (std::exchange(current, next) != next) stateChanged(next);
}

void Pressable::pointerDown(PointerEvent& event) {
    if (event.button != 0 || !canBePressed()) return;
    isHeld = true, isLeft = false;
    refresh();
}
void Pressable::pointerUp(PointerEvent&) {
    isHeld = false;
    refresh();
}
void Pressable::pointerEntered(PointerEvent&) {
    isLeft = false;
    refresh();
}
// isHeld stays, so coming back with the button still down shows pressed again.
void Pressable::pointerLeft(PointerEvent&) {
    isLeft = true;
    refresh();
}
void Pressable::disabled() {
    isHeld = false;
    refresh();
}

// --- buttons

void Button::describe(Fields<Button>& f) {
    f.event("onClick", &Button::onClick);
    f.property("interactable", &Pressable::interactable, &Pressable::setInteractable);
    f.property("look", &Pressable::look, &Pressable::setLook);
    f.property("isWorking", &Button::isWorking, &Button::setWorking);
    f.method("click", &Button::click);
}

void Button::click() {
    // canBePressed() does not look at isWorkingNow, hence the second test.
    if (canBePressed() && !isWorkingNow) onClick();
}
void Button::pointerClicked(PointerEvent& event) {
    if (event.button == 0) click();
}

// --- toggles

void Toggle::describe(Fields<Toggle>& f) {
    f.event("onValueChanged", &Toggle::onValueChanged);
    f.property("isOn", &Toggle::isOn, &Toggle::setOn);
    f.property("interactable", &Pressable::interactable, &Pressable::setInteractable);
    f.property("look", &Pressable::look, &Pressable::setLook);
    f.optional("group", &Toggle::group);
    f.optional("graphic", &Toggle::graphic);
}

void Toggle::created() {
    Pressable::created();
    if (!group) group = node().findAbove<ToggleGroup>();
}
void Toggle::enabled() {
    Pressable::enabled();
    // The group may switch this one on while it joins; show() then brings the graphic in line,
    // also without a group.
    if (group) group->add(*this);
    show();
}
void Toggle::destroyed() {
    if (group) group->remove(*this);
}

void Toggle::pointerClicked(PointerEvent& event) {
    if (event.button != 0 || !canBePressed()) return;
    const bool wasOn = on;
    setOn(!on);
    // setOn() may have refused to switch off, so the group gets the value from before to compare
    // with.
    if (group) group->clicked(*this, wasOn);
}

void Toggle::setOn(bool isOn) {
    if (on == isOn) return;
    // Where the group needs one on, switching off is refused, but not for a toggle that is
    // inactive or detached.
    if (group && !isOn && !group->allowsNone && isAttached() && isActive()) return;
    setOnSilently(isOn);
    // This one is already on when the others go off, and their events come before its own. The
    // loop takes a copy because a listener may add or remove toggles, which would invalidate
    // iterators into members.
    if (group && isOn && !group->allowsSeveral)
        for (Toggle* other : std::vector(group->members))
            if (other != this && other->on) {
                other->setOnSilently(false);
                other->onValueChanged(false);
            }
    onValueChanged(isOn);
}

void Toggle::setOnSilently(bool isOn) {
    on = isOn;
    show();
    valueShown(isOn);
}
void Toggle::show() {
    if (graphic) graphic->node().setActive(on);
}

void ToggleGroup::describe(Fields<ToggleGroup>& f) {
    f.optional("allowsNone", &ToggleGroup::allowsNone);
    f.optional("allowsSeveral", &ToggleGroup::allowsSeveral);
    f.optional("tellsAgain", &ToggleGroup::tellsAgain);
    f.property("selected", &ToggleGroup::selected, &ToggleGroup::select);
    f.event("onSelected", &ToggleGroup::onSelected);
}

// Joining twice changes nothing, as toggles come here whenever they are enabled. A selection made
// too early is caught up on: after select(2) on an empty group, the third toggle finds two members
// and is switched on silently, unless one is on already.
void ToggleGroup::add(Toggle& toggle) {
    if (std::ranges::find(members, &toggle) != members.end()) return;
    const bool isAwaited = int(members.size()) == awaited && std::ranges::none_of(members, &Toggle::isOn);
    members.push_back(&toggle);
    toggle.group = this;
    if (isAwaited) toggle.setOnSilently(true);
}
void ToggleGroup::remove(Toggle& toggle) {
    std::erase(members, &toggle);
    toggle.group = nullptr;
}

int ToggleGroup::selected() const {
    auto found = std::ranges::find_if(members, &Toggle::isOn);
    return members.empty() ? awaited : found == members.end() ? -1 : int(found - members.begin());
}
// Bypasses the rule in setOn(), so -1 can leave none on even without allowsNone. With
// allowsSeveral the others keep their value.
void ToggleGroup::select(int index) {
    awaited = index;
    for (int i = 0; i < int(members.size()); ++i)
        if (i == index || !allowsSeveral) members[std::size_t(i)]->setOnSilently(i == index);
}

void ToggleGroup::clicked(Toggle& toggle, bool wasOn) {
    if (toggle.isOn() && (!wasOn || tellsAgain)) onSelected(int(std::ranges::find(members, &toggle) - members.begin()));
}

// --- sliders

void Slider::describe(Fields<Slider>& f) {
    f.event("onValueChanged", &Slider::onValueChanged);
    f.optional("least", &Slider::least);
    f.optional("most", &Slider::most);
    f.optional("wholeNumbers", &Slider::wholeNumbers);
    f.optional("direction", &Slider::direction);
    f.property("value", &Slider::value, &Slider::setValue);
    f.property("interactable", &Pressable::interactable, &Pressable::setInteractable);
    f.property("look", &Pressable::look, &Pressable::setLook);
    f.optional("handle", &Slider::handle);
    f.optional("bar", &Slider::bar);
}

void Slider::setValue(float value) {
    float before = number;
    setValueSilently(value);
    if (number != before) onValueChanged(number);
}

void Slider::setValueSilently(float value) {
    if (wholeNumbers) value = std::round(value);
    number = std::clamp(value, std::min(least, most), std::max(least, most));
    show();
}

void Slider::show() {
    if (!isAttached() || !node().isAwake()) return;
    bool isUpright = direction == Direction::up || direction == Direction::down;
    bool isTurned = direction == Direction::left || direction == Direction::down;
    int axis = isUpright ? 1 : 0;
    float at = isTurned ? 1 - share() : share();
    if (handle) {
        // Both anchors meet in one point, which ends any stretching between them; so the extent is
        // read first and written back as a fixed size.
        Vec2 anchor = handle->anchorMin();
        anchor[axis] = at;
        Vec2 size = handle->extent();
        handle->setAnchors(anchor, anchor);
        if (size.x > 0) handle->setSizeDelta(size);
    }
    if (bar) {
        // A share of 0.25 fills 0 to 0.25 towards the right, and 0.75 to 1 towards the left.
        Vec2 from(0), to(1);
        (isTurned ? from : to)[axis] = at;
        bar->setAnchors(from, to);
        bar->setOffsets(Vec2(0), Vec2(0));
    }
}

void Slider::pointerDown(PointerEvent& event) {
    Pressable::pointerDown(event);
    if (event.button == 0 && canBePressed()) follow(event);
}
void Slider::dragged(PointerEvent& event) {
    if (canBePressed()) follow(event);
}

// Measures along the parent in which the handle or bar moves. A point 50 into a track 200 wide
// gives 0.25, so 2.5 between 0 and 10, or 7.5 towards the left. The size counts as at least 1,
// which avoids dividing by zero.
void Slider::follow(const PointerEvent& event) {
    Element* track = handle ? handle->parent() : bar ? bar->parent() : &element();
    Rect box = track->rect();
    Vec2 at = (Vec2(track->node().toLocal(Vec3(event.point, 0))) - box.min) / glm::max(box.size(), Vec2(1));
    float place = direction == Direction::up || direction == Direction::down ? at.y : at.x;
    if (direction == Direction::left || direction == Direction::down) place = 1 - place;
    setValue(least + (most - least) * std::clamp(place, 0.0f, 1.0f));
}

}
