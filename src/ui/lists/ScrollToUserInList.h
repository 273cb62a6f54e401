#pragma once
#include "engine/async/Promise.h"
#include "ui/lists/ListViewController.h"

namespace Game {

// A row's record that can hide its content while something else stands in for it.
class IScrollToUserItem {
public:
    virtual void setAllowDisplay(bool isAllowed) = 0;
    virtual bool getAllowDisplay() const = 0;

protected:
    ~IScrollToUserItem() = default;
};

// Opens a standings list at the player's own row. When the player has moved, it shows the way: at the old place a copy
// of the old row swells, the list travels to the new place, a row opens there and the copy flies into it. Input is
// locked meanwhile; a touch ends it at once.
class ScrollToUserInList : public Component {
public:
    static constexpr const char* LIST_ANIMATION_LOCK = "LIST_ANIMATION_LOCK";
    float scrollToNewPosAnimTime = 0.5f;  // seconds

    // Waits until the list on the scroll view has laid out its rows. Without a record nothing moves. The promise
    // resolves when the list is in its place: before a plain scroll, but after the whole animation.
    void init(ScrollView& scrollRect, std::shared_ptr<ListViewItemData> userLeaderboardItemData,
              std::optional<Promise<>> listPositionedPromise = {});
    // Asks for the animation. Call it before the list has its rows. This object owns the copy from now on.
    void setPreviousRankItem(std::shared_ptr<ListViewItemData> previousRankRowItemData, Node* previousRankStandingsItem,
                             Node* parentContainer = nullptr);

    Event<> onScrollToUserInListStarted, onGrowUserFromList, onPlaceUserInList;

    void update() override;
    void destroyed() override;
    static void describe(Fields<ScrollToUserInList>& f);

private:
    void listPopulated();
    void tellStory();
    void scrollTo(const ListViewItemData& record, float duration);
    void placeCopy();
    void growRow();
    void placeInList();
    void at(double seconds, std::function<void()> call);
    void resolvePositioned();
    void hurry();  // at a touch: the player has seen enough
    void end();    // goes straight to the state after the animation
    void allowDisplay(bool isAllowed);

    Ref<ScrollView> scrollRect;
    Ref<ListViewControllerBase> list;
    std::shared_ptr<ListViewItemData> userLeaderboardItemData, previousRankRowItemData;
    Ref<Node> previousRankStandingsItem, previousRankParentContainer;
    std::optional<Promise<>> listPositionedPromise;
    std::vector<Tween> steps;
    float rowSize = 0;  // size of the player's row, which is closed at first
    bool isRunning = false;
};

}
