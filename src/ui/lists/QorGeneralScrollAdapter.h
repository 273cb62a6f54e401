#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/RowList.h"
#include "ui/lists/ExpandedRow.h"
#include "ui/lists/Scrolling.h"

namespace Game {

class QorGeneralScrollAdapter;
class QorGeneralScrollSnap;

struct QorGeneralScrollItem {
    BlueprintRef blueprint;  // models name it
    static void describe(auto& f) { f("blueprint", &QorGeneralScrollItem::blueprint); }
};
struct QorGeneralScrollSettings {
    float duration = 0.2f;                         // seconds
    float normalizedOffsetFromViewportStart = 0;   // where in the window the row ends up: 0 the start, 1 the end
    float normalizedPositionOfItemPivotToUse = 0;  // the point of the row that is put there
    Event<> onStart, onCompleted;                  // `onCompleted`: it has arrived, and did not jump
    static void describe(Fields<QorGeneralScrollSettings>& f);
};

// A template whose rows take at least this much room along the list.
class QorGeneralLayoutElement : public Component {
public:
    enum class QorGeneralLayoutSizeType { NONE, WIDTH, HEIGHT };
    QorGeneralLayoutSizeType sizeType = QorGeneralLayoutSizeType::NONE;
    float minSize = 0;
    std::optional<float> GetMinWidth() const;
    std::optional<float> GetMinHeight() const;
    static void describe(auto& f) {
        f("sizeType", &QorGeneralLayoutElement::sizeType);
        f("minSize", &QorGeneralLayoutElement::minSize);
    }
};

// The models of a list. Each change counts at once; the rows follow before the next frame is drawn.
class QorGeneralData {
public:
    using Model = std::shared_ptr<SimpleBaseModel>;
    explicit QorGeneralData(QorGeneralScrollAdapter& list) : list(list) {}

    int Count() const { return int(models.size()); }
    SimpleBaseModel& operator[](int index) const { return *models.at(std::size_t(index)); }
    const std::vector<Model>& all() const { return models; }
    void InsertOneAtEnd(Model model) { InsertItems(Count(), {std::move(model)}); }
    void InsertItems(int index, std::vector<Model> items);
    void RemoveItems(int index, int count);
    void RemoveOneFromStart() { RemoveItems(0, 1); }
    void ResetItems(std::vector<Model> items);

private:
    QorGeneralScrollAdapter& list;
    std::vector<Model> models;
};

// A list of models. Each model names the template of its row and the views holder that fills it (ScrollModels.h). One
// row at a time can be open (ExpandedRow.h). For a carousel, put a QorGeneralScrollSnap beside it.
//
//     Scroll challenges
//       + QorGeneralScrollAdapter  orientation=vertical
//         scrollItems  blueprint=ChallengeRow
//
// For lists of records whose rows are components, use ListViewController.
class QorGeneralScrollAdapter : public Component, RowList::Source {
public:
    enum class Orientation { vertical, horizontal };
    Orientation orientation = Orientation::vertical;
    float spacing = 0;
    Edges listPadding;
    QorGeneralScrollSettings scrollSettings;
    std::vector<QorGeneralScrollItem> scrollItems;
    bool freezeContentEndEdgeOnCountChange = false;  // rows that change their size keep their end in place
    QorGeneralData data{*this};

    // Resolves when the row has come to the place that `scrollSettings` name, or when something else has moved the list.
    Promise<> ScrollTo(int itemIndex, Scrolling how = Scrolling::Smoothly);
    bool isScrolling() const { return scrolling.isPending(); }
    void ScrollToStartingIndex() { (void)ScrollTo(0); }
    void ScrollToStartingIndexInstantly() { (void)ScrollTo(0, Scrolling::AtOnce); }
    // Notes the row for ScrollToRequestedIndex, which an event of the blueprint may call later.
    void makeScrollToRequest(int itemIndex);
    void ScrollToRequestedIndex() { scrollToRequest(Scrolling::Smoothly); }
    void ScrollToRequestedIndexInstantly() { scrollToRequest(Scrolling::AtOnce); }

    void OnEquipAndUpdate(int index, std::optional<int> unEquipIndex = {});  // unequips the other one first; none: any
    void OnUnEquipAndUpdate(std::optional<int> index = {});

    float GetModelDefaultSize(const std::string& templateName);  // along the list
    float sizeOfBuilt(const BlueprintRef& blueprint);            // size of what it builds
    float GetModelExpandedHeight(const ExpandableBaseModel& model);
    float GetModelCurrentSize(const ExpandableBaseModel& model);
    void ResizeViewsHolderIfVisible(int index);                                      // to its model's current size
    const BlueprintRef* GetBlueprintReference(std::string_view templateName) const;  // ignores upper and lower case

    SimpleBaseVH* holderOf(int index) const;  // none while the row is out of sight
    std::vector<SimpleBaseVH*> visibleHolders() const;
    RowList& rows() const { return *list; }
    int expandedIndex() const { return expanded.index(); }  // -1 for none

    void OnExpandCollapseButtonClicked(SimpleBaseVH& holder) { expanded.toggle(holder); }
    void OnGoToButtonClicked(SimpleBaseVH& holder);
    void HandleOnSelectedIndexChangedEvent(int index);

    void created() override;
    void started() override;
    void update() override { expanded.update(); }
    void lateUpdate() override;
    void destroyed() override;
    static void describe(Fields<QorGeneralScrollAdapter>& f);

private:
    friend class QorGeneralData;

    std::size_t count() override { return data.all().size(); }
    float sizeOf(std::size_t row) override { return GetModelDefaultSize(data.all()[row]->templateName); }
    std::string_view kindOf(std::size_t row) override;
    Node& make(std::size_t row, Node& parent) override;
    void bind(std::size_t row, Node& node) override;
    void release(Node& node) override;

    RowList* rowsToTell();
    void countWillChange();
    void rowsMoved();
    void scrollToRequest(Scrolling how);
    bool isAt(int index);
    void refreshIfVisible(int index);
    Routine tellOfSelection(Ref<SimpleBaseVH> selected, int index);
    void measureNewRows();

    Ref<RowList> list;
    std::map<const Node*, std::unique_ptr<SimpleBaseVH>> holders;
    std::map<std::string, float> templateSizes;
    std::set<std::string, std::less<>> kinds;
    std::vector<int> unmeasured;  // rows that take the size of their content before they are shown
    ExpandedRow expanded{*this};
    int scrollToIndexRequest = -1;
    Promise<> scrolling = Promise<>::resolved();
    RoutineId selectionStepper = 0;
    Ref<QorGeneralScrollSnap> qorGeneralScrollSnap;
};

}
