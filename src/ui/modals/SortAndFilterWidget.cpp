/*
 * Holds what the player has chosen for a list (sort, direction, filters and search words) and
 * shows it as labels and tags. The setters only change the choice; updateSortAndFilter and
 * updateSearchKeywords then redraw it and fire onUpdateSortAndFilter, on which the screen reads
 * the choice again. So a caller makes all its changes first and updates once at the end. Filters
 * and sort are picked in a modal that writes back through the same setters, while search words
 * come from the keyboard, letter by letter.
 */
#include "ui/modals/SortAndFilterWidget.h"

#include "core/text/Translation.h"
#include "engine/text/Letters.h"
#include "engine/text/PlainText.h"
#include "engine/text/RichText.h"
#include "engine/tween/Tween.h"
#include "ui/modals/SortAndFilterController.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<filterTagItemController> filterTagItemControllerClass("filterTagItemController");
const ComponentClass<SortAndFilterWidget> sortAndFilterWidgetClass("SortAndFilterWidget");
constexpr Seconds searchOffDelay = 0.4s;  // meanwhile the keyboard goes down

std::string lowerCase(const std::string& text) {
    // Decoded first, so that a letter of several bytes is handled as one.
    std::u32string letters = decodeUtf8(text);
    for (char32_t& letter : letters) letter = smallLetter(letter);
    return encodeUtf8(letters);
}

// The iterator points into the caller's own list, so that it can be passed to erase. The list must
// therefore outlive it.
auto withId(const std::vector<FilterPointer>& filters, const std::string& id) {
    return std::ranges::find_if(filters, [&](auto& filter) { return filter->id == id; });
}

}

// Keys of texts are written in small letters.
SimpleFilter::SimpleFilter(std::string id, const std::string& file, const std::string& key)
    : id(std::move(id)),
      file(file.empty() ? "filter" : inLowerCase(file)),
      key(inLowerCase(key.empty() ? this->id : key)) {}
// Looked up at each call instead of being stored, so after a change of language it is enough to
// set the labels again.
std::string SimpleFilter::Name() const { return translate(file, key); }

SimpleSort::SimpleSort(std::string id, bool isAscending, const std::string& file, const std::string& key)
    : id(std::move(id)),
      file(file.empty() ? "sort" : inLowerCase(file)),
      key(inLowerCase(key.empty() ? this->id : key)),
      isAscendingDefaultSortOrder(isAscending) {}
std::string SimpleSort::Name() const { return translate(file, key); }

void SortAndFilterWidget::describe(Fields<SortAndFilterWidget>& f) {
    using W = SortAndFilterWidget;
    f.optional("currentSortLabel", &W::currentSortLabel), f.optional("filterQuantityText", &W::filterQuantityText);
    f.optional("filterContent", &W::filterContent), f.optional("searchContent", &W::searchContent);
    f.optional("tagItemTemplate", &W::tagItemTemplate);
    f.event("onUpdateSortAndFilter", &W::onUpdateSortAndFilter);
    f.event("onFiltersApplied", &W::onFiltersApplied), f.event("onNoFiltersApplied", &W::onNoFiltersApplied);
    f.event("onSortAscending", &W::onSortAscending), f.event("onSortDescending", &W::onSortDescending);
    f.event("onSearchOff", &W::onSearchOff);
    f.method("onSortClicked", &W::onSortClicked), f.method("onSortAndFilterClicked", &W::onSortAndFilterClicked);
    f.method("onSearch", &W::onSearch), f.method("onCancelSearch", &W::onCancelSearch);
}

void SortAndFilterWidget::setData(Filters newFilters, Sorts newSorts, SortPointer newDefaultSort) {
    filters = std::move(newFilters), sorts = std::move(newSorts), defaultSort = std::move(newDefaultSort);
    // The default counts only while no sort is chosen, so offering new lists later keeps the
    // player's sort. The chosen filters are left alone too.
    if (!chosen.selectedSort) chosen.selectedSort = defaultSort;
    if (currentSortLabel && chosen.selectedSort) currentSortLabel->setText(chosen.selectedSort->Name());
}

// --- choosing

bool SortAndFilterWidget::isFilterSelected(const SimpleFilter& filter) const {
    return withId(chosen.selectedFilters, filter.id) != chosen.selectedFilters.end();
}

