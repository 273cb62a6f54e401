#pragma once
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/Picture.h"
#include "ui/repertoire/KeepInView.h"

namespace Game {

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

}
