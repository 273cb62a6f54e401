#pragma once
#include "features/equipment/bag/InventoryItemController.h"
#include "ui/lists/ListViewController.h"

// Any number of clubs, balls or pins as rows of cards, of which only those in sight are alive. The list knows the ids;
// what a card shows is asked for when it comes into sight, so that it is never old.
//
//     Scroll cards
//       + InventoryList  spacing=24
//         templates  blueprint=Row
//
//     Node Row  size=fill,312
//       + InventoryRow
//       Node items  at=fill layout=row gap=24 align=left
//         Components/InventoryItem
//         Components/InventoryItem
//
//     cards->fill = [this](InventoryItemController& card, const std::string& ballId) { ... };
//     cards->showItems(ballIds);
//     cards->redraw(ballId);  // that one alone
namespace Game {

class InventoryRowData : public ListViewItemData {
public:
    using ListViewItemData::ListViewItemData;
    std::vector<std::string> ids;  // no more than the row has cards
    std::string title;             // where the row has a label for one
};

class InventoryRow : public ListViewItem<InventoryRowData> {
public:
    std::vector<Ref<InventoryItemController>> items;
    Ref<Label> title;  // may be missing

    // Fills all of its cards, or only those that showed something else before.
    void show(const std::vector<std::string>& before = {});
    bool isFilled() const { return !isWaiting; }
    void update() override;
    static void describe(Fields<InventoryRow>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    bool isWaiting = false;  // for its turn to be filled
};

class InventoryList : public ListViewController<InventoryRowData, InventoryRow> {
public:
    // Fills a card. It has to set everything each time, since the card may have shown another thing before.
    std::function<void(InventoryItemController& card, const std::string& id)> fill;

    int cardsInRow = 4;
    // A screenful of new cards would hold a frame: the first rows are filled at once, the others in the next frames.
    static constexpr int rowsAFrame = 2;
    bool mayFillRow();

    // Cards that stay where they were are not drawn again. If one of them has changed, call `redraw`.
    void showItems(const std::vector<std::string>& ids, bool resetScroll = false);
    void showRows(Data rows, bool resetScroll = false);
    // Rows for `showRows`, the first of them with a title; built from this template.
    static void append(Data& rows, const std::vector<std::string>& ids, std::size_t cardsInRow,
                       const std::string& templateName = {}, const std::string& title = {});

    InventoryItemController* cardOf(const std::string& id) const;  // none while it is out of sight or not filled yet
    void redraw(const std::string& id);
    void redrawAll();  // those in sight
    static void describe(Fields<InventoryList>& f);

private:
    std::int64_t frame = -1;
    int rowsFilled = 0;  // in that frame
};

}