void SortAndFilterWidget::addOrRemoveSelectedFilter(const std::string& id, bool selected) {
    auto offered = withId(filters, id);
    if (offered == filters.end()) return;
    auto now = withId(chosen.selectedFilters, id);
    // If the filter is already in the wanted state, the list stays as it is, so an id is not added
    // twice. A new one goes to the end.
    if (selected && now == chosen.selectedFilters.end())
        chosen.selectedFilters.push_back(*offered);
    else if (!selected && now != chosen.selectedFilters.end())
        chosen.selectedFilters.erase(now);
}

void SortAndFilterWidget::setSelectedFilters(const Filters& list) {
    Filters wanted = list;  // a copy: `list` may be the list of chosen filters itself
    // Walks the offered filters, not the wanted ones, so that those missing from the list are
    // switched off. With a, b and c offered, b and a chosen, and a and c wanted, b is erased and c
    // appended, which gives a, c.
    for (auto& filter : filters) addOrRemoveSelectedFilter(filter->id, withId(wanted, filter->id) != wanted.end());
}
void SortAndFilterWidget::setSelectedFilters(const std::vector<std::pair<std::string, bool>>& byId) {
    // Filters that are not named here keep their state, unlike in the overload above.
    for (auto& [id, selected] : byId) addOrRemoveSelectedFilter(id, selected);
}
void SortAndFilterWidget::clearAllSelectedFilters() {
    // Goes over the offered filters, because the chosen ones shrink during the loop.
    for (auto& filter : filters) addOrRemoveSelectedFilter(filter->id, false);
}

void SortAndFilterWidget::removeSearchKeyword(const std::string& keyword) {
    auto found = std::ranges::find(chosen.searchKeywords, keyword);
    // Removes the first match only, so a word that was searched for twice stays once.
    if (found != chosen.searchKeywords.end()) chosen.searchKeywords.erase(found);
}
void SortAndFilterWidget::removeSearchKeyword(int index) {
    // Without keywords the last index is -1, so no index passes the test and nothing is erased.
    if (index >= 0 && index <= getLastSearchKeywordIndex())
        chosen.searchKeywords.erase(chosen.searchKeywords.begin() + index);
}
void SortAndFilterWidget::changeSearchKeyword(int index, std::string keyword) {
    if (index >= 0 && index <= getLastSearchKeywordIndex())
        chosen.searchKeywords[std::size_t(index)] = std::move(keyword);
}

// --- showing it

void SortAndFilterWidget::showTags(Node* content, const std::vector<std::pair<std::string, std::string>>& idsAndTexts,
                                   const TagAction& remove) {
    if (!content) return;
    for (std::size_t i = 0; i < idsAndTexts.size(); ++i) {
        // Tags from an earlier call are used again, and a new one is made only where they run out:
        // two tags and three texts need one more.
        auto* tag = i < content->children().size() ? content->children()[i]->get<filterTagItemController>() : nullptr;
        if (!tag && tagItemTemplate) tag = tagItemTemplate.instantiate(content).get<filterTagItemController>();
        if (!tag) return;
        tag->node().setActive(true);
        tag->id = idsAndTexts[i].first;
        tag->label->setText(idsAndTexts[i].second);
        // When a tag's button led here, this can replace the very action that is running. onRemove
        // calls a copy for that reason.
        tag->onRemoveAction = remove;
    }
    // Tags left over are hidden, not destroyed, and a later call can switch them on again. With
    // three tags and one text, the last two are hidden.
    std::vector<Node*> children(content->children().begin(), content->children().end());
    for (std::size_t i = idsAndTexts.size(); i < children.size(); ++i) children[i]->setActive(false);
}

void SortAndFilterWidget::updateSortAndFilterUI() {
    if (currentSortLabel && chosen.selectedSort) currentSortLabel->setText(chosen.selectedSort->Name());
    std::size_t count = chosen.selectedFilters.size();
    if (filterQuantityText)
        filterQuantityText->setText(count ? "(" + std::to_string(count) + ")" : translate("sortfilter", "title"));
    std::vector<std::pair<std::string, std::string>> tags;
    for (auto& filter : chosen.selectedFilters) tags.emplace_back(filter->id, filter->Name());
    showTags(filterContent.get(), tags, [this](const filterTagItemController& tag) {
        addOrRemoveSelectedFilter(std::string(tag.id), false);
        updateSortAndFilter();
    });
    (count ? onFiltersApplied : onNoFiltersApplied)();
}

