#pragma once
#include "engine/async/Promise.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/RowList.h"
#include "ui/lists/Scrolling.h"

namespace Game {

using namespace engine;

class ListViewItemBase;

// The data of one row and its place in the list. Screens derive their own records from it. A record that is given to
// the list again keeps its size.
class ListViewItemData {
public:
    explicit ListViewItemData(std::string templateName = {}) : templateName(std::move(templateName)) {}
    virtual ~ListViewItemData() = default;

    std::string templateName;  // one of the list's templates; empty: the first
    float position = 0;        // where it starts, from the start of the list
    bool inView = false;
    bool isSizeDirty = true;

    // The row's size along the list. Until somebody sets it, the row takes the size of its template.
    float size() const { return extent; }
    void setSize(float size);
    bool isSizeSet() const;

    ListViewItemBase* item() const { return row.get(); }  // none while it is out of sight
    void setItem(ListViewItemBase* item);

private:
    static constexpr float unset = -1;
    float extent = unset;
    Ref<ListViewItemBase> row;
};

// The data of a list whose rows need no data of their own.
class ListViewItemInspectorData : public ListViewItemData {
public:
    using ListViewItemData::ListViewItemData;
};

// A record for rows that open into further rows; the list leaves those alone.
template <class ChildType>
class ListViewItemNestedData : public ListViewItemData {
public:
    using ListViewItemData::ListViewItemData;
    bool expanded = false;
    std::vector<ChildType> children;
};

// A row of the list. It is used again and again for other records.
class ListViewItemBase : public Component {
public:
    // Takes over a record. What must be seen at once is filled here, the rest in the next frame.
    virtual void Setup(std::shared_ptr<ListViewItemData> data);
    virtual void Cleanup() { record = nullptr; }
    virtual void UpdateImmediateData() = 0;
    virtual void UpdateDirtyData() = 0;
    // Every `UpdateDirtyData` must end with this call, perhaps later, when a picture has come. Without it the row is
    // never updated again.
    virtual void OnUpdateComplete() { isUpdating = false; }

    bool isDirty = false, isUpdating = false;
    const std::shared_ptr<ListViewItemData>& boundRecord() const { return record; }

    void created() override { Element::on(node()); }
    void update() override;

private:
    std::shared_ptr<ListViewItemData> record;
};

template <class DataType = ListViewItemInspectorData>
class ListViewItem : public ListViewItemBase {
public:
    DataType* data() const { return static_cast<DataType*>(boundRecord().get()); }
    std::shared_ptr<DataType> sharedData() const { return std::static_pointer_cast<DataType>(boundRecord()); }
};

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
// adds the types of one list, and ListRow is for rows that need a single class.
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

// One record of the list, with the value that its ListRow shows. The value can be of any type.
template <class Value>
class ListRecord : public ListViewItemData {
public:
    explicit ListRecord(Value value, std::string templateName = {})
        : ListViewItemData(std::move(templateName)), value(std::move(value)) {}
    Value value;
};

// A list row that needs only one class, for values that the game already has:
//
//     class StandingsRow : public ListRow<Standing> {
//         Ref<Label> player;
//         void show(const Standing& standing) override { player->setText(standing.name); }
//     public:
//         static void describe(Fields<StandingsRow>& f) { f("player", &StandingsRow::player); }
//     };
//     const ComponentClass<StandingsRow> standingsRow("StandingsRow");
//     const ComponentClass<ListOf<StandingsRow>> standingsList("StandingsList");
//
// The screen has a Ref<ListOf<StandingsRow>> and calls `standings->showAll(season.standings)`.
template <class Value>
class ListRow : public ListViewItem<ListRecord<Value>> {
public:
    using Record = ListRecord<Value>;
    const Value& value() const { return this->data()->value; }  // only while the row shows one

protected:
    virtual void show(const Value& value) = 0;

private:
    void UpdateImmediateData() override { show(value()); }
    void UpdateDirtyData() override { this->OnUpdateComplete(); }
};

template <class Row>
using ListOf = ListViewController<typename Row::Record, Row>;

// For a table of the best players and of those around one player: shows a thin row where places are left out between
// them. The list needs the template `Components/LeftOutPlaces`; `rank` counts from 1, and equal players may share one.
template <class Row>
void showLeftOutPlaces(std::vector<std::shared_ptr<Row>>& rows) {
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (rows[i]->rank > int(i) + 1) {
            rows.insert(rows.begin() + std::ptrdiff_t(i), std::make_shared<Row>("LeftOutPlaces"));
            return;
        }
}

}
