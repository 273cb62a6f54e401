/*
 * Lets the player edit a copy of a widget's sort and filters, and hands the copy back in onApply.
 * beginLoad keeps the widget, then afterLoad copies its choice and builds a row for each sort and
 * filter. The toggles of the rows report through the actions given in setData, which change only
 * the copy and the summaries. The buttons for all filters and for the default sort work through
 * the same toggles, so their changes take the same path as a tap.
 */
#include "ui/modals/SortAndFilterController.h"

#include "core/text/Translation.h"

namespace Game {

const ComponentClass<SortItemController> sortItemControllerClass("SortItemController");
const ComponentClass<FilterItemController> filterItemControllerClass("FilterItemController");
const ComponentClass<SortAndFilterController> sortAndFilterControllerClass("SortAndFilterController");

void SortAndFilterController::describe(Fields<SortAndFilterController>& f) {
    using C = SortAndFilterController;
    f.inherit<UIScreen>();
    f("sortBySummary", &C::sortBySummary), f("filterBySummary", &C::filterBySummary);
    f("sortContent", &C::sortContent), f("filterContent", &C::filterContent);
    f("sortItemController", &C::sortItemController), f("filterItemController", &C::filterItemController);
    f.optional("hud", &C::hud);
    f.method("onApply", &C::onApply), f.method("resetSort", &C::resetSort);
    f.method("selectOrDeselectedAllFilters", &C::selectOrDeselectedAllFilters);
}

void SortItemController::setData(SortPointer shown, bool isOn, std::function<void(const SortPointer&)> action) {
    sort = std::move(shown), onSelectionAction = std::move(action);
    name->setText(sort->Name());
    // Silently, so that filling a row does not count as a choice of the player.
    toggle->setOnSilently(isOn);
}
void SortItemController::started() {
    toggle->onValueChanged.subscribe(this, [this](bool isOn) {
        // Only switching on is reported. When another sort is picked, the old row switches off,
        // and reporting that would put the old sort back into selectedSort.
        if (isOn && onSelectionAction) onSelectionAction(sort);
    });
}
void FilterItemController::setData(FilterPointer shown, bool isOn,
                                   std::function<void(const FilterPointer&, bool)> action) {
    filter = std::move(shown), onSelectionAction = std::move(action);
    name->setText(filter->Name());
    toggle->setOnSilently(isOn);
}
void FilterItemController::started() {
    toggle->onValueChanged.subscribe(this, [this](bool isOn) {
        // Unlike a sort, a filter reports both directions, because switching it off has to take it
        // out of the selected ones.
        if (onSelectionAction) onSelectionAction(filter, isOn);
    });
}

void SortAndFilterController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    const auto* load = data.as<LoadData>();
    // Data that carries no widget is refused just like no data at all.
    if (!load || !load->sortAndFilterWidget)
        return loadPromise.reject(std::invalid_argument("nothing to sort and filter"));
    widget = load->sortAndFilterWidget;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void SortAndFilterController::afterLoad() {
    UIScreen::afterLoad();
    if (!widget) return;
    selectedSort = widget->getSelectedSort();
    // A copy of the list, so the widget keeps its own choice until onApply.
    selectedFilters = widget->getSelectedFilters();
    if (selectedSort) sortBySummary->setText(selectedSort->Name());
    for (auto& sort : widget->getSorts()) {
        Node& row = sortItemController.instantiate(sortContent.get());
        row.get<SortItemController>()->setData(sort, widget->isSortSelected(*sort),
                                               [this](auto& chosen) { onHandleSelectedSort(chosen); });
    }
    showFilterSummary();
    for (auto& filter : widget->getFilters()) {
        Node& row = filterItemController.instantiate(filterContent.get());
        row.get<FilterItemController>()->setData(
            filter, widget->isFilterSelected(*filter),
            [this](auto& chosen, bool isOn) { onHandledSelectedFilter(chosen, isOn); });
    }
    if (!hud) return;
    // Holds a Ref and tests it, because the bar may call the action when the modal is already
    // gone.
    hud->backAction = [self = Ref(this)] {
        if (self) self->dismiss();
    };
    hud->show(ViewPromise(), false);
}

void SortAndFilterController::didShow() {
    UIScreen::didShow();
    if (hud) hud->showNavigation(false, true);
}

void SortAndFilterController::onHandleSelectedSort(const SortPointer& sort) {
    selectedSort = sort;
    sortBySummary->setText(sort->Name());
}

// Compares ids, because the widget may have been given new filters since one was chosen.
void SortAndFilterController::onHandledSelectedFilter(const FilterPointer& filter, bool enabled) {
    auto found = std::ranges::find(selectedFilters, filter->id, [](const FilterPointer& each) { return each->id; });
    // A filter that is already in the wanted state changes nothing, so switching one on twice adds
    // a single entry.
    if (enabled && found == selectedFilters.end())
        selectedFilters.push_back(filter);
    else if (!enabled && found != selectedFilters.end())
        selectedFilters.erase(found);
    showFilterSummary();
}

void SortAndFilterController::showFilterSummary() {
    std::size_t count = selectedFilters.size();
    // With no filter this is the text for none, with one its name, and with three "(3)".
    filterBySummary->setText(count == 0   ? translate("sortfilter", "none")
                             : count == 1 ? selectedFilters.front()->Name()
                                          : "(" + std::to_string(count) + ")");
}

void SortAndFilterController::selectOrDeselectedAllFilters(bool select) {
    // Uses setOn, not setOnSilently, because selectedFilters and its summary follow only from the
    // reports of the toggles.
    for (auto* toggle : filterContent->findAllBelow<Toggle>()) toggle->setOn(select);
}

void SortAndFilterController::resetSort() {
    if (!widget || !widget->getDefaultSort()) return;
    // Switches the new one on first, so that the group always has a selected one.
    for (bool isOn : {true, false})
        for (auto* row : sortContent->findAllBelow<SortItemController>())
            if ((row->sort->id == widget->getDefaultSort()->id) == isOn) row->toggle->setOn(isOn);
}

void SortAndFilterController::onApply() {
    if (!widget) return;
    if (selectedSort) {
        widget->setSelectedSort(selectedSort);
        // The direction comes from the sort's own default, so applying replaces one that was set
        // before with onSortClicked.
        widget->setAscending(selectedSort->isAscendingDefaultSortOrder);
        widget->updateSortOrderUI();
    }
    widget->setSelectedFilters(selectedFilters);
    // Comes last, because it fires the event on which the screen reads the choice; sort, direction
    // and filters must all be in place by then.
    widget->updateSortAndFilter();
}

}
