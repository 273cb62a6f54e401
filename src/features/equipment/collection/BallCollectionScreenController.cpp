/*
 * Shows the released balls as rows of cards, narrowed by category and ownership and sorted by a
 * chosen figure. beginLoad settles whose collection it is, and afterLoad gathers the balls and
 * calls showTexts. From there updateCategories builds the tabs and presses the first one, which
 * selects it and ends in updateList. Later choices of a sort, tab or filter also end in
 * updateList, which builds the rows anew from the stored state. It reads the selected tab, so it
 * can't run before updateCategories.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/collection/BallCollectionHeaderController.h"
#include "features/equipment/collection/BallCollectionItems.h"
#include "features/social/SocialUserServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/TextDropdown.h"
#include "ui/widgets/tweens/QorTweenManager.h"

namespace Game {

namespace {

// Height of the empty row that closes the list, so that the last cards don't end right at the
// edge.
constexpr float roomBelowLastRow = 24;  // units

// In the order of the sort types.
constexpr std::pair<const char*, const char*> sortTexts[] = {
    {"ballCollection", "albatross"},   {"ballCollection", "alphabetical"},  {"game", "hole.result.birdie"},
    {"game", "hole.result.eagle"},     {"game", "hole.result.hole-in-one"}, {"profile", "label.longest-drive"},
    {"profile", "label.longest-putt"}, {"ballCollection", "release-date"},  {"inventory", "stat.power"},
    {"inventory", "stat.sidespin"},    {"inventory", "stat.wind"}};

void tellOfBallCollection(const std::string& action, bool isOwn) {
    tellOfCollection("ball-collection", "Ball Collection", action, isOwn);
}

// The album of all balls that were ever released, as this player or another one has filled it.
class BallCollectionScreenController : public UIScreen {
public:
    using SortType = BallCollectionSortType;
    // updateList cuts the balls into rows of this length: 7 balls make rows of 3, 3 and 1.
    static constexpr int NUMBER_OF_BALLS_PER_ROW = 3;
    static constexpr SortType defaultSort = SortType::DATE_LAUNCHED;

    // --- what the player does
    // Choosing the same one again turns the order round.
    void onFilterDropdownValueChanged(int sort) { updateList(SortType(sort), Order::AsChosen); }

    void onClickBallOwnedFilter() {
        isBallOwnedFilterEnabled = !isBallOwnedFilterEnabled;
        setState(*ballOwnedFilterButton, isBallOwnedFilterEnabled ? "selected" : "");
        // The sort type stays the same here, and with AsChosen that would count as choosing it
        // again and turn the order round.
        updateList(currentSortType, Order::Kept);
    }

    // Opens and closes the menu of categories.
    void onClickCollectionFilter() {
        isCollectionFilterEnabled = !isCollectionFilterEnabled;
        collectionFilter->Show(isCollectionFilterEnabled);
        collectionScrim->Show(isCollectionFilterEnabled);
    }

    // Without data it is the player's own collection.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Both sources of the data end in this lambda. It is captured by copy below, because the
        // requests may finish after this method has returned.
        auto show = [this](const BallCollectionLoadData& whose) {
            shown = std::make_shared<BallCollectionLoadData>(whose);
            isOwn = player().id == shown->userSummary.userId;
            header->updateHeader(shown->userSummary, shown->socialUserInfo);
            tellOfBallCollection("Opened", isOwn);
        };
        if (const auto* whose = data.as<BallCollectionLoadData>()) {
            show(*whose);
        } else {
            auto& users = getService<UserServiceApi>();
            const std::string id = player().id;
            // The cached summary may be older than the latest balls, so it is dropped before
            // asking.
            users.invalidateUserSummaryCache(id);
            // The load waits for both requests, since afterLoad and what it calls read the
            // collection without a check.
            addLoadDependency(users.getUserSummary(id).then(this, [=, this](const UserSummary& own) {
                // The summary arrives as a reference that may not outlive this callback. The inner
                // lambda captures it by copy, so it is still there when the social data comes.
                return getService<SocialUserServiceApi>().getSocialUserInfo(id).then(this,
                                                                                     [=](const SocialUserInfo& info) {
                                                                                         show({own, info});
                                                                                     });
            }));
        }
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        hear<InventoryBallUpdatedEvent>(
            this, [this](const InventoryBallUpdatedEvent&) { handleInventoryBallUpdatedEvent(); });
        LocManager::instance()->onLocalizationUpdated.subscribe(this, [this] { showTexts(); });
        // BallCollectionButton goes by this same setting for its badge.
        noteVisit(&GlobalSettings::hasViewedBallCollection);
        // Must be complete before showTexts, which counts the categories from these balls.
        for (auto& [id, ball] : getService<InventoryServiceApi>().getReleasedBallProgressionItemList())
            balls.push_back(ball);
        showTexts();
    }

    void didShow() override {
        UIScreen::didShow();
        lock.release();
    }

    void beginHide() override {
        UIScreen::beginHide();
        // Covers a screen that is hidden before didShow has released the lock.
        lock.release();
        tellOfBallCollection("Dismiss", isOwn);
    }

    void created() override {
        UIScreen::created();
        lock = InputLock("BALLCOLLECTION_LOCK", false);
    }

    static void describe(Fields<BallCollectionScreenController>& f) {
        f.inherit<UIScreen>();
        using S = BallCollectionScreenController;
        f("header", &S::header), f("ballList", &S::ballList), f("noBallsLabel", &S::noBallsLabel);
        f("sortFilterDropdown", &S::sortFilterDropdown);
        f("ballOwnedFilterButton", &S::ballOwnedFilterButton), f("categoryTextLabel", &S::categoryTextLabel);
        f("categories", &S::categories), f("BallCollectionTabItemTemplate", &S::BallCollectionTabItemTemplate);
        f("collectionFilter", &S::collectionFilter), f("collectionScrim", &S::collectionScrim);
        f.method("onFilterDropdownValueChanged", &S::onFilterDropdownValueChanged);
        f.method("onClickBallOwnedFilter", &S::onClickBallOwnedFilter);
        f.method("onClickCollectionFilter", &S::onClickCollectionFilter);
    }

private:
    // Kept leaves the direction alone, for filters and redraws. AsChosen applies the rule for a
    // choice made in the sort menu.
    enum class Order { Kept, AsChosen };

    void showTexts() {
        std::vector<std::string> options;
        // The position in this list comes back from the menu as a number and is cast to a sort
        // type. A new sort type therefore needs its text at the same position.
        for (auto& [file, key] : sortTexts) options.push_back(translate(file, key));
        sortFilterDropdown->setOptions(std::move(options), int(currentSortType));
        // The tabs carry translated names too, so they are built again. This also returns the
        // selection to all balls.
        updateCategories();
    }

    void handleInventoryBallUpdatedEvent() {
        // The exchange stands first so that the flag is cleared by the first event in any case.
        // Later events matter for the player's own collection alone, as they are about this
        // player's balls.
        if (std::exchange(skipFirstBallUpdate, false) || !isOwn) return;
        auto& users = getService<UserServiceApi>();
        users.invalidateUserSummaryCache(shown->userSummary.userId);
        users.getUserSummary(shown->userSummary.userId)
            .then(this,
                  [this](const UserSummary& fresh) {
                      // The stored object is const and gets replaced as a whole. The social data
                      // is copied out of the old one before the assignment lets go of it.
                      shown = std::make_shared<BallCollectionLoadData>(
                          BallCollectionLoadData{fresh, shown->socialUserInfo});
                      header->updateHeader(shown->userSummary, shown->socialUserInfo);
                      updateCategories();
                  })
            .ifPossible();
    }

    // All balls come first, then the categories, those first of which the player has had most balls.
    void updateCategories() {
        // The member is emptied before the first tab is destroyed, so it doesn't hold references
        // to tabs that are gone.
        for (auto& tab : std::exchange(ballCategoryContainers, {})) tab->node().destroy();
        const auto& acquired = shown->userSummary.ballCollection.ballsAcquired;
        std::vector<BallCategoryItemController::Category> found;
        for (auto& ball : balls)
            for (auto& info : ball->metadata.categories) {
                // A ball adds to every category it names, so the totals of the tabs can sum to
                // more than the number of balls. A ball in two categories adds 1 to each.
                auto category = std::ranges::find(found, info.ballId, &BallCategoryItemController::Category::id);
                // insert may move the elements, so the iterator has to be taken from its result.
                if (category == found.end())
                    category = found.insert(category, {.id = info.ballId, .name = info.localizedBallName()});
                ++category->totalQuantity;
                if (acquired.contains(ball->ballId)) ++category->quantity;
            }
        // Being stable, the sort keeps equal categories in the order in which they were found:
        // quantities of 2, 5 and 2 become 5, 2, 2, with the earlier 2 still ahead.
        std::ranges::stable_sort(found, std::greater(), &BallCategoryItemController::Category::quantity);
        // This refers to the tab itself and not to its entry in the vector, so it stays valid
        // while further tabs are added.
        auto& all = addCategory({.id = "basic",
                                 .name = translate("ballCategory", "basic"),
                                 .quantity = collectedBalls(shown->userSummary),
                                 .totalQuantity = int(balls.size()),
                                 .isDefault = true});
        for (auto& category : found) addCategory(std::move(category));
        // Pressing it like a player would marks the tab, replaces the selection that pointed to a
        // destroyed tab, and fills the list.
        all.onPressed();
    }

    BallCategoryItemController& addCategory(BallCategoryItemController::Category category) {
        auto& tab = *BallCollectionTabItemTemplate.instantiate(&categories->node()).get<BallCategoryItemController>();
        tab.setItemDefn(std::move(category),
                        [this](BallCategoryItemController& chosen) { updateSelectedCategory(chosen); });
        ballCategoryContainers.emplace_back(tab);
        return tab;
    }

    void updateSelectedCategory(BallCategoryItemController& tab) {
        // Has to be set before updateList, which filters by it and shows its name.
        selectedBallCategory = tab;
        // The pressed tab has marked itself already, so the others alone are cleared.
        for (auto& other : ballCategoryContainers)
            if (other != &tab) other->setSelected(false);
        updateList(currentSortType, Order::Kept);
    }

    bool isInSelectedCategory(const BallProgressionItem& ball) const {
        const auto& category = selectedBallCategory->category();
        // The tab for all balls is accepted by its flag, so its id needn't occur in the metadata
        // of a ball.
        return category.isDefault ||
               std::ranges::find(ball.metadata.categories, category.id, &BallProgressionItem::CategoryInfo::ballId) !=
                   ball.metadata.categories.end();
    }

    void updateList(SortType sort, Order order) {
        // A different sort type starts ascending, and the same one again flips the direction. At
        // the start, with release dates ascending, choosing the release date gives descending, and
        // choosing eagles after that gives ascending.
        if (order == Order::AsChosen) isAscending = sort != currentSortType || !isAscending;
        // Comes after the comparison above, which needs the previous type.
        currentSortType = sort;
        const BallCollection& collection = shown->userSummary.ballCollection;
        // Sorts the full list in place before any filter, so the loop below can pick balls in
        // their final order.
        sortBallCollectionList(balls, collection.ballStats, collection.ballsAcquired, isAscending, sort);

        // Holds its own copy of the collection, shared by the rows of this run. Rows from an
        // earlier run keep the view they were made with.
        const auto viewed = std::make_shared<const BallCollectionViewed>(BallCollectionViewed{*shown, sort, isOwn});
        BallCollectionList::Data rows;
        for (auto& ball : balls) {
            if (!isInSelectedCategory(*ball)) continue;
            if (isBallOwnedFilterEnabled && !collection.ballsAcquired.contains(ball->ballId)) continue;
            // A row is opened when a ball needs it, so none is ever left without balls in this
            // loop. With 7 matching balls, rows open at the 1st, 4th and 7th.
            if (rows.empty() || rows.back()->value.balls.size() == NUMBER_OF_BALLS_PER_ROW)
                rows.push_back(std::make_shared<BallCollectionRowData>(BallCollectionRow{{}, viewed}));
            rows.back()->value.balls.push_back(ball);
        }
        // Must be asked before the closing row is added, as the list is never empty after that.
        noBallsLabel->setActive(rows.empty());
        rows.push_back(std::make_shared<BallCollectionRowData>(BallCollectionRow{{}, viewed}));
        rows.back()->setSize(roomBelowLastRow);
        ballList->setData(std::move(rows));

        // The heading repeats the amount from the tab, which ignores the filter for owned balls.
        const auto& category = selectedBallCategory->category();
        categoryTextLabel->setText(category.name + "  " + category.amount());
    }

    // Null until the collection has been loaded. An update puts a new object here instead of
    // changing this one.
    std::shared_ptr<const BallCollectionLoadData> shown;
    bool isOwn = false, isBallOwnedFilterEnabled = false, isCollectionFilterEnabled = false;
    bool skipFirstBallUpdate = true;  // the event with all balls, which every subscriber gets
    SortType currentSortType = defaultSort;
    bool isAscending = true;
    std::vector<std::shared_ptr<BallProgressionItem>> balls;  // all that were released, in the order shown
    std::vector<Ref<BallCategoryItemController>> ballCategoryContainers;
    Ref<BallCategoryItemController> selectedBallCategory;
    InputLock lock;

    Ref<BallCollectionHeaderController> header;
    Ref<BallCollectionList> ballList;
    Ref<TextDropdown> sortFilterDropdown;
    Ref<Node> noBallsLabel, ballOwnedFilterButton;
    Ref<Label> categoryTextLabel;
    Ref<Element> categories;
    BlueprintRef BallCollectionTabItemTemplate;
    Ref<QorTweenManager> collectionFilter, collectionScrim;
};
const ComponentClass<BallCollectionScreenController> ballCollectionScreenClass("BallCollectionScreenController");

// Opened without data, so it takes the path for the player's own collection.
const ViewExample ballCollectionExample(ballCollectionScreen);

}

}