void SortAndFilterWidget::updateSearchUI() {
    std::vector<std::pair<std::string, std::string>> tags;
    // The id keeps the word as it was typed and only the label is in small letters, because
    // removeSearchKeyword compares exactly.
    for (auto& keyword : chosen.searchKeywords) tags.emplace_back(keyword, "\"" + lowerCase(keyword) + "\"");
    showTags(searchContent.get(), tags, [this](const filterTagItemController& tag) {
        removeSearchKeyword(std::string(tag.id));
        updateSearchKeywords();
    });
}

void SortAndFilterWidget::updateSortOrderUI() {
    // Goes by the default direction of the sort, not by chosen.isAscending. onApply sets the two
    // alike just before it calls this.
    if (chosen.selectedSort) (chosen.selectedSort->isAscendingDefaultSortOrder ? onSortAscending : onSortDescending)();
}

void SortAndFilterWidget::updateSortAndFilter() {
    updateSortAndFilterUI();
    onUpdateSortAndFilter();
}
void SortAndFilterWidget::updateSearchKeywords() {
    updateSearchUI();
    onUpdateSortAndFilter();
}

// Does not fire onUpdateSortAndFilter, so the screen has to refresh its list itself. The events
// for applied or no filters still fire, through updateSortAndFilterUI.
void SortAndFilterWidget::reset() {
    chosen.selectedSort = defaultSort;
    clearAllSelectedFilters();
    updateSortAndFilterUI();
    clearAllSelectedKeywords();
    updateSearchUI();
}

// --- called by its buttons

void SortAndFilterWidget::onSortClicked(bool isAscending) {
    chosen.isAscending = isAscending;
    updateSortAndFilter();
}

void SortAndFilterWidget::onSortAndFilterClicked() { openWindow(sortAndFilterModal, {Ref(this)}); }

// Runs from the opening of the keyboard to its closing, and searches for the word while it is being written.
void SortAndFilterWidget::onSearch() {
    // A second click while the keyboard is open ends here, since exchange returns the earlier
    // true.
    if (std::exchange(doesSearchKeyboardExist, true)) return;
    // Shared by both callbacks. The first text adds a keyword and later ones overwrite it: typing
    // "s" and then "sw" leaves the single keyword "sw".
    auto hasTyped = std::make_shared<bool>(false);
    Ref<SortAndFilterWidget> self(this);
    UIManager::instance()->openGenericKeyboard(
        "",
        [self, hasTyped](bool isConfirmed, const std::string& text) {
            // The word goes if it was cancelled or emptied. If nothing was typed, the last keyword
            // belongs to an earlier search and has to stay.
            if (self) self->searchEnded(*hasTyped && (!isConfirmed || text.empty()));
        },
        [self, hasTyped](const std::string& text) {
            if (!self) return;
            if (std::exchange(*hasTyped, true))
                self->changeSearchKeyword(self->getLastSearchKeywordIndex(), text);
            else
                self->addSearchKeyword(text);
            self->updateSearchKeywords();
        },
        SEARCH_CHARACTER_LIMIT);
}

void SortAndFilterWidget::searchEnded(bool dropsWord) {
    if (dropsWord) {
        removeSearchKeyword(getLastSearchKeywordIndex());
        updateSearchKeywords();
    }
    // Cleared at once and not after the delay, so that a new search can begin meanwhile.
    doesSearchKeyboardExist = false;
    callLater(this, searchOffDelay, [this] {
        // The exchange also resets the flag, so a forced cancel holds back onSearchOff just once.
        if (!std::exchange(hasForceCanceledSearch, false)) onSearchOff();
    }).onRealTime();
}

void SortAndFilterWidget::disabled() {
    // The flag is tested because the call cancels any open keyboard, including one that was not
    // opened by this widget.
    if (auto* interface = UIManager::instance(); interface && doesSearchKeyboardExist)
        interface->forceCancelAnyOpenGenericKeyboard();
}

void SortAndFilterWidget::onCancelSearch() {
    // Set before the cancelling, which can end the search. With no search open it stays off, or it
    // would hold back the onSearchOff of the next one.
    if (doesSearchKeyboardExist) hasForceCanceledSearch = true;
    UIManager::instance()->forceCancelAnyOpenGenericKeyboard();
}

}
