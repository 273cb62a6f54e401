#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/collection/BallCollectionSort.h"
#include "features/equipment/collection/RarityDots.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// One category of balls in the collection's menu: how many there are in it, and how many of them the player has had.
class BallCategoryItemController : public Component {
public:
    struct Category {
        std::string id, name;  // the id also names its picture
        int quantity = 0, totalQuantity = 0;
        bool isDefault = false;  // all balls
        std::string amount() const { return std::to_string(quantity) + "/" + std::to_string(totalQuantity); }
    };
    void setItemDefn(Category category, std::function<void(BallCategoryItemController&)> chosen);
    const Category& category() const { return shown; }

    void setSelected(bool isSelected);
    bool getSelected() const { return isSelected; }
    void onPressed();
    static void describe(Fields<BallCategoryItemController>& f);

private:
    Category shown;
    std::function<void(BallCategoryItemController&)> updateCategoriesCallback;
    bool isSelected = false;
    Ref<WebImage> ballImage;
    Ref<Label> categoryNameText, ballQuantityText;
};

// Whose collection is shown, and how. All rows of a list share it, but not the balls: all screens share those.
struct BallCollectionViewed {
    BallCollectionLoadData player;
    BallCollectionSortType sort{};
    bool isOwn = false;
};

// One ball of the collection. A tap tells more of it.
class BallCollectionItemController : public Component {
public:
    void setItemDefn(std::shared_ptr<BallProgressionItem> ball, std::shared_ptr<const BallCollectionViewed> viewed);
    void onClick();
    static void describe(Fields<BallCollectionItemController>& f);

private:
    std::shared_ptr<BallProgressionItem> ballProgressionItem;
    std::shared_ptr<const BallCollectionViewed> viewed;
    bool isPurchaseable = false;  // by this player, now

    Ref<Node> card;     // is in the state collected or uncollected
    Ref<Node> ballBuy;  // a sign that the store has it
    Ref<Label> ballNameText, titleText, statsText;
    Ref<WebImage> ballImage;
    Ref<RarityDots> rarity;
};

struct BallCollectionRow {
    std::vector<std::shared_ptr<BallProgressionItem>> balls;  // none for the one that closes the list
    std::shared_ptr<const BallCollectionViewed> viewed;
};
using BallCollectionRowData = ListRecord<BallCollectionRow>;

class BallCollectionItemContainerController : public ListRow<BallCollectionRow> {
public:
    std::vector<Ref<BallCollectionItemController>> ballCollectionItemList;
    static void describe(Fields<BallCollectionItemContainerController>& f);

private:
    void show(const BallCollectionRow& row) override;
};
using BallCollectionList = ListOf<BallCollectionItemContainerController>;

}
