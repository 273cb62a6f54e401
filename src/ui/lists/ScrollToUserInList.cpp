/*
 * Scrolls a list to the user's record once the list is populated, optionally telling how the user
 * moved up or down from a previous rank. For that story the user's row is folded to nothing, a
 * copy of it appears at the old rank and swells, the list travels beneath it, a gap opens and the
 * copy lands there. All steps are timed from the moment of population and kept in steps. A press
 * of the pointer skips to the result, and end() is the common way out that restores the row,
 * releases the input lock and resolves the promise.
 */
#include "ui/lists/ScrollToUserInList.h"

#include "engine/input/Input.h"
#include "engine/world/World.h"
#include "ui/views/InputLockManager.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

const ComponentClass<ScrollToUserInList> scrollToUserInListClass("ScrollToUserInList");
// The first two are moments counted from the population of the list, the last two are durations.
constexpr double growAt = 1, travelAt = 1.2, openTime = 0.4, landTime = 0.3;  // seconds
constexpr float swollen = 1.1f;

void ScrollToUserInList::describe(Fields<ScrollToUserInList>& f) {
    f.optional("scrollToNewPosAnimTime", &ScrollToUserInList::scrollToNewPosAnimTime);
    f.event("onScrollToUserInListStarted", &ScrollToUserInList::onScrollToUserInListStarted);
    f.event("onGrowUserFromList", &ScrollToUserInList::onGrowUserFromList);
    f.event("onPlaceUserInList", &ScrollToUserInList::onPlaceUserInList);
}

void ScrollToUserInList::init(ScrollView& view, std::shared_ptr<ListViewItemData> user,
                              std::optional<Promise<>> positioned) {
    // Must come before the fields change: ending a run gives the old record its size back and
    // resolves the old promise.
    end();
    if (list) list->onListViewPopulated.unsubscribe(this);
    scrollRect = view;
    userLeaderboardItemData = std::move(user);
    listPositionedPromise = std::move(positioned);
    list = view.node().findBelow<ListViewControllerBase>(Inactive::Include);
    if (list) list->onListViewPopulated.subscribe(this, [this](auto&) { listPopulated(); });
}

// Has to be set before the list is populated. If a run is under way, call it after init, whose
// end() would clear these fields.
void ScrollToUserInList::setPreviousRankItem(std::shared_ptr<ListViewItemData> row, Node* copy, Node* parentContainer) {
    previousRankRowItemData = std::move(row);
    previousRankStandingsItem = copy;
    previousRankParentContainer = parentContainer;
}

void ScrollToUserInList::destroyed() {
    // The lock is held only during a run, so an idle object has nothing to release.
    if (isRunning) world().part<InputLocks>().remove(LIST_ANIMATION_LOCK);
}

// Moves the copy to the front, so that it stays above everything that the list opens meanwhile.
void ScrollToUserInList::update() {
    if (isRunning && previousRankStandingsItem && previousRankStandingsItem->parent())
        previousRankStandingsItem->setSiblingIndex(previousRankStandingsItem->parent()->children().size() - 1);
}

void ScrollToUserInList::at(double seconds, std::function<void()> call) {
    // Runs at once and inside the caller, so steps without delay happen in the order in which they
    // are written.
    if (seconds <= 0) return call();
    steps.push_back(callLater(this, Seconds(seconds), std::move(call)).onRealTime());
}

void ScrollToUserInList::resolvePositioned() {
    // The member is emptied before the promise resolves, so repeated calls, or code that reacts by
    // calling back in, cannot resolve it twice.
    if (auto promise = std::exchange(listPositionedPromise, {}); promise) promise->resolveIfPending();
}

void ScrollToUserInList::listPopulated() {
    // One population starts one run; later ones are ignored until init subscribes again.
    list->onListViewPopulated.unsubscribe(this);
    if (!userLeaderboardItemData) return resolvePositioned();
    isRunning = true;
    world().part<InputLocks>().add(LIST_ANIMATION_LOCK, false);
    world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
        if (event.kind == InputKind::PointerDown) hurry();
    });
    // Without a story, the promise resolves before the scroll begins. With one, it waits for
    // end(), when the row is back in the list.
    bool hasStory = previousRankStandingsItem && previousRankRowItemData;
    if (hasStory)
        tellStory();
    else
        resolvePositioned();

    // If the scroll takes 0.5 seconds, a story starts it at 1.2, opens the gap at 1.7, drops the
    // copy at 2.1 and ends at 2.4. Without a story it starts at 0 and ends at 0.5.
    double start = hasStory ? travelAt : 0, arrival = start + double(scrollToNewPosAnimTime);
    at(start, [this] {
        scrollTo(*userLeaderboardItemData, scrollToNewPosAnimTime);
        onScrollToUserInListStarted();
    });
    if (hasStory) {
        at(arrival, [this] { growRow(); });
        at(arrival + openTime, [this] { placeInList(); });
    }
    at(arrival + (hasStory ? openTime + landTime : 0), [this] { end(); });
}

// Brings the start of the record to the middle of the window, where the list allows it.
void ScrollToUserInList::scrollTo(const ListViewItemData& record, float duration) {
    // A record at 1000 in a window 600 high asks for offset 700. A duration of 0 is used to jump.
    if (list && scrollRect)
        (void)list->verticalScrollTo(record.position - scrollRect->window().height() / 2, Scrolling::Smoothly,
                                     duration);
}

