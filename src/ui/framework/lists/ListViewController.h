#pragma once
#include "engine/async/Promise.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/ScrollView.h"
#include "ui/framework/lists/ListViewItem.h"

namespace Qorvane {

// A kind of row: its blueprint, and rows of that kind that nobody needs now.
struct ListViewItemTemplate {
    BlueprintRef blueprint;
    std::vector<Ref<ListViewItemBase>> pool;
    static void describe(Fields<ListViewItemTemplate>& f) { f("blueprint", &ListViewItemTemplate::blueprint); }
};

// A list of any length on the content of a scroll view. Only the rows near the window are alive; those that leave it are
// used again. What all lists have in common; screens derive from ListViewController below.
//
//     ScrollView  at=fill viewport=window content=list
//       Node window  at=fill
//         + Mask
//         Node list  at=top size=fill,0
//           + StandingsList  spacing=24
//             templates  blueprint=StandingsRow
//
// A horizontal list's element stands `at=left size=0,fill`.
class ListViewControllerBase : public Component {
public:
    float renderBuffer = 200;  // units beyond the window, on both sides, in which rows are alive
    Edges listPadding;
    float spacing = 0;
    bool horizontal = false;
    std::vector<ListViewItemTemplate> templates;  // found by the names of their blueprints
    // Rows size themselves: all new ones are built once, unseen, before anything is shown. For short lists.
    bool calculateDynamicContentSize = false;
    bool useMostRecentRecycle = true;  // false: the row that has been free the longest

    Event<ListViewControllerBase&> onListViewPopulated;  // 0.15 s after the last change

    // The content's way from the top, such as a record's position; held within what the content allows. Resolves when it
    // is there, or when something else moves the list.
    Promise<> verticalScrollTo(float targetPosition, bool instant = false, float scrollDuration = 0.5f);
    void resetScroll();

    ScrollView* scrollRect() const { return view.get(); }
    Element& rectTransform() const { return *Element::of(node()); }
    const std::vector<std::shared_ptr<ListViewItemData>>& allRecords() const { return records; }
    // Stands as a row of this list with the given size, at its start.
    void anchorAsRow(Element& row, float size) const;
    void placeRow(Element& row, float position) const;

    virtual void Setup();
    virtual void ViewUpdate() { UpdateItems(); }
    virtual void ViewLateUpdate() { LateUpdateItems(); }
    virtual void UpdateItems();
    virtual void LateUpdateItems();
    virtual Vec2 GetObjectPivot(const Node* object) const;  // zero without a rectangle
    virtual Vec2 GetObjectSize(const Node* object) const;
    virtual void RecycleItem(const std::string& templateName, ListViewItemBase* item);

    void created() override;
    void started() override { Setup(); }
    void update() override { ViewUpdate(); }
    void lateUpdate() override { ViewLateUpdate(); }
    void destroyed() override;
    static void describe(Fields<ListViewControllerBase>& f);

protected:
    void setRecords(std::vector<std::shared_ptr<ListViewItemData>> newRecords, bool resetScrollFlag, bool refreshList);
    virtual ListViewItemBase* GetAndSetupItem(const std::shared_ptr<ListViewItemData>& data);
    virtual ListViewItemBase* GetItem(const std::shared_ptr<ListViewItemData>& data);
    virtual ListViewItemBase* rowOn(const Node& node) const = 0;  // of the type that this list shows

    bool refreshList = false;  // all rows are bound again at the next layout
    bool listDirty = false;    // rows were bound or given back
    bool calculatingSize = false;

private:
    Element::Axis axis() const { return horizontal ? Element::X : Element::Y; }
    float offset() const;  // how far the list has moved from its start
    ListViewItemTemplate* findTemplate(const std::string& name);
    ListViewItemBase* build(ListViewItemTemplate& kind);
    float templateSize(const std::string& name);
    void layOut(float from, float to);
    void fitContent();
    Routine calculateSizes();
    void cleanupCalcSize();

    Ref<ScrollView> view;
    std::map<std::string, ListViewItemTemplate*> m_Templates;
    std::map<std::string, float> templateSizes;
    std::vector<std::shared_ptr<ListViewItemData>> records, newItemsInView, sizeDirtyItems;
    std::vector<Ref<ListViewItemBase>> calcItems;
    RoutineId calcRoutine = 0;
    bool hasData = false, isRefreshing = false, isSetUp = false;
    Tween delayedEventCall;
};

// A list of one type of record and row.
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

protected:
    ListViewItemBase* rowOn(const Node& node) const override { return node.get<ItemType>(); }
    Data data;
};

}
