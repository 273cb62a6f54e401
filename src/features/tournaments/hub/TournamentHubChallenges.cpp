/*
 * Lists the unlocked challenges by category and shows those of one category as a carousel or a
 * grid. open stores the wanted place and fetches the challenges if there are none yet;
 * updateCategoriesList then builds the categories and either enters the wanted one or falls back
 * to the list of categories. `now` holds the current place, and openCategory works out the
 * category from it, so methods change `now` before they redraw. placeChanged fires when a category
 * is entered or left.
 */
#include "features/tournaments/hub/TournamentHubChallenges.h"

#include <algorithm>

#include "account/UserServiceApi.h"
#include "core/ContentHost.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/store/RewardSums.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/challenge/TournamentHubVipItem.h"

namespace Game {

static const ComponentClass<TournamentHubCategoryRow> tournamentHubCategoryRowClass("TournamentHubCategoryRow");
static const ComponentClass<TournamentHubCategoryList> tournamentHubCategoryListClass("TournamentHubCategoryList");
static const ComponentClass<TournamentHubChallenges> tournamentHubChallengesClass("TournamentHubChallenges");

// --- a category

void TournamentHubCategoryRow::show(const HubCategory& category) {
    std::string file = category.categoryKey;
    // The picture's file name has underscores for spaces: the key "A B" loads
    // VIP_CATEGORY_A_B.png.
    std::ranges::replace(file, ' ', '_');
    picture->setToDefaultImage();
    picture->setImageUrl(imageHost() + "/VIP_CATEGORY_" + file + ".png").ifPossible();
    nameLabel->setText(TournamentUtils::getLocalizedCategoryName(category.categoryKey));
    countLabel->setText(translate("tournaments", "vip.challenges-count",
                                  {{"quantity", toText(std::ssize(category.challenges), NumberFormat::Thousands)}}));
    notificationGrowl->setActive(category.hasNews);
}

void TournamentHubCategoryRow::onClickCategory() {
    node().findAbove<TournamentHubChallenges>()->goToChallengeCategory(value().categoryKey);
}

// --- all of them

void TournamentHubChallenges::created() {
    // A change of the sort redraws the open category; showChallenges returns early when none is
    // open.
    tournamentVipSort->changed.subscribe(this, [this] { showChallenges(); });
}

void TournamentHubChallenges::open(const TournamentHubLoadData& wanted) {
    now = wanted;
    // Challenges that were fetched before are used again, without another request.
    if (unlockedChallenges) return updateCategoriesList();
    getService<ChallengeServiceApi>().getUnlockedChallenges().then(this, [this](const auto& challenges) {
        unlockedChallenges = challenges;
        updateCategoriesList();
    });
}

// On the first visit, no challenge counts as new. Challenges that are not available yet are left out.
void TournamentHubChallenges::updateCategoriesList() {
    const auto& settings = player().clientSettings;
    // This has to stay a reference: on a first visit markSeen fills the set, and the loop below
    // must find those ids in it. A copy would still be empty and would mark every challenge as
    // new.
    const auto& seen = settings->seenVIPChallenges;
    if (seen.empty()) {
        std::vector<std::string> all;
        for (auto& [id, challenge] : *unlockedChallenges) all.push_back(id);
        markSeen(all);
    }
    fullySortedCategories.clear();
    for (auto& [key, ids] : TournamentUtils::getCategoriesSortedWithChallenges(*unlockedChallenges, true)) {
        HubCategory category{key};
        for (auto& id : ids) {
            const Challenge& challenge = *unlockedChallenges->at(id);
            if (challenge.hasAvailableTime() && !challenge.isPastAvailableTime()) continue;
            category.challenges.push_back(id);
            // One unseen challenge or one unclaimed reward marks the whole category. Opening the
            // category does not clear a mark that comes from a reward, and the mark is worked out
            // again only when the categories are rebuilt.
            category.hasNews |= !seen.contains(id) || challengeHasUnclaimedReward(player(), id);
        }
        if (!category.challenges.empty()) fullySortedCategories.push_back(std::move(category));
    }
    categoryList->showAll(fullySortedCategories);
    noCategoriesText->node().setActive(fullySortedCategories.empty());
    noCategoriesText->setText(translate("tournaments", "vip.no-categories"));
    if (const HubCategory* category = openCategory())
        showCategory(*category);
    else
        leaveCategory();
}

// The pointer leads into fullySortedCategories and goes stale when updateCategoriesList refills
// it, so callers use it at once. A wanted category that is not in the list, for example because
// none of its challenges is available yet, also gives none.
const HubCategory* TournamentHubChallenges::openCategory() const {
    // Relies on the order of ScreenLocation: the values after Categories are those inside a
    // category.
    if (now.startingScreenLocation <= Location::Categories) return nullptr;
    const auto found = std::ranges::find_if(fullySortedCategories, [this](const HubCategory& category) {
        return isSameWord(category.categoryKey, now.startingScreenCategory);
    });
    return found == fullySortedCategories.end() ? nullptr : &*found;
}

bool TournamentHubChallenges::leaveCategory() {
    // Read before the parts are switched, because afterwards the answer would be false every time.
    const bool wasInOne = categoryPart->isActive();
    now = {Location::Categories};
    categoriesPart->setActive(true);
    categoryPart->setActive(false);
    views->setActive(false);
    placeChanged();
    return wasInOne;
}

// --- one of them

void TournamentHubChallenges::goToChallengeCategory(const std::string& categoryKey) {
    now.startingScreenCategory = categoryKey;
    // A view that was already chosen inside a category is kept. leaveCategory resets the location,
    // so the next category opens as a carousel even if the last one was a grid.
    if (now.startingScreenLocation <= Location::Categories) now.startingScreenLocation = Location::ChallengeCarousel;
    if (const HubCategory* category = openCategory()) showCategory(*category);
}

void TournamentHubChallenges::showCategory(const HubCategory& category) {
    categoriesPart->setActive(false);
    categoryPart->setActive(true);
    views->setActive(true);
    showChallenges();
    placeChanged();
    // All the challenges of the category count as seen once it is opened, whether or not the
    // player scrolls to them.
    markSeen(category.challenges);
}

void TournamentHubChallenges::markSeen(const std::vector<std::string>& challenges) {
    auto& users = getService<UserServiceApi>();
    const auto& settings = player().clientSettings;
    // Ids that are in the set already do not make it grow, so an unchanged size means there is
    // nothing to send.
    const std::size_t before = settings->seenVIPChallenges.size();
    settings->seenVIPChallenges.insert(challenges.begin(), challenges.end());
    if (settings->seenVIPChallenges.size() != before) users.updateClientSettings(settings).ifPossible();
}

void TournamentHubChallenges::onVipUserViewTypeToggle(bool isGrid) {
    now.startingScreenLocation = isGrid ? Location::ChallengeGrid : Location::ChallengeCarousel;
    showChallenges();
}

void TournamentHubChallenges::showChallenges() {
    const HubCategory* category = openCategory();
    if (!category) return;
    TournamentVipSort::Challenges all;
    // The ids were taken from unlockedChallenges when the categories were built, so at finds each
    // of them.
    for (auto& id : category->challenges) all.push_back(unlockedChallenges->at(id));
    const auto shown = tournamentVipSort->chosenOf(all);
    const bool isGrid = now.startingScreenLocation == Location::ChallengeGrid;
    setState(*views, isGrid ? "grid" : "carousel");
    gridPart->setActive(isGrid);
    carouselPart->setActive(!isGrid);
    if (isGrid)
        vipGrid->data.ResetItems(TournamentHubVupRowDataModel::rowsOf(shown, vipListItemRow->name(), 2));
    else
        vipCarousel->data.ResetItems(TournamentHubVupRowDataModel::rowsOf(shown, vipListItem->name(), 1));
    noChallengesText->node().setActive(shown.empty());
    noChallengesText->setText(translate(
        "tournaments", tournamentVipSort->isAnythingLeftOut() ? "vip.no-challenges-search" : "vip.no-challenges"));
}

}
