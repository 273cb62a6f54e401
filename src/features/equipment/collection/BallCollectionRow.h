#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/equipment/BallCollectionLoadData.h"
#include "features/equipment/collection/BallCollectionSort.h"
#include "features/equipment/collection/RarityDots.h"
#include "ui/lists/ListViewController.h"

namespace Game {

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
