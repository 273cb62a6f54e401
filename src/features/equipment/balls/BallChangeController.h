#pragma once
#include "features/equipment/bag/InventoryList.h"
#include "features/equipment/balls/BallAttributesController.h"
#include "features/equipment/balls/BallInventorySortController.h"
#include "play/ui/PanelApis.h"
#include "ui/scrolling/PageTurner.h"
#include "ui/views/UIView.h"

namespace Game {

// The page of balls in the window before a shot. A tap picks a ball: the page says what it does, the match shows its
// wind. A second tap, or the button, puts it into play.
class BallChangeController : public UIView, public BallChangeApi {
public:
    static constexpr int MAX_BALLS_PER_PAGE = 7;
    struct BallAttributeItem {
        Ref<AttributeItem> attributeItem;
        Ref<Node> highlight;  // the balls are sorted by it
        static void describe(Fields<BallAttributeItem>& f);
    };

    void showController() override;
    void setIsReplay(bool isReplay) override;
    void updateUI();
    std::string getSelectedBallId() const;  // picked, or in play

    void onEquipButton();
    void getFirstRowAttributeInfo(int index) { showAttributeInfo(std::size_t(index)); }
    void getSecondRowAttributeInfo(int index) { showAttributeInfo(firstRowAttributes.size() + std::size_t(index)); }
    void onFilterDropdownValueChanged() { handleNewOrder(); }
    void onToggleBallSortOrderChanged() { handleNewOrder(); }

    void handleScrollRectPos(float position) override;
    void handleBallSort(bool ascending, int sortFilterIndex) override;
    void handlePreviewBallSelect(const std::string& ballId) override;
    void handlePreviewBall(const std::string& ballId, bool opening) override;

    void created() override;
    void afterLoad() override;
    static void describe(Fields<BallChangeController>& f);

private:
    using BallPointer = std::shared_ptr<BallProgressionItem>;

    const Inventory& inventory() const;
    static BallPointer ballOf(const std::string& ballId);
    bool canPlay(const BallProgressionItem& ball) const;
    void fillCard(InventoryItemController& card, const std::string& ballId);
    void handleNewOrder();

    enum class By { Finger, Replay };
    void pick(const BallPointer& ball, By whom);
    void forgetPick();
    void mark(const std::string& ballId);
    void openBallInfoModal(const BallPointer& ball);

    BallPointer shownBall() const;
    void updateBallHeaderInfo();
    BallAttributeItem* slotOf(std::size_t place);
    void showAttributeInfo(std::size_t place);

    Ref<InventoryList> ballChangeList;
    Ref<PageTurner> pages;
    Ref<BallInventorySortController> ballSortController;
    Ref<Label> selectedBallText;
    Ref<Node> equipButton, firstRowContainer, secondRowContainer;
    std::vector<BallAttributeItem> firstRowAttributes, secondRowAttributes;

    // The ball that is in play.
    std::shared_ptr<InventoryBall> currentSelectedBall;
    BallPointer ballToEquip;  // picked, and not played yet
    std::string markedBallId;
    std::vector<std::string> listedBallIds;
    std::vector<BallAttributes> shownAttributes;  // by place
    double lastSelectedTime = 0;                  // real time, of the last pick
    ViewPromise ballInfoModalView;                // opened by a replay
};

}
