/*
 * Measures the store popup: the time until it can be read, the longest frame while it comes in,
 * the longest frame after a purchase at a wrong price, and the mean frame while scrolling. Five
 * rounds run in one world and the best value of each figure is kept, so a disturbance in one round
 * does not spoil the result. A round ends by unloading the popups, since the next must open the
 * store again.
 */
#include "PlayerAtHome.h"
#include "engine/interface/Group.h"
#include "engine/interface/ScrollView.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreView.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

Bench storeBench("store", [] {
    PlayerAtHome player;
    UILayer& popups = *UIManager::instance()->getUILayer(LayerType::Popups);
    auto& service = getService<StoreServiceApi>();
    report("store.items", double(service.getStoreItems().size()), "");

    // These start far above a real time, so the first round always replaces them.
    double opened = 1e9, longestOpening = 1e9, newList = 1e9, scrolling = 1e9;
    for (int again = 0; again < 5; ++again) {
        const double began = player.world.time.real;
        FlowManager::instance()->openStore();
        // The layer may have no view yet, or one without a canvas group, so both are checked
        // before the alpha.
        const auto isSeen = [&] {  // it still comes in, and can be read
            const UIView* view = popups.getCurrentView();
            return view && view->canvasGroup && view->canvasGroup->alpha() > 0.5f;
        };
        double longest = 0;
        while (!isSeen()) longest = std::max(longest, player.frame());
        longestOpening = std::min(longestOpening, longest);
        opened = std::min(opened, player.world.time.real - began);
        player.frames(30);

        // At another price nothing is sold, and the answer brings the whole list anew.
        const StoreItemDefn& item = *service.getStoreItems().front();
        service.purchaseItem(item, item.costs.front().currency, item.costs.front().price + 1)
            .catchError([](const Failure&) { return PurchaseItemCommand::Result(); });
        newList = std::min(newList, player.frames(30));

        ScrollView& list = *popups.getCurrentView()->node().findBelow<ScrollView>();
        (void)list.scrollTo({0, 0}, Seconds(0));
        player.frames(5);
        double spent = 0;
        constexpr int steps = 90;
        // One jump per frame, from 0 to 89 * 40 = 3560; the sum over 90 steps gives the mean
        // frame.
        for (int step = 0; step < steps; ++step) {
            (void)list.scrollTo({0, float(step) * 40}, Seconds(0));
            spent += player.frame();
        }
        scrolling = std::min(scrolling, spent / steps);
        popups.unloadAndHideAllViews();
        player.frames(40);
    }
    report("store.open", opened * 1000, "ms");
    report("store.longest_frame_opening", longestOpening * 1000, "ms");
    report("store.longest_frame_new_list", newList * 1000, "ms");
    report("store.scroll_frame", scrolling * 1000, "ms");
});

}
