/*
 * Connects the models of a scroll list with the live rows that show them. A model hands out the
 * factory for its kind of views holder; the holder is given a row once through Init, collects the
 * optional action components on its root node, and is then bound to one model after another
 * through UpdateViews. Binding fires the equip events and sets the visibility. Expandable holders
 * also listen to the expand events of their row, to build the content when opening starts and
 * destroy it when closing is complete.
 */
#include "ui/lists/ScrollModels.h"

#include "core/Log.h"

namespace Game {

const ComponentClass<QorGeneralExpandableItemAction> expandableItemAction("QorGeneralExpandableItemAction");
const ComponentClass<QorGeneralGoToItemAction> goToItemAction("QorGeneralGoToItemAction");
const ComponentClass<QorGeneralEquipItemAction> equipItemAction("QorGeneralEquipItemAction");
const ComponentClass<QorGeneralSelectionAction> selectionAction("QorGeneralSelectionAction");

void QorGeneralExpandableEvents::describe(Fields<QorGeneralExpandableEvents>& f) {
    f.event("onStartExpand", &QorGeneralExpandableEvents::onStartExpand);
    f.event("onCompleteExpand", &QorGeneralExpandableEvents::onCompleteExpand);
    f.event("onStartCollapse", &QorGeneralExpandableEvents::onStartCollapse);
    f.event("onCompleteCollapse", &QorGeneralExpandableEvents::onCompleteCollapse);
}
// A row without expandContent can still open and close; setupExpandContent and clearExpandContent
// then do nothing.
void QorGeneralExpandableItemAction::describe(Fields<QorGeneralExpandableItemAction>& f) {
    f.optional("expandCollapseButton", &QorGeneralExpandableItemAction::expandCollapseButton);
    f.optional("expandContent", &QorGeneralExpandableItemAction::expandContent);
    f.optional("expandDuration", &QorGeneralExpandableItemAction::expandDuration);
    f.optional("scrollToAfterExpand", &QorGeneralExpandableItemAction::scrollToAfterExpand);
    f.optional("qorGeneralExpandableEvents", &QorGeneralExpandableItemAction::qorGeneralExpandableEvents);
}

void QorGeneralGoToEvents::describe(Fields<QorGeneralGoToEvents>& f) {
    f.event("onGoToSelectedStart", &QorGeneralGoToEvents::onGoToSelectedStart);
    f.event("onGoToSelectedEnd", &QorGeneralGoToEvents::onGoToSelectedEnd);
    f.event("onClickWhileSelected", &QorGeneralGoToEvents::onClickWhileSelected);
}

void QorGeneralEquipEvents::describe(Fields<QorGeneralEquipEvents>& f) {
    f.event("OnEquipped", &QorGeneralEquipEvents::OnEquipped);
    f.event("OnEquip", &QorGeneralEquipEvents::OnEquip);
    f.event("OnUnequipped", &QorGeneralEquipEvents::OnUnequipped);
    f.event("OnUnequip", &QorGeneralEquipEvents::OnUnequip);
}

// The static local is built on the first call and shared by all models that use this method, so
// the returned reference stays valid after the model is gone.
const SimpleBaseModel::Factory& BasicModel::GetNewModelViewHolder() const {
    static const Factory factory = [] { return std::make_unique<BasicVH>(); };
    return factory;
}
const SimpleBaseModel::Factory& ExpandableBaseModel::GetNewModelViewHolder() const {
    static const Factory factory = [] { return std::make_unique<BasicExpandableVH>(); };
    return factory;
}

void SimpleBaseVH::Init(Node& root, std::string name) {
    node = root;
    templateName = std::move(name);
    // Comes last because it is virtual and reads the node: overrides look up their own components
    // on the root that was just stored.
    CollectViews();
}

void SimpleBaseVH::CollectViews() {
    qorGeneralExpandableItemAction = node->get<QorGeneralExpandableItemAction>();
    qorGeneralGoToItemAction = node->get<QorGeneralGoToItemAction>();
    qorGeneralEquipItemAction = node->get<QorGeneralEquipItemAction>();
    qorGeneralSelectionAction = node->get<QorGeneralSelectionAction>();
    canvasGroup = node->get<CanvasGroup>();
    // A new row starts out keeping its size, until MarkForRebuild lets it follow its content.
    UnmarkForRebuild();
}

void SimpleBaseVH::MarkForRebuild() {
    if (Element* element = Element::of(root())) element->setFitting(true);
}
void SimpleBaseVH::UnmarkForRebuild() {
    if (Element* element = Element::of(root())) element->setFitting(false);
}

void SimpleBaseVH::UpdateViews(SimpleBaseModel& model) {
    if (qorGeneralEquipItemAction) {
        auto& events = qorGeneralEquipItemAction->qorGeneralEquipEvents;
        // The flag is used up here, so a change is announced once. After equipping, the first
        // binding fires OnEquip and later ones fire OnEquipped, which lets a row animate the
        // change but merely show the state when it scrolls back in.
        if (std::exchange(model.isNewlyEquippedOrUnEquipped, false))
            (model.isEquipped ? events.OnEquip : events.OnUnequip)();
        else
            (model.isEquipped ? events.OnEquipped : events.OnUnequipped)();
    }
    // Set on every binding, since the row may have shown a hidden model before. Only the alpha
    // changes: the node stays active, and isVisible still returns true for a hidden row.
    if (canvasGroup) canvasGroup->setAlpha(model.hide ? 0 : 1);
}

void BasicExpandableVH::CollectViews() {
    // The base has to run first, as it fills the reference that is tested next.
    SimpleBaseVH::CollectViews();
    if (!qorGeneralExpandableItemAction) return;
    auto& events = qorGeneralExpandableItemAction->qorGeneralExpandableEvents;
    events.onStartExpand.subscribe(this, [this] { onStartExpandAnim(); });
    events.onCompleteExpand.subscribe(this, [this] { onCompleteExpandAnim(); });
    events.onStartCollapse.subscribe(this, [this] { onStartCollapseAnim(); });
    events.onCompleteCollapse.subscribe(this, [this] { onCompleteCollapseAnim(); });
}

// The handlers capture this holder, while the events belong to a component on the row. They are
// removed here so that the row cannot call a holder that has ended.
void BasicExpandableVH::OnBeforeDestroy() {
    if (qorGeneralExpandableItemAction) {
        auto& events = qorGeneralExpandableItemAction->qorGeneralExpandableEvents;
        for (Event<>* event :
             {&events.onStartExpand, &events.onCompleteExpand, &events.onStartCollapse, &events.onCompleteCollapse})
            event->unsubscribe(this);
    }
    SimpleBaseVH::OnBeforeDestroy();
}

void BasicExpandableVH::UpdateViews(SimpleBaseModel& model) {
    SimpleBaseVH::UpdateViews(model);
    // Accepts derived models too, whereas CanPresentModelType of this class asks for exactly
    // BasicExpandableModel.
    auto* expandable = dynamic_cast<BasicExpandableModel*>(&model);
    if (!expandable) return LOG_ERROR("BasicExpandableModel: Failed to update view items.");
    // Copied even for a closed row, because onStartExpandAnim builds from this copy later, without
    // the model at hand.
    contentItems = expandable->contentItems;
    if (expandable->isExpanded) setupExpandContent();
}

void BasicExpandableVH::setupExpandContent() {
    if (!qorGeneralExpandableItemAction || !qorGeneralExpandableItemAction->expandContent) return;
    // An open row can be bound repeatedly. With 3 content items, a second binding would otherwise
    // leave 6 in the container.
    clearExpandContent();
    for (auto& item : contentItems) item.instantiate(qorGeneralExpandableItemAction->expandContent.get());
}

void BasicExpandableVH::clearExpandContent() {
    // Destroys all children of the container, whoever put them there, so nothing permanent may be
    // placed inside it.
    if (qorGeneralExpandableItemAction && qorGeneralExpandableItemAction->expandContent)
        qorGeneralExpandableItemAction->expandContent->destroyChildren();
}

// Models derived from this class can use the factory unchanged: the holder recognises them by
// dynamic_cast and passes them to the item component on its row.
const SimpleBaseModel::Factory& LazyGeneralItemModel::GetNewModelViewHolder() const {
    static const Factory factory = [] { return std::make_unique<LazyGeneralVH>(); };
    return factory;
}
const SimpleBaseModel::Factory& LazyGeneralExpandableItemModel::GetNewModelViewHolder() const {
    static const Factory factory = [] { return std::make_unique<LazyGeneralExpandableVH>(); };
    return factory;
}

// Call it only from within a catch block, because the message comes from the exception being
// handled at that moment.
void logFailedRow([[maybe_unused]] const Component& row) {
    LOG_WARNING("the row " + row.node().path() + " could not show its data: " + Failure::current().message());
}

}
