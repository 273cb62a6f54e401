#pragma once
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/collection/BallCategoryItemController.h"
#include "features/equipment/collection/BallCollectionHeaderController.h"
#include "features/equipment/collection/BallCollectionRow.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/TextDropdown.h"
#include "ui/widgets/tweens/QorTweenManager.h"

namespace Game {

// The album of all balls that were ever released, as this player or another one has filled it.
class BallCollectionScreenController : public UIScreen {
public:
    using SortType = BallCollectionSortType;
    static constexpr int NUMBER_OF_BALLS_PER_ROW = 3;
    static constexpr SortType defaultSort = SortType::DATE_LAUNCHED;

    // --- what the player does
    void onFilterDropdownValueChanged(int sort);  // choosing the same one again turns the order round
    void onClickBallOwnedFilter();
    void onClickCollectionFilter();  // opens and closes the menu of categories

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginHide() override;
    void created() override;
    static void describe(Fields<BallCollectionScreenController>& f);

private:
    enum class Order { Kept, AsChosen };

    void handleInventoryBallUpdatedEvent();
    void showTexts();
    void updateCategories();
    BallCategoryItemController& addCategory(BallCategoryItemController::Category category);
    void updateSelectedCategory(BallCategoryItemController& tab);
    bool isInSelectedCategory(const BallProgressionItem& ball) const;
    void updateList(SortType sort, Order order);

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

}
