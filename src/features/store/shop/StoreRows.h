#pragma once
#include "engine/interface/Face.h"
#include "features/store/shop/StoreItemController.h"
#include "features/store/shop/StoreShelves.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

// The store is one list, so that only the rows near the visible part exist. A row is the head of a section, some of its
// items, or all special offers, which are turned like pages.
struct StoreRowData : ListViewItemData {
    StoreRowData(const char* templateName, const StoreShelf& shelf) : ListViewItemData(templateName), shelf(shelf) {}
    StoreShelf shelf;  // of a row of items, with these only

    // Whether an older list and a newer one have this row in the same place.
    bool isSamePlace(const StoreRowData& other) const;
};

class StoreRow : public ListViewItem<StoreRowData> {
protected:
    void UpdateDirtyData() override { OnUpdateComplete(); }
};

// Where a section begins.
class StoreSectionController : public StoreRow {
public:
    void updateTimer();  // once a second, while the whole section is going to be renewed

    void created() override;
    static void describe(Fields<StoreSectionController>& f);

private:
    void UpdateImmediateData() override;
    Ref<Label> sectionHeader, timerLabel;
    Ref<Node> timer;
};

// Items side by side.
template <class Place>
class StoreRowOf : public StoreRow {
public:
    static void describe(auto& f) { f("items", &StoreRowOf::items); }

private:
    void UpdateImmediateData() override {
        fillPlaces(items, data()->shelf.items, [](Place& place, const StoreItem& item) { place.setItemDefn(item); });
    }
    std::vector<Ref<Place>> items;
};
using StoreItemsRow = StoreRowOf<StoreItemController>;

// The pass of the season, alone and with some ranks, on the season's picture.
class StoreSeasonItemController : public Component {
public:
    void setItemDefn(const StoreItem& item);
    void open();  // the window that sells it
    static void describe(Fields<StoreSeasonItemController>& f);

private:
    StoreItem storeItemDefn;
    Ref<Face> ground;  // in the colour that the season has for it
    Ref<WebImage> backgroundImage;
    Ref<Label> itemName;
    Ref<PriceLabel> price;
};
using StoreSeasonRow = StoreRowOf<StoreSeasonItemController>;

using StoreList = ListViewController<StoreRowData, StoreRow>;

}
