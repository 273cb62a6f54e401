#include "menu/HudController.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/social/SocialUserServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<HudProfileShouldShow> hudProfileShouldShowClass("HudProfileShouldShow");
static const ComponentClass<NavigationShouldShow> navigationShouldShowClass("NavigationShouldShow");
static const ComponentClass<HudController> hudControllerClass("HudController");

void HudController::describe(Fields<HudController>& f) {
    f.inherit<UIView>();
    f("nameLabel", &HudController::nameLabel);
    f("picture", &HudController::picture);
    f.method("onSettingsPress", &HudController::onSettingsPress);
}

void HudController::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    for (LayerType type : {LayerType::Screen, LayerType::Gameplay})
        UIManager::instance()->getUILayer(type)->onViewBeginLoad.subscribe(this,
                                                                           [this](UIView* view) { follow(*view); });
    if (const auto user = getService<UserServiceApi>().getUser())
        showPlayer({user->id, user->username, user->profilePicURL});
    hear<CurrentUserSocialInfoUpdatedEvent>(this, [this](const CurrentUserSocialInfoUpdatedEvent& event) {
        if (event.socialUserInfo) showPlayer(*event.socialUserInfo);
    });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void HudController::showPlayer(const SocialUserInfo& player) {
    nameLabel->setText(player.name);
    picture->setUserAndImage(player).catchError([](const Failure&) {});  // it has one of its own
}

void HudController::follow(const UIView& screen) {
    const auto* marker = screen.node().get<HudProfileShouldShow>();
    const bool isWanted = !marker || marker->displayHud;
    if (isWanted == isShowing) return;
    isWanted ? show(ViewPromise(), false) : hide(ViewPromise(), false);
}

// Both are settled also when the other one comes between.
void HudController::show(const ViewPromise& showPromise, bool) {
    if (!isShowing) beginShow();
    canvasGroup->fadeTo(1, fadeTime);
    showPromise.resolve(this);
}
void HudController::hide(const ViewPromise& hidePromise, bool) {
    if (isShowing) beginHide();
    canvasGroup->fadeTo(0, fadeTime);
    callLater(this, fadeTime, [this, hidePromise] { hidePromise.resolve(this); }).onRealTime();
}

void HudController::onSettingsPress() {
    AnalyticsUtils::post("enter-menu", {{"MENU", "settings"}});
    UIManager::instance()->loadViewIntoLayer(BlueprintPaths::SettingsScreen, LayerType::Popups);
}

}
