#pragma once
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/Picture.h"
#include "ui/repertoire/KeepInView.h"

namespace Game {

// A row that opens to the height of its content, turns its arrow and keeps itself in sight within its list.
class ExpandableItem : public Component {
public:
    Ref<KeepInView> keepInView;  // that of the list around it when none is named
    Ref<Element> contentMask;    // opens and closes
    Ref<Element> content;        // its size is the open size of the mask
    Ref<Picture> arrow;
    Ref<LayoutElement> layoutElement;  // its height follows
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
