#pragma once
#include "engine/async/Routine.h"
#include "ui/lists/ScrollModels.h"

namespace Game {

class QorGeneralScrollAdapter;

// The open row of a list. While another one opens, it closes in the same measure.
class ExpandedRow {
public:
    explicit ExpandedRow(QorGeneralScrollAdapter& list) : list(list) {}

    int index() const { return indexOfCurrentlyExpandedItem; }  // -1 for none, also while the first one opens
    void toggle(SimpleBaseVH& holder);                          // opens or closes its row
    void update();
    // For when rows come or go. What moves arrives at once. A row that is open stays open, but counts as the open one
    // only when the next row is opened or closed.
    void forget();

private:
    struct Motion {
        int index;
        bool isOpening;
        double start, duration;  // seconds of real time
        bool isHurried = false;
        bool isDone(double now) const { return isHurried || now - start >= duration; }
    };
    void show(int index, float expandedAmount);
    void advance(const Motion& now);
    void finish();
    Routine tell(Ref<SimpleBaseVH> holder, std::shared_ptr<ExpandableBaseModel> model,
                 std::shared_ptr<const Motion> told);

    QorGeneralScrollAdapter& list;
    int indexOfCurrentlyExpandedItem = -1;
    std::shared_ptr<Motion> motion;  // none while nothing moves
    RoutineId activeStepper = 0;     // tells the row that was tapped last
};

}
