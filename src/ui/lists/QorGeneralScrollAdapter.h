#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/RowList.h"
#include "ui/lists/ScrollModels.h"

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
    static void describe(Fields<QorGeneralLayoutElement>& f);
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
// row at a time can be open. For a carousel, put a QorGeneralScrollSnap beside it.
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

    // Moves the list to a row, or only notes the row for ScrollToRequestedIndex. Resolves when the list is there, or
    // when something else has moved it.
    Promise<> ScrollTo(int itemIndex, bool makeScrollToRequest = false, bool instant = false,
                       bool overrideCurrentScrollingAnimation = true);
    bool isScrolling() const { return scrolling.isPending(); }
    void ScrollToStartingIndex() { (void)ScrollTo(0); }
    void ScrollToStartingIndexInstantly() { (void)ScrollTo(0, false, true); }
    void ScrollToRequestedIndex() { scrollToRequest(false); }
    void ScrollToRequestedIndexInstantly() { scrollToRequest(true); }

    void OnEquipAndUpdate(int index, std::optional<int> unEquipIndex = {});  // unequips the other one first; none: any
    void OnUnEquipAndUpdate(std::optional<int> index = {});

    float GetModelDefaultSize(const std::string& templateName);  // along the list
    float sizeOfBuilt(const BlueprintRef& blueprint);            // size of what it builds
    float GetModelExpandedHeight(const ExpandableBaseModel& model);
    float GetModelCurrentSize(const ExpandableBaseModel& model);
    const BlueprintRef* GetBlueprintReference(std::string_view templateName) const;  // ignores upper and lower case

    SimpleBaseVH* holderOf(int index) const;  // none while the row is out of sight
    std::vector<SimpleBaseVH*> visibleHolders() const;
    RowList& rows() const { return *list; }
    int expandedIndex() const { return indexOfCurrentlyExpandedItem; }

    void OnExpandCollapseButtonClicked(SimpleBaseVH& holder);
    void OnGoToButtonClicked(SimpleBaseVH& holder);
    void HandleOnSelectedIndexChangedEvent(int index);

    void created() override;
    void started() override;
    void update() override;
    void lateUpdate() override;
    void destroyed() override;
    static void describe(Fields<QorGeneralScrollAdapter>& f);

private:
    friend class QorGeneralData;
    // The animation of a row that opens while the one that was open closes.
    struct ExpandCollapse {
        float initial, target;
        double start, duration;  // real time
        int index;
        bool isForced = false;
        float progress(double now) const;
        float amount(double now) const;
        float mirrored(double now) const;
        bool isDone(double now) const { return isForced || now - start >= duration; }
        bool isExpanding() const { return target > initial; }
    };

    std::size_t count() override { return data.all().size(); }
    float sizeOf(std::size_t row) override { return GetModelDefaultSize(data.all()[row]->templateName); }
    std::string_view kindOf(std::size_t row) override;
    Node& make(std::size_t row, Node& parent) override;
    void bind(std::size_t row, Node& node) override;
    void release(Node& node) override;

    bool hasRows();
    void countWillChange();
    void rowsMoved();
    void scrollToRequest(bool instant);
    bool isAt(int index);
    void refreshIfVisible(int index);
    void resize(int index);
    void advance(const ExpandCollapse& animation);
    void finishAnimation();
    Routine tellOfExpansion(Ref<SimpleBaseVH> holder, std::shared_ptr<ExpandableBaseModel> model,
                            std::shared_ptr<const ExpandCollapse> animation);
    Routine tellOfSelection(Ref<SimpleBaseVH> selected, int index);
    void measureNewRows();

    Ref<RowList> list;
    std::map<const Node*, std::unique_ptr<SimpleBaseVH>> holders;
    std::map<std::string, float> templateSizes;
    std::set<std::string, std::less<>> kinds;
    std::vector<int> unmeasured;
    int indexOfCurrentlyExpandedItem = -1, scrollToIndexRequest = -1;
    std::shared_ptr<ExpandCollapse> expandCollapseAnimation;
    Promise<> scrolling = Promise<>::resolved();
    RoutineId activeStepper = 0, selectionStepper = 0;
    Ref<QorGeneralScrollSnap> qorGeneralScrollSnap;
};

}