void ScrollToUserInList::allowDisplay(bool isAllowed) {
    if (auto* item = dynamic_cast<IScrollToUserItem*>(userLeaderboardItemData.get())) item->setAllowDisplay(isAllowed);
}

void ScrollToUserInList::tellStory() {
    // Read before the size becomes 0, since growRow, placeInList and end() all need the full size.
    rowSize = userLeaderboardItemData->size();
    userLeaderboardItemData->setSize(0);
    allowDisplay(false);
    // The order matters from here on: the list takes in the folded row, then jumps to the old
    // rank, and only then can the copy be placed where that rank is on the screen.
    list->UpdateItems();
    if (!previousRankParentContainer) previousRankParentContainer = scrollRect->node();
    scrollTo(*previousRankRowItemData, 0);
    placeCopy();
    at(growAt, [this] {
        onGrowUserFromList();
        // The copy may have been destroyed during the wait, or by a listener of the event just
        // fired.
        if (!previousRankStandingsItem) return;
        Node* copy = previousRankStandingsItem.get();
        steps.push_back(tween(copy, copy->localScale(), Vec3(swollen), 1s,
                              [copy](const Vec3& scale) { copy->setLocalScale(scale); })
                            .ease(Ease::outCubic)
                            .onRealTime());
    });
}

void ScrollToUserInList::placeCopy() {
    Node& copy = *previousRankStandingsItem;
    Element& element = Element::on(copy);
    // The copy becomes a child of the list for a moment, so that the list can lay it out like one
    // of its own rows.
    copy.setParent(&list->rectTransform().node());
    UIUtil::resetTransform(copy);
    list->placeAsRow(element, previousRankRowItemData->position, rowSize);
    copy.setActive(true);
    element.layOutNow();
    // Keeps the copy's place and size on the screen in its new parent.
    Vec3 place = Vec3(Element::of(copy)->worldRect().center(), 0);
    // Taken while the list is still the parent, because the new one could stretch the element. The
    // fixed extents below then preserve this size.
    Vec2 size = element.extent();
    copy.setParent(previousRankParentContainer.get());
    element.setAt(Place::center);
    element.setSize({Extent::fixed(size.x), Extent::fixed(size.y)});
    copy.setPosition(place);
}

void ScrollToUserInList::growRow() {
    // The copy stays above the list while the row grows from 0 to rowSize. The row itself remains
    // undisplayed until end(), so only a gap is seen.
    steps.push_back(
        UIUtil::tweenListItemSize(this, 0, rowSize, Seconds(openTime), userLeaderboardItemData).ease(Ease::inCubic));
}

void ScrollToUserInList::placeInList() {
    if (previousRankStandingsItem && list) {
        Node* copy = previousRankStandingsItem.get();
        // Positions count downwards from the top edge, while y points up. With the top at 0, a
        // position of 1000 and a row of 80, the middle is at -1040.
        float row = list->rectTransform().rect().max.y - userLeaderboardItemData->position - rowSize / 2;
        // The distance is measured between the two centres and added to the copy's own position,
        // which need not be its centre. From 450, with the target centre 200 below the present
        // one, it moves to 250.
        float way = list->rectTransform().node().toWorld({0, row, 0}).y - Element::of(*copy)->worldRect().center().y,
              from = copy->position().y;
        steps.push_back(tween(copy, from, from + way, Seconds(landTime),
                              [copy](float y) {
                                  // Only y is animated; x and z are read afresh each time, so
                                  // other changes to them survive.
                                  copy->setPosition({copy->position().x, y, copy->position().z});
                              })
                            .ease(Ease::outCubic)
                            .onRealTime());
        steps.push_back(tween(copy, copy->localScale(), Vec3(1), Seconds(landTime),
                              [copy](const Vec3& scale) { copy->setLocalScale(scale); })
                            .ease(Ease::inCubic)
                            .onRealTime());
    }
    // Fires when the landing begins, not when it is over, and also when the copy is gone.
    onPlaceUserInList();
}

void ScrollToUserInList::hurry() {
    // Holds the record through end(), which resolves the promise; code waiting for that may call
    // init and replace the member.
    const auto user = userLeaderboardItemData;
    end();
    if (list) list->UpdateItems();  // the row has its size again
    scrollTo(*user, 0);
}

void ScrollToUserInList::end() {
    // The timer, a pointer press and init can all get here; only the first call of a run does the
    // work.
    if (!std::exchange(isRunning, false)) return;
    world().part<Input>().happened.unsubscribe(this);
    // The list is emptied before the steps are killed, as this call may itself come from one of
    // them.
    for (Tween& step : std::exchange(steps, {})) step.kill();
    if (previousRankStandingsItem && previousRankRowItemData) {
        // The growth may have been stopped halfway, so the full size is set outright.
        userLeaderboardItemData->setSize(rowSize);
        allowDisplay(true);
        previousRankStandingsItem->destroy();
    }
    // Both are cleared so that the next run tells no story unless it is given a new copy and row.
    previousRankStandingsItem = nullptr;
    previousRankRowItemData = nullptr;
    world().part<InputLocks>().remove(LIST_ANIMATION_LOCK);
    // Comes last, so that whoever waits for the promise finds the input unlocked and may start a
    // new run.
    resolvePositioned();
}

}
