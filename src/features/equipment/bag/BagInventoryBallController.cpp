/*
 * Lists balls as cards and keeps them in step with the player's inventory. The path runs from the
 * offered balls through the owned filter and the optional sorter to a list of ids, and the list's
 * fill function turns an id into a finished card. Events about changed balls rebuild the list and
 * refill outdated cards, while a new selection redraws just the two cards concerned. A tap on a
 * card opens the window about its ball.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/bag/InventoryList.h"
#include "features/equipment/balls/BallInventorySortController.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

// The bag's balls: all that there are, or only the player's own.
class BagInventoryBallController : public UIView {
public:
    bool onlyOwned = false;
    std::string whereSelected = "Bag";  // for analytics

    // Takes the selection from the inventory before the list is shown, because fillCard compares
    // ids with selectedBallId.
    void updateBallView() {
        const User& user = player();
        selectedBallId = user.inventory->selectedBag().selectedBallId;
        Balls balls = offeredBalls(*user.inventory);
        if (onlyOwned) std::erase_if(balls, [&](auto& ball) { return amountOf(*ball, *user.inventory) == 0; });
        // Without a sorter the balls keep the order of offeredBalls. The number in the text is the
        // length of the list after filter and sorter.
        if (ballInventorySortController) {
            balls = ballInventorySortController->getSortedBalls(std::move(balls), *user.inventory);
            ballInventorySortController->updateBallsOwnedText(int(balls.size()));
        }
        std::vector<std::string> ids;
        for (auto& ball : balls) ids.push_back(ball->ballId);
        ballContents->showItems(ids);
    }

    void onSortFilterChanged() {
        ballContents->resetScroll();
        updateBallView();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (ballInventorySortController) ballInventorySortController->setup();
        // The fill function has to be in place before updateBallView at the end shows the first
        // ids.
        ballContents->fill = [this](InventoryItemController& card, const std::string& id) { fillCard(card, id); };
        // The first event tells of all the player's balls. Cards that show these objects already stay as they are.
        hear<InventoryBallUpdatedEvent>(this, [this](const InventoryBallUpdatedEvent& event) {
            // Rebuilt before the loop, so that cardOf looks among the cards of the new list.
            updateBallView();
            for (auto& ball : event.inventoryBalls)
                if (auto* card = ball ? ballContents->cardOf(ball->ballId) : nullptr;
                    card && card->inventoryBall() != ball)
                    fillCard(*card, ball->ballId);
        });
        hear<InventoryBallSelectedEvent>(this, [this](const InventoryBallSelectedEvent& event) {
            const std::string now = event.inventoryBall ? event.inventoryBall->ballId : "";
            if (now == selectedBallId) return;
            // The exchange stores the new id before the first redraw and hands back the old one.
            // Going from "basic" to another ball, the card of "basic" is redrawn without its mark,
            // then the new one with it.
            for (auto& id : {std::exchange(selectedBallId, now), now}) ballContents->redraw(id);
        });
        updateBallView();
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIView::afterLoad();
        AnalyticsUtils::post("enter-menu", {{"MENU", "GOLF_BAG"}, {"WHAT", "BALLS"}});
    }

    static void describe(Fields<BagInventoryBallController>& f) {
        using C = BagInventoryBallController;
        f.inherit<UIView>();
        f.optional("onlyOwned", &C::onlyOwned), f.optional("whereSelected", &C::whereSelected);
        f("ballContents", &C::ballContents);
        f.optional("ballInventorySortController", &C::ballInventorySortController);
        f.method("onSortFilterChanged", &C::onSortFilterChanged);
    }

private:
    // The definition comes before the owned ball, because it resets the card and shows an amount
    // of 0. For a ball of which the player has 5, the last call turns that 0 into 5; for one
    // without an entry the 0 stays.
    void fillCard(InventoryItemController& card, const std::string& ballId) {
        const auto& rules = getService<InventoryServiceApi>();
        card.setProgressionItem(rules.getBallProgressionItem(ballId));
        card.setSelected(ballId == selectedBallId);
        card.setAction([this, ballId](InventoryItemController&) { openBallInfo(ballId); });
        card.setInventoryData(rules.getUserInventoryBall(player(), ballId));
    }

    void openBallInfo(const std::string& ballId) {
        BallInfoLoadData data{.ballProgressionItem = getService<InventoryServiceApi>().getBallProgressionItem(ballId)};
        data.whereSelected = whereSelected;
        openWindow(ballInfoModal, std::move(data));
    }

    Ref<InventoryList> ballContents;
    Ref<BallInventorySortController> ballInventorySortController;
    std::string selectedBallId;
};
const ComponentClass<BagInventoryBallController> bagBallsClass("BagInventoryBallController");

}

}
