#pragma once
#include <functional>

#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/KeyedTexts.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// A filter that a list offers. Two filters with the same id are the same. Its name is a text of a language file: by
// default the file "filter", with the id as key.
struct SimpleFilter {
    explicit SimpleFilter(std::string id, const std::string& file = {}, const std::string& key = {});
    std::string Name() const;
    std::string id, file, key;
};
using FilterPointer = std::shared_ptr<const SimpleFilter>;

// A sort order that a list offers. By default its name comes from the language file "sort".
struct SimpleSort {
    SimpleSort(std::string id, bool isAscendingDefaultSortOrder, const std::string& file = {},
               const std::string& key = {});
    std::string Name() const;
    std::string id, file, key;
    bool isAscendingDefaultSortOrder;
};
using SortPointer = std::shared_ptr<const SimpleSort>;

// What the player has chosen.
struct ActiveSimpleSortAndFilterModel {
    std::vector<FilterPointer> selectedFilters;
    SortPointer selectedSort;
    bool isAscending = true;
    std::vector<std::string> searchKeywords;
};

// A tag that shows a chosen filter or a word that was searched for. Its button removes it.
class filterTagItemController : public Component {
public:
    Ref<Label> label;
    std::string id;
    std::function<void(const filterTagItemController&)> onRemoveAction;
    void onRemove() {
        if (auto action = onRemoveAction) action(*this);
    }
    static void describe(auto& f) {
        f("label", &filterTagItemController::label);
        f.method("onRemove", &filterTagItemController::onRemove);
    }
};

// Lets the player sort, filter and search a list. The widget does not know the list: the screen offers filters and
// sorts, and with each onUpdateSortAndFilter it reads what is chosen and builds its list anew.
class SortAndFilterWidget : public Component, public TextUser {
public:
    using Filters = std::vector<FilterPointer>;
    using Sorts = std::vector<SortPointer>;
    static constexpr int SEARCH_CHARACTER_LIMIT = 20;

    Event<> onUpdateSortAndFilter;
    Event<> onFiltersApplied, onNoFiltersApplied, onSortAscending, onSortDescending, onSearchOff;  // for the blueprint

    void setData(Filters filters, Sorts sorts, SortPointer defaultSort);
    const Filters& getFilters() const { return filters; }
    const Sorts& getSorts() const { return sorts; }
    const SortPointer& getDefaultSort() const { return defaultSort; }

    // --- what is chosen
    const Filters& getSelectedFilters() const { return chosen.selectedFilters; }
    const SortPointer& getSelectedSort() const { return chosen.selectedSort; }
    bool isSortAscending() const { return chosen.isAscending; }
    const std::vector<std::string>& getSearchKeywords() const { return chosen.searchKeywords; }
    bool isSortSelected(const SimpleSort& sort) const {
        return chosen.selectedSort && chosen.selectedSort->id == sort.id;
    }
    bool isFilterSelected(const SimpleFilter& filter) const;

    // --- choosing, without firing an event. Filters that stay chosen keep their place.
    void setSelectedSort(SortPointer sort) { chosen.selectedSort = std::move(sort); }
    void setAscending(bool isAscending) { chosen.isAscending = isAscending; }
    void setSelectedFilters(const Filters& list);
    void setSelectedFilters(const std::vector<std::pair<std::string, bool>>& byId);
    void addOrRemoveSelectedFilter(const std::string& id, bool selected);  // ignores a filter that is not offered
    void clearAllSelectedFilters();
    void addSearchKeyword(std::string keyword) { chosen.searchKeywords.push_back(std::move(keyword)); }
    void removeSearchKeyword(const std::string& keyword);
    void removeSearchKeyword(int index);
    void changeSearchKeyword(int index, std::string keyword);
    int getLastSearchKeywordIndex() const { return int(chosen.searchKeywords.size()) - 1; }
    void clearAllSelectedKeywords() { chosen.searchKeywords.clear(); }

    // --- showing it
    void updateSortAndFilterUI();
    void updateSearchUI();
    void updateSortOrderUI();
    void updateSortAndFilter();   // and tells the screen
    void updateSearchKeywords();  // the same
    void reset();                 // everything but the direction; fires no event
    void cleanup() { clearAllSelectedFilters(); }

    // --- called by its buttons
    void onSortClicked(bool isAscending);
    void onSortAndFilterClicked();
    void onSearch();
    void onCancelSearch();

    void languageChanged() override { updateSortAndFilterUI(); }
    void disabled() override;  // a search that is still open ends with the screen
    void destroyed() override { cleanup(); }
    static void describe(Fields<SortAndFilterWidget>& f);

private:
    using TagAction = std::function<void(const filterTagItemController&)>;
    void showTags(Node* content, const std::vector<std::pair<std::string, std::string>>& idsAndTexts,
                  const TagAction& remove);
    void searchEnded(bool dropsWord);

    Ref<Label> currentSortLabel, filterQuantityText;
    Ref<Node> filterContent, searchContent;
    BlueprintRef tagItemTemplate;
    Filters filters;
    Sorts sorts;
    SortPointer defaultSort;
    ActiveSimpleSortAndFilterModel chosen;
    bool doesSearchKeyboardExist = false, hasForceCanceledSearch = false;
};

}
