#include "assets/BlueprintPaths.h"
#include "features/social/FriendEvents.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/TabPages.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewClass.h"

namespace Game {

namespace {

// Behind the friends' place of the menu bar: the list of them, and their gifts.
class FriendsController final : public MenuScreen {
public:
    void created() override {
        MenuScreen::created();
        pages->onViewDidShow.subscribe(this, [](UIView* view) {
            const std::string shown = classOf(view);
            if (shown == "FriendsViewController") eventBus().Publish(FriendsTabViewedEvent());
            if (shown == "GiftingScreenController") eventBus().Publish(GiftTabViewedEvent());
        });
    }
    void onInvitePressed() {
        UIManager::instance()->loadViewIntoLayer(BlueprintPaths::FriendsConnectModal, LayerType::Popups);
    }
    static void describe(Fields<FriendsController>& f) {
        f.inherit<MenuScreen>();
        f("pages", &FriendsController::pages);
        f.method("onInvitePressed", &FriendsController::onInvitePressed);
    }

private:
    Ref<TabPages> pages;
};
const ComponentClass<FriendsController> friendsClass("FriendsController");

}

}
