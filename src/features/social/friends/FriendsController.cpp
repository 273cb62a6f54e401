/*
 * Hosts the tabs for friends and gifts, reports which of them the player looks at, and offers
 * inviting and signing in with Facebook. The Facebook button is checked when the screen has loaded
 * and again after its window is done.
 */
#include "account/AccountManagementController.h"
#include "account/FacebookServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendWindows.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/TabPages.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

// The screen behind the friends' button in the menu bar: the list of friends, and their gifts.
class FriendsController final : public MenuScreen {
public:
    void created() override {
        MenuScreen::created();
        pages->onViewDidShow.subscribe(this, [](UIView* view) {
            // The tab is told by its class name, so renaming either class would silently stop its
            // event. Other pages publish nothing.
            const std::string shown = classOf(view);
            if (shown == "FriendsViewController") eventBus().Publish(FriendsTabViewedEvent());
            if (shown == "GiftingScreenController") eventBus().Publish(GiftTabViewedEvent());
        });
    }
    void afterLoad() override {
        MenuScreen::afterLoad();
        showFacebookButton();
    }
    void onFacebookPressed() {
        // Signing in may have changed the active network, so the button is checked again once the
        // window's promise resolves.
        AccountManagementController::openFacebookModal().then(this, [this] { showFacebookButton(); }).orTold();
    }
    void onInvitePressed() { openWindow(friendsConnectModal); }
    static void describe(Fields<FriendsController>& f) {
        f.inherit<MenuScreen>();
        f("pages", &FriendsController::pages), f("facebookButton", &FriendsController::facebookButton);
        f.method("onInvitePressed", &FriendsController::onInvitePressed);
        f.method("onFacebookPressed", &FriendsController::onFacebookPressed);
    }

private:
    // Shown where the platform has the social network and the player is not signed in with it.
    void showFacebookButton() {
        // Both conditions are read afresh on each call, and the button can come back as well as
        // disappear.
        facebookButton->node().setActive(getService<FacebookServiceApi>().isOffered() &&
                                         getService<AuthServiceApi>().getActiveNetworkId() != SNID::FACEBOOK);
    }

    Ref<TabPages> pages;
    Ref<Button> facebookButton;
};
const ComponentClass<FriendsController> friendsClass("FriendsController");

}

}
