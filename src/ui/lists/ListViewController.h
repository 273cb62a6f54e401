#pragma once
#include "engine/async/Promise.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/RowList.h"
#include "ui/lists/ListViewItem.h"
#include "ui/lists/Scrolling.h"

namespace Game {

struct ListViewItemTemplate {
    BlueprintRef blueprint;
    static void describe(auto& f) { f("blueprint", &ListViewItemTemplate::blueprint); }
};

// A list of any length in a scroll view. Only the rows near the window are alive; rows that leave it are used again for
// other records.
//
//     Scroll  at=fill
//       + StandingsList  spacing=24
//         templates  blueprint=StandingsRow
//
// It may also stand on the content of the view. This class is the part that all lists share. ListViewController below
// adds the types of one list, and ListRow.h has rows that need a single class.
class ListViewControllerBase : public Component, RowList::Source {
public:
    float renderBuffer = 200;  // units on both sides of the window in which rows are kept alive
    Edges listPadding;         // before the first and behind the last row
    float spacing = 0;
    bool horizontal = false;
    bool growsUpwards = false;                    // as in a chat: see RowList
    std::vector<ListViewItemTemplate> templates;  // found by the names of their blueprints
    // Rows size themselves: each new row is built once, unseen, before anything is shown. For short lists only.
    bool calculateDynamicContentSize = false;
    bool useMostRecentRecycle = true;  // false: reuses the row that has been free the longest

    Event<ListViewControllerBase&> onListViewPopulated;  // fired 0.15 s after the last change

    // Moves the content to this distance from its start, such as a record's position, within the range that the content
    // allows. Resolves when the content is there, or when something else moves the list.
    Promise<> verticalScrollTo(float targetPosition, Scrolling how = Scrolling::Smoothly, float scrollDuration = 0.5f);
    void resetScroll();

    ScrollView* scrollRect() const { return list->scroll(); }
    Element& rectTransform() const { return *Element::of(list->node()); }  // the element on which the rows stand
    // Puts another element where a row stands or could stand, below the same parent.
    void placeAsRow(Element& element, float position, float size) const { list->placeAsRow(element, position, size); }

    virtual void UpdateItems();  // brings rows and records in line, each frame

    void created() override;
    void update() override { UpdateItems(); }
    void destroyed() override;
    static void describe(Fields<ListViewControllerBase>& f);

protected:
    void setRecords(std::vector<std::shared_ptr<ListViewItemData>> newRecords, bool resetScrollFlag, bool refreshList);
    virtual void Setup();  // takes over the settings above, whenever new data comes

    virtual ListViewItemBase* rowOn(const Node& node) const = 0;  // the row on this node, if this list has such rows

private:
    std::size_t count() override { return shown.size(); }
    float sizeOf(std::size_t row) override;
    std::string_view kindOf(std::size_t row) override { return shown[row]->templateName; }
    Node& make(std::size_t row, Node& parent) override { return build(shown[row]->templateName, parent); }
    void bind(std::size_t row, Node& node) override;
    void release(Node& node) override;

    Node& build(const std::string& templateName, Node& parent);
    void exchangeRecords();
    Routine calculateSizes();
    void cleanupCalcSize();

    Ref<RowList> list;
    std::vector<std::shared_ptr<ListViewItemData>> records, shown;  // shown: still the old ones during a measurement
    bool hasNewRecords = false;
    bool refreshList = false;  // all rows are filled again at the next layout
    std::vector<Ref<ListViewItemBase>> calcItems;
    RoutineId calcRoutine = 0;
    Tween delayedEventCall;
};

// A list with one type of record and one type of row. It describes itself, so blueprints only need a name for it:
//     const ComponentClass<ListViewController<StandingsData, StandingsRow>> standingsList("StandingsList");
template <class DataType = ListViewItemInspectorData, class ItemType = ListViewItem<DataType>>
class ListViewController : public ListViewControllerBase {
public:
    using Data = std::vector<std::shared_ptr<DataType>>;

    // By default all rows are filled again and the list stays where it is.
    void setData(Data newData, bool resetScrollFlag = false, bool refreshList = true) {
        data = std::move(newData);
        setRecords({data.begin(), data.end()}, resetScrollFlag, refreshList);
    }
    const Data& getData() const { return data; }
    ItemType* rowOf(const DataType& record) const { return static_cast<ItemType*>(record.item()); }

    // The same with plain values, for a ListRow: each value gets a record of its own.
    template <class Value>
    requires std::constructible_from<DataType, Value>
    void showAll(const std::vector<Value>& values, bool resetScrollFlag = false) {
        Data rows;
        for (const Value& value : values) rows.push_back(std::make_shared<DataType>(value));
        setData(std::move(rows), resetScrollFlag);
    }

    template <class List>  // also for lists that derive from it
    static void describe(Fields<List>& f) {
        f.template inherit<ListViewControllerBase>();
    }

protected:
    ListViewItemBase* rowOn(const Node& node) const override { return node.get<ItemType>(); }
    Data data;
};

}
