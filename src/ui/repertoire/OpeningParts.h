#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/Picture.h"
#include "engine/interface/ScrollView.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

// Scrolls smoothly until an item is in sight. The player's finger stops it at once.
class KeepInView : public Component, public DragHandler {
public:
    Ref<ScrollView> scrollRect;  // the one beside it when none is named
    bool alignToEnd = false;     // puts the item's end at the window's end, unless the item is longer than the window

    void goToItem(const Element& target, bool instant = false);
    void goToItem(const Element& target, float size, bool instant = false);  // for an item that will have this size
    void cancel() { lerp = false; }

    void dragBegan(PointerEvent&) override { cancel(); }
    void dragged(PointerEvent&) override { cancel(); }
    void dragEnded(PointerEvent&) override { cancel(); }
    void created() override;
    void update() override;
    static void describe(auto& f) {
        f.optional("scrollRect", &KeepInView::scrollRect);
        f.optional("alignToEnd", &KeepInView::alignToEnd);
    }

private:
    Vec2 lerpTarget{0};
    bool lerp = false;
    double began = 0;  // real time
};

// A row that opens to the height of its content, turns its arrow and stays in sight within its list.
class ExpandableItem : public Component {
public:
    Ref<KeepInView> keepInView;  // the one of the surrounding list when none is named
    Ref<Element> contentMask;    // the element that opens and closes
    Ref<Element> content;        // its size is the open size of the mask
    Ref<Picture> arrow;
    Ref<LayoutElement> layoutElement;  // follows the mask's height
    float animationLength = 0.3f;      // seconds

    bool isExpanded() const { return expanded; }
    void toggle();

    void started() override;
    static void describe(Fields<ExpandableItem>& f);

private:
    float heightAboveMask() const;
    bool expanded = false;
    Quat arrowRest{1, 0, 0, 0};
    Tween opening, growing, turning;
};

// A block of a screen that the player folds away and opens again with its button. An arrow on the button shows whether
// it is open.
class CollapsibleLayout : public Component {
public:
    float fullHeight() const { return openHeight; }
    void setFullHeight(float height);
    Button* toggleButton() const { return toggle.get(); }
    void setToggleButton(Button* button);
    bool isCollapsed() const { return collapsed; }
    void handleToggle();

    void created() override;
    static void describe(Fields<CollapsibleLayout>& f);

private:
    void showArrow();
    float openHeight = 0;
    Ref<Button> toggle;
    bool collapsed = false;
    Ref<LayoutElement> layoutElement;
    Tween folding;
};

// A list that slides in and out of a window. New entries are built from a blueprint, as its children.
class UIDropdown : public Component {
public:
    Event<bool> onDropDownToggled;  // with true if it is open now
    Ref<UISelectableBase> trigger;  // shown as selected while it is open
    BlueprintRef listItem;
    Ref<Element> viewport, content;  // by default its own element and that element's parent
    float viewportPadding = 0;
    float animationLength = 0.25f;  // seconds
    bool reverseAnimation = false;  // waits below the window instead of above it

    void toggleDropDown();
    Node& addSceneNode();
    void removeSceneNode(Node& entry);

    void created() override;
    void update() override;
    static void describe(Fields<UIDropdown>& f);

private:
    Vec2 closedPlace() const;
    void updateViewport();
    bool _listDirty = true, _isOpened = false;
    Tween slide;
};

}
