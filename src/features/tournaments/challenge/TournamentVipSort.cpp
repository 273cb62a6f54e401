/*
 * Narrows a list of challenges to those that pass the chosen filters and search words, and puts
 * them in the chosen order. created() fills the widget with choices built from the names of the
 * enum values; chosenOf() reads the selected ids back and gives them to the two static functions,
 * which turn them into enum values again. The static functions work on their arguments alone. A
 * new choice in the widget comes out as `changed`, after which chosenOf() gives a different
 * result.
 */
#include "features/tournaments/challenge/TournamentVipSort.h"

#include <algorithm>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/Letters.h"
#include "engine/text/PlainText.h"
#include "features/tournaments/TournamentUtils.h"

namespace Game {

static const ComponentClass<TournamentVipSort> tournamentVipSortClass("TournamentVipSort");

void TournamentVipSort::created() {
    SortAndFilterWidget::Filters filters;
    for (auto each : {VipFilters::COMPLETE, VipFilters::NOT_COMPLETE, VipFilters::FREE, VipFilters::LEAVING_SOON})
        filters.push_back(std::make_shared<SimpleFilter>(std::string(enumText(each))));
    SortAndFilterWidget::Sorts sorts;
    using enum VipSorts;
    for (auto each : {AGE, ALPHABETICAL, ENTRY_COST_VIRTUAL, ENTRY_COST_PREMIUM, ENTRY_COST_REAL})
        sorts.push_back(std::make_shared<SimpleSort>(std::string(enumText(each)), each != AGE));  // the newest first
    sortAndFilterWidget->setAscending(false);
    // AGE was pushed first, so sorts.front() makes it the default. Together with the descending
    // order set above, the latest timeCreated leads the list. Another value at the head of the
    // loop would change the default.
    sortAndFilterWidget->setData(filters, sorts, sorts.front());
    sortAndFilterWidget->updateSortAndFilterUI();
    sortAndFilterWidget->updateSortOrderUI();
    // Subscribed last, so that nothing the set-up above may raise is passed on as a choice of the
    // player.
    sortAndFilterWidget->onUpdateSortAndFilter.subscribe(this, [this] { changed(); });
}

// Tells that a filter or word is set, not that a challenge has really dropped out: with FREE
// chosen and a list of free challenges it is still true.
bool TournamentVipSort::isAnythingLeftOut() const {
    return !sortAndFilterWidget->getSelectedFilters().empty() || !sortAndFilterWidget->getSearchKeywords().empty();
}

TournamentVipSort::Challenges TournamentVipSort::chosenOf(const Challenges& challenges) const {
    std::vector<std::string> filters;
    for (auto& filter : sortAndFilterWidget->getSelectedFilters()) filters.push_back(filter->id);
    Challenges chosen;
    for (auto& challenge : challenges)
        if (isChallengeInFilter(*challenge, filters, player(), sortAndFilterWidget->getSearchKeywords()))
            chosen.push_back(challenge);
    const auto& sort = sortAndFilterWidget->getSelectedSort();
    return getSortedChallengesList(std::move(chosen), sort ? sort->id : "", sortAndFilterWidget->isSortAscending());
}

// Sorts its own copy of the list. Descending swaps the operands instead of reversing the result,
// so equal keys keep their incoming order both ways: A=5, B=3, C=5 gives B, A, C ascending and A,
// C, B descending.
TournamentVipSort::Challenges TournamentVipSort::getSortedChallengesList(Challenges challenges, std::string_view sort,
                                                                         bool isAscending) {
    const auto by = [&](auto keyOf) {
        std::ranges::stable_sort(challenges, [&](const auto& a, const auto& b) {
            return isAscending ? keyOf(*a) < keyOf(*b) : keyOf(*b) < keyOf(*a);
        });
    };
    const auto byPrice = [&](CurrencyType currency) {
        by([currency](const Challenge& each) { return each.getEntryPrice(currency); });
    };
    const auto known = enumValue<VipSorts>(sort);
    if (!known) return challenges;
    switch (*known) {
        // Metadata may be null; such a challenge is sorted by a default Instant.
        case VipSorts::AGE:
            by([](const Challenge& each) { return each.metadata ? each.metadata->timeCreated : Instant(); });
            break;
        case VipSorts::ALPHABETICAL:
            by([](const Challenge& each) { return inLowerCase(each.getLocalizedName()); });
            break;
        case VipSorts::ENTRY_COST_VIRTUAL: byPrice(CurrencyType::Virtual); break;
        case VipSorts::ENTRY_COST_PREMIUM: byPrice(CurrencyType::Premium); break;
        case VipSorts::ENTRY_COST_REAL: byPrice(CurrencyType::RealMoney); break;
    }
    return challenges;
}

bool TournamentVipSort::isChallengeInFilter(const Challenge& challenge, const std::vector<std::string>& filters,
                                            const User& user, const std::vector<std::string>& searchKeywords) {
    const auto* entry = user.challenge->entries.get(challenge.id);
    // `entry` is read only after the comparison with false has held, so this relies on that answer
    // being given just for challenges with an entry. One that was completed before but is active
    // again counts as not complete.
    const bool isComplete =
        TournamentUtils::isChallengeActiveEntry(challenge, user) == false && entry->timesCompleted > 0;
    // Filters are joined by "and": COMPLETE together with NOT_COMPLETE lets nothing through.
    const auto holds = [&](const std::string& filter) {
        const auto known = enumValue<VipFilters>(filter);
        if (!known) return true;
        switch (*known) {
            case VipFilters::COMPLETE: return isComplete;
            case VipFilters::NOT_COMPLETE: return !isComplete;
            case VipFilters::FREE: return challenge.isChallengeFree();
            case VipFilters::LEAVING_SOON: return challenge.isWithinCloseDuration() && !challenge.isPastCloseTime();
        }
        return true;
    };
    // Name and words go through the same plainLetters(), or they would not match. A word may stand
    // anywhere in the name, and empty lists of filters or words let the challenge pass.
    const std::string name = plainLetters(challenge.getLocalizedName());
    return std::ranges::all_of(filters, holds) && std::ranges::all_of(searchKeywords, [&](const std::string& word) {
               return name.find(plainLetters(word)) != std::string::npos;
           });
}

}
