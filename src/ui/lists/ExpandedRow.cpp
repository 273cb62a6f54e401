/*
 * Moves list rows between closed and open and fires the events that go with it. toggle() creates a
 * Motion and starts a tell() routine that shares it: update() changes the sizes, while tell()
 * watches the same Motion to know when to report. Both ask isDone(), so isHurried ends the motion
 * for both. The index of the open row passes on only when a motion is done; after forget(),
 * toggle() finds it again from the amounts in the models.
 */
#include "ui/lists/ExpandedRow.h"

#include "engine/world/World.h"
#include "ui/lists/QorGeneralScrollAdapter.h"

namespace Game {

void ExpandedRow::update() {
    // The local copy keeps the Motion alive while advance() works on it, because advance() clears
    // the member.
    if (const auto running = motion) advance(*running);
}

void ExpandedRow::show(int index, float expandedAmount) {
    list.data[index].expandedAmount = expandedAmount;
    list.ResizeViewsHolderIfVisible(index);
}

void ExpandedRow::advance(const Motion& now) {
    const double time = list.world().time.real;
    const bool isDone = now.isDone(time);
    // A duration of 0 counts as done, so it never becomes a divisor. Halfway through 0.2 seconds,
    // outCubic gives 0.875: the opening row shows 0.875 and the one it replaces 0.125.
    const float way = isDone ? 1 : eased(Ease::outCubic, float((time - now.start) / now.duration));
    show(now.index, now.isOpening ? way : 1 - way);
    if (now.isOpening && indexOfCurrentlyExpandedItem != -1) show(indexOfCurrentlyExpandedItem, 1 - way);
    if (!isDone) return;
    const int closed = now.isOpening ? indexOfCurrentlyExpandedItem : now.index;
    if (now.isOpening)
        indexOfCurrentlyExpandedItem = now.index;
    else if (now.index == indexOfCurrentlyExpandedItem)
        indexOfCurrentlyExpandedItem = -1;
    motion = nullptr;
    if (SimpleBaseVH* holder = list.holderOf(closed)) holder->clearExpandContent();  // also if the row has no events
}

void ExpandedRow::finish() {
    if (!motion) return;
    motion->isHurried = true;
    update();
}

void ExpandedRow::forget() {
    // This must come before the reset: it needs the old index to close that row, and it sets the
    // index itself when a row was opening.
    finish();
    indexOfCurrentlyExpandedItem = -1;
}

void ExpandedRow::toggle(SimpleBaseVH& holder) {
    const auto& models = list.data.all();
    const int index = holder.ItemIndex;
    if (index < 0 || index >= list.data.Count()) return;
    // Once finished, the moving rows stand at exactly 0 or 1, so the direction chosen below starts
    // from a row at rest.
    if (motion) list.stopRoutine(activeStepper), finish();
    const auto model = std::dynamic_pointer_cast<ExpandableBaseModel>(models[std::size_t(index)]);
    const auto& action = holder.qorGeneralExpandableItemAction;
    if (!model || !action) return;
    if (indexOfCurrentlyExpandedItem < 0) {  // rows have come or gone since it was opened
        const auto open = std::ranges::find_if(models, [](auto& each) { return each->expandedAmount >= 1; });
        if (open != models.end()) indexOfCurrentlyExpandedItem = int(open - models.begin());
    }
    // The open row's routine still waits for it to shrink and would report this collapse a second
    // time.
    if (index == indexOfCurrentlyExpandedItem) list.stopRoutine(activeStepper);
    motion = std::make_shared<Motion>(Motion{.index = index,
                                             .isOpening = model->expandedAmount < 1,
                                             .start = list.world().time.real,
                                             .duration = action->expandDuration});
    activeStepper = list.startRoutine(tell(&holder, model, motion));
}

// Fires the row's events. Runs on even when the row is no longer used for this model, so that a row that was closed by
// another one still reports it.
Routine ExpandedRow::tell(Ref<SimpleBaseVH> holder, std::shared_ptr<ExpandableBaseModel> model,
                          std::shared_ptr<const Motion> told) {
    using Events = QorGeneralExpandableEvents;
    auto fire = [&holder](Event<> Events::*event) {
        if (holder && holder->qorGeneralExpandableItemAction)
            (holder->qorGeneralExpandableItemAction->qorGeneralExpandableEvents.*event)();
    };
    auto height = [&holder] { return holder && holder->root() ? Element::of(holder->root())->height() : 0; };
    fire(told->isOpening ? &Events::onStartExpand : &Events::onStartCollapse);
    while (!told->isDone(list.world().time.real)) co_await nextFrame();
    if (!told->isOpening) {
        fire(&Events::onCompleteCollapse);
        co_return;
    }
    fire(&Events::onCompleteExpand);
    if (holder && holder->qorGeneralExpandableItemAction && holder->qorGeneralExpandableItemAction->scrollToAfterExpand)
        (void)list.ScrollTo(holder->ItemIndex);
    co_await nextFrame();  // the row has its whole size from here on
    while (holder && height() >= list.GetModelExpandedHeight(*model) - 0.5f) co_await nextFrame();
    // Another row's opening has made this one shrink: with an expanded height of 300, the wait
    // ends below 299.5. If the holder is gone, both waits end and nothing fires.
    fire(&Events::onStartCollapse);
    while (holder && height() > list.GetModelDefaultSize(model->templateName) + 0.01f) co_await nextFrame();
    fire(&Events::onCompleteCollapse);
}

}
