/*
 * Gives blueprints the names under which they reach the row action components and their fields.
 * Each component describes its own settings and one struct of events, and that struct describes
 * its events in turn, so a blueprint gets to an event through the component's field. Nothing is
 * fired here; the code only ties names to members.
 */
#include "ui/lists/ItemActions.h"

namespace Game {

namespace {
// These objects stand at namespace scope, so they are constructed during static initialization.
// Their strings do not follow the class names: renaming a class leaves the blueprint name as it
// was.
const ComponentClass<QorGeneralExpandableItemAction> expandableItemAction("QorGeneralExpandableItemAction");
const ComponentClass<QorGeneralGoToItemAction> goToItemAction("QorGeneralGoToItemAction");
const ComponentClass<QorGeneralEquipItemAction> equipItemAction("QorGeneralEquipItemAction");
const ComponentClass<QorGeneralSelectionAction> selectionAction("QorGeneralSelectionAction");
}

void QorGeneralExpandableEvents::describe(Fields<QorGeneralExpandableEvents>& f) {
    f.event("onStartExpand", &QorGeneralExpandableEvents::onStartExpand);
    f.event("onCompleteExpand", &QorGeneralExpandableEvents::onCompleteExpand);
    // ExpandedRow fires this at the tap if the row closes itself, but if another row's opening
    // closes it, only once its height has dropped by more than half a unit.
    f.event("onStartCollapse", &QorGeneralExpandableEvents::onStartCollapse);
    f.event("onCompleteCollapse", &QorGeneralExpandableEvents::onCompleteCollapse);
}
void QorGeneralExpandableItemAction::describe(Fields<QorGeneralExpandableItemAction>& f) {
    f.optional("expandCollapseButton", &QorGeneralExpandableItemAction::expandCollapseButton);
    f.optional("expandContent", &QorGeneralExpandableItemAction::expandContent);
    // Copied into the Motion at each tap, so a change during a motion counts from the next tap on.
    f.optional("expandDuration", &QorGeneralExpandableItemAction::expandDuration);
    f.optional("scrollToAfterExpand", &QorGeneralExpandableItemAction::scrollToAfterExpand);
    f.optional("qorGeneralExpandableEvents", &QorGeneralExpandableItemAction::qorGeneralExpandableEvents);
}

void QorGeneralGoToEvents::describe(Fields<QorGeneralGoToEvents>& f) {
    f.event("onGoToSelectedStart", &QorGeneralGoToEvents::onGoToSelectedStart);
    f.event("onGoToSelectedEnd", &QorGeneralGoToEvents::onGoToSelectedEnd);
    f.event("onClickWhileSelected", &QorGeneralGoToEvents::onClickWhileSelected);
}
void QorGeneralGoToItemAction::describe(Fields<QorGeneralGoToItemAction>& f) {
    f.optional("goToButton", &QorGeneralGoToItemAction::goToButton);
    f.optional("qorGeneralGoToEvents", &QorGeneralGoToItemAction::qorGeneralGoToEvents);
}

void QorGeneralEquipEvents::describe(Fields<QorGeneralEquipEvents>& f) {
    // The capital letter is part of the name here, unlike in the other event structs.
    f.event("OnEquipped", &QorGeneralEquipEvents::OnEquipped);
    f.event("OnEquip", &QorGeneralEquipEvents::OnEquip);
    f.event("OnUnequipped", &QorGeneralEquipEvents::OnUnequipped);
    f.event("OnUnequip", &QorGeneralEquipEvents::OnUnequip);
}
void QorGeneralEquipItemAction::describe(Fields<QorGeneralEquipItemAction>& f) {
    f.optional("qorGeneralEquipEvents", &QorGeneralEquipItemAction::qorGeneralEquipEvents);
}

void QorGeneralSelectionEvents::describe(Fields<QorGeneralSelectionEvents>& f) {
    f.event("onSelected", &QorGeneralSelectionEvents::onSelected);
    f.event("onDeselected", &QorGeneralSelectionEvents::onDeselected);
}
void QorGeneralSelectionAction::describe(Fields<QorGeneralSelectionAction>& f) {
    f.optional("qorGeneralSelectionEvents", &QorGeneralSelectionAction::qorGeneralSelectionEvents);
}

}
