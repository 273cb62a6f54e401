#pragma once
#include "engine/interface/Button.h"
#include "ui/modals/SortAndFilterWidget.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// A row of the modal below: a sort or a filter, with its toggle.
class SortItemController : public Component {
public:
    Ref<Label> name;
    Ref<Toggle> toggle;
    SortPointer sort;
    std::function<void(const SortPointer&)> onSelectionAction;  // when it is switched on

    void setData(SortPointer shown, bool isOn, std::function<void(const SortPointer&)> action);
    void started() override;
    static void describe(auto& f) {
        f("name", &SortItemController::name);
        f("toggle", &SortItemController::toggle);
    }
};
class FilterItemController : public Component {
public:
    Ref<Label> name;
    Ref<Toggle> toggle;
    FilterPointer filter;
    std::function<void(const FilterPointer&, bool isOn)> onSelectionAction;

    void setData(FilterPointer shown, bool isOn, std::function<void(const FilterPointer&, bool)> action);
    void started() override;
    static void describe(auto& f) {
        f("name", &FilterItemController::name);
        f("toggle", &FilterItemController::toggle);
    }
};

// The modal in which the player picks one sort and any number of filters for a widget. The widget takes them over with
// `onApply`; otherwise they are forgotten.
class SortAndFilterController : public UIScreen {
public:
    struct LoadData {
        Ref<SortAndFilterWidget> sortAndFilterWidget;
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;

    // --- called by its buttons
    void onApply();
    void selectOrDeselectedAllFilters(bool select);
    void resetSort();

    static void describe(Fields<SortAndFilterController>& f);

private:
    void onHandleSelectedSort(const SortPointer& sort);
    void onHandledSelectedFilter(const FilterPointer& filter, bool enabled);
    void showFilterSummary();

    Ref<Label> sortBySummary, filterBySummary;
    Ref<Node> sortContent, filterContent;
    BlueprintRef sortItemController, filterItemController;
    Ref<HudControls> hud;  // a menu bar of its own, if it has one
    Ref<SortAndFilterWidget> widget;
    SortPointer selectedSort;
    std::vector<FilterPointer> selectedFilters;
};
inline constexpr Window<SortAndFilterController::LoadData> sortAndFilterModal{"Blueprints/Modals/SortAndFilterModal"};

}
