#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/challenge/TournamentVipSort.h"
#include "ui/lists/ListViewController.h"
#include "ui/lists/QorGeneralScrollAdapter.h"

namespace Game {

struct HubCategory {
    std::string categoryKey;
    std::vector<std::string> challenges;  // their ids
    bool hasNews = false;                 // one that the player has not seen yet, or a reward that waits
};
// A category of challenges. A tap opens it.
class TournamentHubCategoryRow final : public ListRow<HubCategory> {
public:
    void onClickCategory();
    static void describe(auto& f) {
        using Row = TournamentHubCategoryRow;
        f("picture", &Row::picture), f("nameLabel", &Row::nameLabel), f("countLabel", &Row::countLabel);
        f("notificationGrowl", &Row::notificationGrowl);
        f.method("onClickCategory", &Row::onClickCategory);
    }

private:
    void show(const HubCategory& category) override;
    Ref<WebImage> picture;
    Ref<Label> nameLabel, countLabel;
    Ref<Node> notificationGrowl;
};
using TournamentHubCategoryList = ListOf<TournamentHubCategoryRow>;

// The challenges in the hub: first their categories, then the challenges of one category, as cards to leaf through or
// in a grid. It fills itself when the challenges have come.
class TournamentHubChallenges final : public Component {
public:
    using Location = TournamentHubLoadData::ScreenLocation;

    void open(const TournamentHubLoadData& wanted);
    const TournamentHubLoadData& place() const { return now; }
    bool leaveCategory();  // false when the player was in none
    void goToChallengeCategory(const std::string& categoryKey);
    void onVipUserViewTypeToggle(bool isGrid);
    Event<> placeChanged;

    void created() override;
    static void describe(auto& f) {
        using C = TournamentHubChallenges;
        f("categoriesPart", &C::categoriesPart), f("categoryPart", &C::categoryPart);
        f("gridPart", &C::gridPart), f("views", &C::views), f("carouselPart", &C::carouselPart);
        f("categoryList", &C::categoryList), f("vipGrid", &C::vipGrid), f("vipCarousel", &C::vipCarousel);
        f("vipListItemRow", &C::vipListItemRow), f("vipListItem", &C::vipListItem);
        f("tournamentVipSort", &C::tournamentVipSort), f("noChallengesText", &C::noChallengesText);
        f("noCategoriesText", &C::noCategoriesText);
        f.method("onVipUserViewTypeToggle", &C::onVipUserViewTypeToggle);
    }

private:
    void updateCategoriesList();
    void showCategory(const HubCategory& category);
    void markSeen(const std::vector<std::string>& challenges);
    void showChallenges();
    const HubCategory* openCategory() const;  // none while the categories are shown

    std::shared_ptr<const ChallengeServiceApi::Challenges> unlockedChallenges;  // none before they have come
    std::vector<HubCategory> fullySortedCategories;
    TournamentHubLoadData now{Location::Categories};

    Ref<Node> categoriesPart, categoryPart, gridPart, carouselPart, views;  // `views` switches between these two
    Ref<TournamentHubCategoryList> categoryList;
    Ref<QorGeneralScrollAdapter> vipGrid, vipCarousel;
    BlueprintRef vipListItemRow, vipListItem;  // a row of the grid, and a card to leaf through
    Ref<TournamentVipSort> tournamentVipSort;
    Ref<Label> noChallengesText, noCategoriesText;
};

}
