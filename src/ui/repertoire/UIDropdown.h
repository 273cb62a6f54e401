#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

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
