/*
 * Slides a list into its window and out again, and fits the window to the height of the list.
 * Adding or removing an entry only marks the list as dirty; the next update or toggle lays it out
 * once, however many entries changed. A toggle flips the state, slides from wherever the content
 * is now, and then tells the trigger and the listeners.
 */
#include "ui/repertoire/UIDropdown.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {
const ComponentClass<UIDropdown> uiDropdownClass("UIDropdown");
}

void UIDropdown::describe(Fields<UIDropdown>& f) {
    f.optional("trigger", &UIDropdown::trigger);
    f.optional("listItem", &UIDropdown::listItem);
    f.optional("viewport", &UIDropdown::viewport);
    f.optional("content", &UIDropdown::content);
    f.optional("viewportPadding", &UIDropdown::viewportPadding);
    f.optional("animationLength", &UIDropdown::animationLength);
    f.optional("reverseAnimation", &UIDropdown::reverseAnimation);
    f.event("onDropDownToggled", &UIDropdown::onDropDownToggled);
    f.method("toggleDropDown", &UIDropdown::toggleDropDown);
}

void UIDropdown::created() {
    if (!content) content = Element::on(node());
    if (!viewport) viewport = content->parent();
}

// One window height hides the content, so this is right only after updateViewport has set that
// height: 300 gives a y of 300, or -300 when reversed. It needs a viewport.
Vec2 UIDropdown::closedPlace() const { return {0, reverseAnimation ? -viewport->height() : viewport->height()}; }

void UIDropdown::update() {
    if (std::exchange(_listDirty, false) && viewport && content) updateViewport();
}

void UIDropdown::updateViewport() {
    content->layOutNow();
    viewport->setSizeAlong(Element::Y, content->height() + viewportPadding);
    if (!_isOpened && !slide.isActive())
        content->setAnchoredPosition(closedPlace());  // a longer list needs a place further away to hide
}

void UIDropdown::toggleDropDown() {
    // Entries may have changed since the last update, and the slide below takes its closed end
    // from the window's height.
    if (std::exchange(_listDirty, false)) updateViewport();
    _isOpened = !_isOpened;
    slide.kill();
    slide = tween(this, content->anchoredPosition(), _isOpened ? Vec2(0) : closedPlace(),
                  world().part<MotionSetting>().ofMove(Seconds(animationLength)),
                  [this](Vec2 at) {
                      if (content) content->setAnchoredPosition(at);
                  })
                .onRealTime();
    if (trigger) trigger->setOnSilently(_isOpened);
    onDropDownToggled(_isOpened);
}

Node& UIDropdown::addSceneNode() {
    Node& entry = listItem.instantiate(&node());
    UIUtil::resetTransform(entry);
    _listDirty = true;
    return entry;
}

void UIDropdown::removeSceneNode(Node& entry) {
    entry.destroy();
    _listDirty = true;
}

}
