#pragma once
#include "engine/interface/Button.h"

namespace Game {

using namespace engine;

// Events that a row of a scroll adapter may have, as components on its root node. The adapter and the row's views
// holder fire them.

struct QorGeneralExpandableEvents {
    Event<> onStartExpand, onCompleteExpand, onStartCollapse, onCompleteCollapse;
    static void describe(Fields<QorGeneralExpandableEvents>& f);
};
class QorGeneralExpandableItemAction : public Component {
public:
    Ref<Button> expandCollapseButton;
    Ref<Node> expandContent;      // receives the content that is shown while the row is open
    float expandDuration = 0.2f;  // seconds
    bool scrollToAfterExpand = true;
    QorGeneralExpandableEvents qorGeneralExpandableEvents;
    static void describe(Fields<QorGeneralExpandableItemAction>& f);
};

struct QorGeneralGoToEvents {
    Event<> onGoToSelectedStart, onGoToSelectedEnd, onClickWhileSelected;
    static void describe(Fields<QorGeneralGoToEvents>& f);
};
class QorGeneralGoToItemAction : public Component {
public:
    Ref<Button> goToButton;
    QorGeneralGoToEvents qorGeneralGoToEvents;
    static void describe(Fields<QorGeneralGoToItemAction>& f);
};

struct QorGeneralEquipEvents {
    Event<> OnEquipped, OnEquip, OnUnequipped, OnUnequip;
    static void describe(Fields<QorGeneralEquipEvents>& f);
};
class QorGeneralEquipItemAction : public Component {
public:
    QorGeneralEquipEvents qorGeneralEquipEvents;
    static void describe(Fields<QorGeneralEquipItemAction>& f);
};

struct QorGeneralSelectionEvents {
    Event<> onSelected, onDeselected;
    static void describe(Fields<QorGeneralSelectionEvents>& f);
};
class QorGeneralSelectionAction : public Component {
public:
    QorGeneralSelectionEvents qorGeneralSelectionEvents;
    static void describe(Fields<QorGeneralSelectionAction>& f);
};

}
