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

// Opens a standings list at the player's own row. Where the player stood before, a copy of the old row swells first,
// the list travels to the new place, a row opens there and the copy flies into it. Input is locked meanwhile.
class ScrollToUserInList : public Component {
public:
    static constexpr const char* LIST_ANIMATION_LOCK = "LIST_ANIMATION_LOCK";
    float scrollToNewPosAnimTime = 0.5f;  // seconds

    // Waits until the list on the scroll view has laid out its rows. Without a record nothing moves. The promise
    // resolves when the list is in its place: before a plain scroll, after the whole story.
    void init(ScrollView& scrollRect, std::shared_ptr<ListViewItemData> userLeaderboardItemData,
              std::optional<Promise<>> listPositionedPromise = {});
    // Asks for the story; before the list has its rows. The copy is this object's from now on.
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
    void end();  // as if all had been shown
    void allowDisplay(bool isAllowed);

    Ref<ScrollView> scrollRect;
    Ref<ListViewControllerBase> list;
    std::shared_ptr<ListViewItemData> userLeaderboardItemData, previousRankRowItemData;
    Ref<Node> previousRankStandingsItem, previousRankParentContainer;
    std::optional<Promise<>> listPositionedPromise;
    std::vector<Tween> steps;
    float rowSize = 0;  // of the player's row, which is closed at first
    bool isRunning = false;
};

}
