#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/cup/CrestalCupLeadersModalController.h"
#include "ui/lists/ListViewController.h"
#include "ui/views/InputLockManager.h"
#include "ui/widgets/LabelWidgets.h"

namespace Game {

// The data of one cup, for a row in one of the lists of cups.
class CrestalCupItemData final : public ListViewItemData {
public:
    CrestalCupItemData(CrestalCupEntry entry, CrestalCupType cupType, std::string userId);
    const std::string& id() const { return entry.crestalCupInstanceId; }
    bool hasEnded() const;
    void close();  // only while no row shows it

    CrestalCupEntry entry;
    CrestalCupType cupType;  // what the list is about
    std::string userId, cupName;
    int placement = 0, placementChange = 0;  // against the cup before
    bool defaultExpandRow = false;           // it is the open one
    std::function<void(const std::string&id)> setCurrentExpandedItem, resetCurrentExpandedItem;

    // What the server has said since the row was opened. When the row scrolls back into view, it is shown again.
    enum class Answer { None, Awaited, There, Missing };
    Answer answer = Answer::None;
    CrestalCupTournamentTrophies tournamentTrophies;
    CrestalCupBattleTrophies battleTrophies;

private:
    friend class CrestalCupAccordionItem;
    bool isOpen = false;
    float closedSize = 0;
};

// A row for one cup, which opens and closes. Derived classes fill the inside.
class CrestalCupAccordionItem : public ListViewItem<CrestalCupItemData> {
public:
    enum class Motion { Instant, Animated };
    void expand(Motion motion);
    void collapse(Motion motion);
    void resizeExpand();  // call it when the inside has changed
    void onExpandPressed();

    void created() override;
    void Cleanup() override;
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    static void describe(Fields<CrestalCupAccordionItem>& f);

protected:
    bool isOpenOrOpening() const { return state == State::Open || state == State::Opening; }
    virtual void showInside() = 0;      // also when an open row comes back into the window
    virtual void onExpand() {}          // begins to open
    virtual void onExpandComplete() {}  // has opened, or grown
    virtual void onCollapse() {}        // begins to close
    void openLeaders(CrestalCupLeaderboardType tab) const;

private:
    void updateTimer();
    void animateOpening(Motion motion, float from);
    void animateClosing(Motion motion);
    void setOpened(float share);
    float expandedSize();
    Tween fade(const Ref<CanvasGroup>& group, float alpha, Seconds duration);

    float defaultSize = 0;
    enum class State { Closed, Opening, Open, Closing } state = State::Closed;
    Sequence sequence;

    Ref<CanvasGroup> openHeaderContent, closedHeaderContent, expandContent, timerDetails, placementDetails;
    Ref<Node> filterCollapsedSceneNode, filterExpandedSceneNode, placementChange;
    Ref<Picture> filterIconImage;
    Ref<WebImage> badgeImage;
    Ref<Label> yearLabel, bracketLabel, cupLabel, endTimeLabel, placementLabel;
    Ref<PlacementChangeTextController> placementChangeLabel;
};

using CrestalCupList = ListViewController<CrestalCupItemData, CrestalCupAccordionItem>;

// Shows a picture that came with the game.
void showCupBadge(const Ref<WebImage>& image, const std::string& path);

}
