/*
 * Shows a vector of models through a `RowList`, which asks this component, as its source, for
 * sizes, kinds and nodes. A change to `QorGeneralData` first drops the remembered row indices,
 * then alters the vector, then tells the rows. `make` builds a node with its views holder, `bind`
 * fills it from a model, and `holders` leads from the node to the holder afterwards. `lateUpdate`
 * refreshes the list and gives newly bound rows the size of their content. `created` has to run
 * before the methods that use `list` directly.
 */
#include "ui/lists/QorGeneralScrollAdapter.h"

#include "core/Log.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "ui/lists/QorGeneralScrollSnap.h"

namespace Game {

const ComponentClass<QorGeneralScrollAdapter> scrollAdapterClass("QorGeneralScrollAdapter");
const ComponentClass<QorGeneralLayoutElement> generalLayoutElementClass("QorGeneralLayoutElement");

void QorGeneralScrollSettings::describe(Fields<QorGeneralScrollSettings>& f) {
    f("duration", &QorGeneralScrollSettings::duration);
    f("normalizedOffsetFromViewportStart", &QorGeneralScrollSettings::normalizedOffsetFromViewportStart);
    f("normalizedPositionOfItemPivotToUse", &QorGeneralScrollSettings::normalizedPositionOfItemPivotToUse);
    f.event("onStart", &QorGeneralScrollSettings::onStart);
    f.event("onCompleted", &QorGeneralScrollSettings::onCompleted);
}

// Answers only when `sizeType` names this axis; `sizeOfBuilt` takes no answer as 0, which leaves
// the laid-out size as it is.
std::optional<float> QorGeneralLayoutElement::GetMinWidth() const {
    return sizeType == QorGeneralLayoutSizeType::WIDTH ? std::optional(minSize) : std::nullopt;
}
std::optional<float> QorGeneralLayoutElement::GetMinHeight() const {
    return sizeType == QorGeneralLayoutSizeType::HEIGHT ? std::optional(minSize) : std::nullopt;
}

void QorGeneralScrollAdapter::describe(Fields<QorGeneralScrollAdapter>& f) {
    f.optional("orientation", &QorGeneralScrollAdapter::orientation);
    f.optional("spacing", &QorGeneralScrollAdapter::spacing);
    f.optional("listPadding", &QorGeneralScrollAdapter::listPadding);
    f.optional("scrollSettings", &QorGeneralScrollAdapter::scrollSettings);
    f.optional("scrollItems", &QorGeneralScrollAdapter::scrollItems);
    f.optional("freezeContentEndEdgeOnCountChange", &QorGeneralScrollAdapter::freezeContentEndEdgeOnCountChange);
    f.method("ScrollToStartingIndex", &QorGeneralScrollAdapter::ScrollToStartingIndex);
    f.method("ScrollToStartingIndexInstantly", &QorGeneralScrollAdapter::ScrollToStartingIndexInstantly);
    f.method("ScrollToRequestedIndex", &QorGeneralScrollAdapter::ScrollToRequestedIndex);
    f.method("ScrollToRequestedIndexInstantly", &QorGeneralScrollAdapter::ScrollToRequestedIndexInstantly);
}

// --- models

void QorGeneralData::InsertItems(int index, std::vector<Model> items) {
    // Null models go first, since the rest of the code dereferences every entry. `count` is taken
    // afterwards, so the rows hear of the number really inserted.
    std::erase(items, nullptr);
    list.countWillChange();
    const std::size_t at = std::size_t(std::clamp(index, 0, Count())), count = items.size();
    models.insert(models.begin() + std::ptrdiff_t(at), std::make_move_iterator(items.begin()),
                  std::make_move_iterator(items.end()));
    // Comes after the vector has changed, because `rowsMoved` looks up models by their new
    // indices.
    if (RowList* rows = list.rowsToTell()) rows->inserted(at, count), list.rowsMoved();
}
void QorGeneralData::RemoveItems(int index, int count) {
    list.countWillChange();
    // Both ends are clamped. With 5 models, `RemoveItems(3, 10)` removes rows 3 and 4, and
    // `RemoveItems(-1, 2)` removes only row 0. A negative count removes nothing.
    const std::size_t at = std::size_t(std::clamp(index, 0, Count())),
                      end = std::size_t(std::clamp(index + count, int(at), Count()));
    models.erase(models.begin() + std::ptrdiff_t(at), models.begin() + std::ptrdiff_t(end));
    if (RowList* rows = list.rowsToTell()) rows->removed(at, end - at), list.rowsMoved();
}
void QorGeneralData::ResetItems(std::vector<Model> items) {
    std::erase(items, nullptr);
    list.countWillChange();
    models = std::move(items);
    if (RowList* rows = list.rowsToTell()) rows->reset();
}

// Indices noted before a change would point at other models after it. Dropping `unmeasured` loses
// nothing, since the models keep `HasPendingSizeChange` and `rowsMoved` or `bind` notes them
// again.
void QorGeneralScrollAdapter::countWillChange() {
    expanded.forget();
    unmeasured.clear();
}

// Rows that stay are not bound again, but their place in the list has changed.
void QorGeneralScrollAdapter::rowsMoved() {
    for (auto& row : list->alive()) {
        auto holder = holders.find(row.node.get());
        if (holder == holders.end()) continue;
        holder->second->ItemIndex = int(row.row);
        if (data.all()[row.row]->HasPendingSizeChange) unmeasured.push_back(int(row.row));
    }
}

void QorGeneralScrollAdapter::created() {
    auto* view = node().get<ScrollView>();
    // The rows live on the content of the scroll view if there is one, otherwise on this node
    // itself, where the list cannot scroll by a view of its own.
    list = (view && view->content ? view->content->node() : node()).getOrAdd<RowList>();
    const bool isUpright = orientation == Orientation::vertical;
    if (view) view->vertical = isUpright, view->horizontal = !isUpright;
    if (view && view->content) view->content->outgrowsParent = !isUpright;
    list->axis = isUpright ? Element::Y : Element::X;
    list->gap = spacing;
    list->padStart = isUpright ? listPadding.top : listPadding.left;
    list->padEnd = isUpright ? listPadding.bottom : listPadding.right;
}

// The rows that have to hear of a change. None before `created`, and none at the first change, since they read all
// models when they begin.
RowList* QorGeneralScrollAdapter::rowsToTell() {
    if (!list || list->source()) return list.get();
    list->setSource(this);
    return nullptr;
}

// A change to the models may have set the source already, through `rowsToTell`; a list that had no
// change gets it here.
void QorGeneralScrollAdapter::started() {
    list->setSource(this);
    qorGeneralScrollSnap = node().get<QorGeneralScrollSnap>();
    if (qorGeneralScrollSnap)
        qorGeneralScrollSnap->onSelectedIndexChangedEvent.subscribe(
            this, [this](int index) { HandleOnSelectedIndexChangedEvent(index); });
}

// The holders are told while they still exist. Once the map is empty, a late `release` finds no
// holder and does nothing. `list` is empty if `created` never ran.
void QorGeneralScrollAdapter::destroyed() {
    for (auto& [node, holder] : holders) holder->OnBeforeDestroy();
    holders.clear();
    if (list) list->setSource(nullptr);
}

// The first match wins. Callers must cope with null: the default size becomes 0, and `make` falls
// back to a bare node.
const BlueprintRef* QorGeneralScrollAdapter::GetBlueprintReference(std::string_view templateName) const {
    for (auto& item : scrollItems)
        if (item.blueprint && isSameWord(item.blueprint->name(), templateName)) return &item.blueprint;
    LOG_ERROR("Cannot find blueprint reference for \"" + std::string(templateName) + "\"!");
    return nullptr;
}

// --- sizes

float QorGeneralScrollAdapter::GetModelDefaultSize(const std::string& templateName) {
    auto known = templateSizes.find(templateName);
    if (known != templateSizes.end()) return known->second;
    const BlueprintRef* blueprint = GetBlueprintReference(templateName);
    return templateSizes[templateName] = blueprint ? sizeOfBuilt(*blueprint) : 0;
}
// Builds a throwaway row under the list, lays it out and reads its extent along the list's axis.
// An extent of 80 with a `minSize` of 100 on that axis gives 100.
float QorGeneralScrollAdapter::sizeOfBuilt(const BlueprintRef& blueprint) {
    Node& sample = blueprint.instantiate(&list->node());
    Element& element = Element::on(sample);
    element.layOutNow();
    float size = element.extent()[list->axis];
    if (auto* least = sample.get<QorGeneralLayoutElement>())
        size = std::max(size, (list->axis == Element::X ? least->GetMinWidth() : least->GetMinHeight()).value_or(0));
    sample.setActive(false);
    sample.destroy();
    return size;
}
float QorGeneralScrollAdapter::GetModelExpandedHeight(const ExpandableBaseModel& model) {
    return GetModelDefaultSize(model.templateName) + model.ExpandHeight();
}
// The amount is clamped, so an overshooting value cannot stretch the row. A default of 100 and an
// expand height of 60 give 130 at 0.5, and 160 at 1.2.
float QorGeneralScrollAdapter::GetModelCurrentSize(const ExpandableBaseModel& model) {
    return GetModelDefaultSize(model.templateName) +
           model.ExpandHeight() * std::clamp(model.expandedAmount, 0.0f, 1.0f);
}

// Models that cannot expand are left alone. The index must be in range, since `data[index]` throws
// otherwise.
void QorGeneralScrollAdapter::ResizeViewsHolderIfVisible(int index) {
    if (auto* model = dynamic_cast<ExpandableBaseModel*>(&data[index]))
        list->resized(std::size_t(index), GetModelCurrentSize(*model),
                      freezeContentEndEdgeOnCountChange ? RowList::Edge::End : RowList::Edge::Seen);
}

// --- rows

// A row is used again only for models of its own class and template.
std::string_view QorGeneralScrollAdapter::kindOf(std::size_t row) {
    const SimpleBaseModel& model = *data.all()[row];
    // The list gets a view of the text, so the string must outlive the call. A `std::set` does not
    // move its elements, and nothing is erased from this one.
    return *kinds.insert(model.templateName + "/" + model.CachedType().name()).first;
}

Node& QorGeneralScrollAdapter::make(std::size_t row, Node& parent) {
    const auto& model = data.all()[row];
    const BlueprintRef* blueprint = GetBlueprintReference(model->templateName);
    // Without a blueprint the row still gets a node, so that the list and the holder have
    // something to work with.
    Node& made = blueprint ? blueprint->instantiate(&parent) : Node::create(model->templateName, &parent);
    auto& holder = holders[&made] = model->GetNewModelViewHolder()();
    SimpleBaseVH* own = holder.get();
    own->Init(made, model->templateName);
    // The handlers keep the holder and not a row index, since the node is bound to other models
    // later; `ItemIndex` is read at the click.
    if (auto& expandable = own->qorGeneralExpandableItemAction; expandable && expandable->expandCollapseButton)
        expandable->expandCollapseButton->onClick.subscribe(this, [this, own] { OnExpandCollapseButtonClicked(*own); });
    if (auto& goTo = own->qorGeneralGoToItemAction; goTo && goTo->goToButton)
        goTo->goToButton->onClick.subscribe(this, [this, own] { OnGoToButtonClicked(*own); });
    return made;
}

// `node` must come from `make`, or `holders.at` throws. The index and `isExpanded` are set before
// `UpdateViews`, so that it can rely on them.
void QorGeneralScrollAdapter::bind(std::size_t row, Node& node) {
    SimpleBaseVH& holder = *holders.at(&node);
    SimpleBaseModel& model = *data.all()[row];
    holder.ItemIndex = int(row);
    if (auto* expandable = dynamic_cast<ExpandableBaseModel*>(&model))
        expandable->isExpanded = int(row) == expanded.index() || expandable->expandedAmount >= 1;
    holder.UpdateViews(model);
    if (model.HasPendingSizeChange) unmeasured.push_back(int(row));
}

// The holder stays in the map, because the node may be bound again.
void QorGeneralScrollAdapter::release(Node& node) {
    if (auto holder = holders.find(&node); holder != holders.end()) holder->second->clearExpandContent();
}

// A negative index or a row without a node leads to a null key, which `make` never stores, so the
// search finds nothing.
SimpleBaseVH* QorGeneralScrollAdapter::holderOf(int index) const {
    const Node* row = index < 0 || !list ? nullptr : list->nodeOf(std::size_t(index));
    auto found = holders.find(row);
    return found == holders.end() ? nullptr : found->second.get();
}
std::vector<SimpleBaseVH*> QorGeneralScrollAdapter::visibleHolders() const {
    std::vector<SimpleBaseVH*> found;
    for (auto& row : list->alive())
        if (auto holder = holders.find(row.node.get()); holder != holders.end()) found.push_back(holder->second.get());
    return found;
}
void QorGeneralScrollAdapter::refreshIfVisible(int index) { list->changed(std::size_t(index)); }

// New rows take the size that their content asks for, before the player sees them.
void QorGeneralScrollAdapter::measureNewRows() {
    std::vector<SimpleBaseVH*> rows;
    // The member is emptied first, so that indices noted during this pass wait for the next one. A
    // row without a holder keeps its flag and is noted again by `bind`. An index noted twice is
    // measured once, since the first visit clears the flag.
    for (int index : std::exchange(unmeasured, {}))
        if (SimpleBaseVH* holder = holderOf(index); holder && data[index].HasPendingSizeChange) {
            data[index].HasPendingSizeChange = false;
            // Rows that are partly or fully open keep the size that their expansion gives them.
            if (data[index].expandedAmount == 0) rows.push_back(holder), holder->MarkForRebuild();
        }
    if (rows.empty()) return;
    // One layout serves all the marked rows.
    Element::of(list->node())->layOutNow();
    for (SimpleBaseVH* holder : rows) {
        const float wanted = Element::of(holder->root())->layoutSize(list->axis).preferred;
        holder->UnmarkForRebuild();
        // A preferred size of 0 or less leaves the row as it was; 0.4 becomes 1.
        if (wanted > 0) list->resized(std::size_t(holder->ItemIndex), std::max(wanted, 1.0f));
    }
}

// The first refresh brings the rows up to date and may bind new ones, which fills `unmeasured`.
// The second applies the measured sizes in the same frame.
void QorGeneralScrollAdapter::lateUpdate() {
    list->refresh();
    if (unmeasured.empty()) return;
    measureNewRows();
    list->refresh();
}

// --- moving the list

bool QorGeneralScrollAdapter::isAt(int index) {
    if (index >= data.Count() || !list->scroll()) return false;
    const float wanted = list->offsetAt(std::size_t(index), scrollSettings.normalizedOffsetFromViewportStart,
                                        scrollSettings.normalizedPositionOfItemPivotToUse);
    return std::abs(list->offset() - wanted) < 1;
}

// The index is clamped: with 5 models, 9 leads to row 4 and -3 to row 0. An empty list resolves
// without any event. A jump calls `onStart` but not `onCompleted`, and leaves `scrolling` as it
// was.
Promise<> QorGeneralScrollAdapter::ScrollTo(int itemIndex, Scrolling how) {
    if (data.Count() == 0) return Promise<>::resolved();
    const int index = std::clamp(itemIndex, 0, data.Count() - 1);
    const bool isAtOnce = how == Scrolling::AtOnce;
    scrollSettings.onStart();
    const Promise<> arrival = list->scrollTo(std::size_t(index), Seconds(isAtOnce ? 0 : scrollSettings.duration),
                                             scrollSettings.normalizedOffsetFromViewportStart,
                                             scrollSettings.normalizedPositionOfItemPivotToUse);
    if (isAtOnce) return Promise<>::resolved();
    scrolling = arrival.then(this, [this, index] {
        // The promise also resolves when something else moved the list, so the place is checked
        // before `onCompleted`.
        if (isAt(index)) scrollSettings.onCompleted();
    });
    return scrolling;
}

// An empty list ignores the request. A later one replaces the earlier, and a negative index counts
// as none.
void QorGeneralScrollAdapter::makeScrollToRequest(int itemIndex) {
    if (data.Count() > 0) scrollToIndexRequest = itemIndex;
}

void QorGeneralScrollAdapter::scrollToRequest(Scrolling how) {
    if (scrollToIndexRequest < 0) return;
    (void)ScrollTo(scrollToIndexRequest, how);
    // Each request is used once; a second call without a new request does nothing.
    scrollToIndexRequest = -1;
}

void QorGeneralScrollAdapter::OnGoToButtonClicked(SimpleBaseVH& holder) {
    auto& events = holder.qorGeneralGoToItemAction->qorGeneralGoToEvents;
    // A click on the row that is already snapped does not scroll. Without a snap component, every
    // click does.
    if (qorGeneralScrollSnap && qorGeneralScrollSnap->GetCurrentSnappedIndex() == holder.ItemIndex)
        return events.onClickWhileSelected();
    events.onGoToSelectedStart();
    // The action is tested again on arrival, as it may be gone by then. The end event also follows
    // a scroll that was interrupted.
    ScrollTo(holder.ItemIndex).then(this, [action = holder.qorGeneralGoToItemAction] {
        if (action) action->qorGeneralGoToEvents.onGoToSelectedEnd();
    });
}

// --- what is selected, and what is in use

void QorGeneralScrollAdapter::HandleOnSelectedIndexChangedEvent(int index) {
    SimpleBaseVH* selected = holderOf(index);
    if (!qorGeneralScrollSnap || !selected || !selected->qorGeneralSelectionAction) return;
    // Stops an earlier routine that may still be waiting for its row to become visible, so that
    // only the latest selection is told.
    stopRoutine(selectionStepper);
    selectionStepper = startRoutine(tellOfSelection(selected, index));
}

// Waits until the selected row is visible, and gives up waiting if its holder goes away. Then each
// visible row with a selection action hears whether it is the selected one.
Routine QorGeneralScrollAdapter::tellOfSelection(Ref<SimpleBaseVH> selected, int index) {
    while (selected && !selected->isVisible()) co_await nextFrame();
    for (SimpleBaseVH* holder : visibleHolders())
        if (auto action = holder->qorGeneralSelectionAction)
            (holder->ItemIndex == index ? action->qorGeneralSelectionEvents.onSelected
                                        : action->qorGeneralSelectionEvents.onDeselected)();
}

// Without an index it takes the first equipped model, and does nothing if there is none.
void QorGeneralScrollAdapter::OnUnEquipAndUpdate(std::optional<int> index) {
    if (!index) {
        auto equipped = std::ranges::find_if(data.all(), &SimpleBaseModel::isEquipped,
                                             [](auto& model) -> SimpleBaseModel& { return *model; });
        if (equipped == data.all().end()) return;
        index = int(equipped - data.all().begin());
    }
    if (*index < 0 || *index >= data.Count()) return LOG_ERROR("index is out of range!");
    data[*index].isEquipped = false;
    data[*index].isNewlyEquippedOrUnEquipped = true;
    refreshIfVisible(*index);
}

void QorGeneralScrollAdapter::OnEquipAndUpdate(int index, std::optional<int> unEquipIndex) {
    // Checked before anything is unequipped, so a bad index leaves the old item equipped.
    if (index < 0 || index >= data.Count()) return LOG_ERROR("index is out of range!");
    // Runs first, so that a row named by both arguments, say 2 and 2, ends up equipped.
    OnUnEquipAndUpdate(unEquipIndex);
    data[index].isEquipped = true;
    data[index].isNewlyEquippedOrUnEquipped = true;
    refreshIfVisible(index);
}

}
