/*
 * Runs the bar around the screens: wallet, player, back button and navigation, which slide and
 * fade together. A request sets isWanted on the parts and calls slide(), whose promise resolves
 * when the parts have arrived. viewBegins() makes room while a new view loads, and update() later
 * passes the loaded view to follow(), which arranges the parts by the markers on its node. The bar
 * also keeps the player's name, picture and trophies current and tells the ResultRow when results
 * may be due.
 */
#include "menu/HudController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/tween/MotionSetting.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/minigames/LuckyShotMOTD.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<HudProfileShouldShow> hudProfileShouldShowClass("HudProfileShouldShow");
static const ComponentClass<NavigationShouldShow> navigationShouldShowClass("NavigationShouldShow");
static const ComponentClass<SlidingPart> slidingPartClass("SlidingPart");
static const ComponentClass<HudController> hudControllerClass("HudController");

// --- parts that slide

void SlidingPart::setShare(float newShare) {
    share = newShare;
    if (world().part<Blueprints>().isPreview) return;  // a preview shows the bar as it is
    // A part that leaves stays active until its share is 0, or it would vanish at once instead of
    // fading out.
    node().setActive(share > 0 || isWanted);
    node().getOrAdd<CanvasGroup>().setAlpha(share);
    // With away at (0, 100), a share of 0.25 puts the part at (0, 75), and a share of 1 puts it in
    // its place. With reduced motion it only fades.
    Element::on(node()).setOffset(world().part<MotionSetting>().isReduced() ? Vec2(0) : away * (1 - share));
}

std::array<SlidingPart*, 4> HudController::parts() const {
    return {wallet.get(), player.get(), back.get(), navigation.get()};
}

// May be called in the middle of another slide. The promises of that one stay in the list and
// resolve when the new slide ends.
void HudController::slide(const ViewPromise& promise) {
    hudTween.kill();
    hudDisplayState = HudDisplayState::TRANSITION;
    waiting.push_back(promise);
    // Without a part to move, the promise resolves right away, so a screen that depends on it
    // doesn't wait for an empty slide.
    if (std::ranges::all_of(parts(), &SlidingPart::isAtRest)) return slideIsOver();
    for (auto* part : parts()) part->beginSlide();
    hudTween = startTween(this, world().part<MotionSetting>().ofFade(slideTime), nullptr,
                          [this](float progress) {
                              for (auto* part : parts()) part->moveOn(progress);
                          })
                   .ease(Ease::outCubic)
                   .onRealTime()
                   .onComplete([this] { slideIsOver(); });
}

void HudController::slideIsOver() {
    // The wallet alone decides. The bar counts as fully shown even when the navigation has given
    // way to the back button.
    hudDisplayState = wallet->isWanted ? HudDisplayState::FULLY_SHOWN : HudDisplayState::FULLY_HIDDEN;
    // The list is emptied first, because a resolved promise may lead to a new slide that adds to
    // it.
    for (auto& promise : std::exchange(waiting, {})) promise.resolveIfPending(this);
}

void HudController::show(const ViewPromise& showPromise, bool) {
    if (!isShowing) beginShow();
    setAlpha(1);
    showTrophies();
    const bool isThere = hudDisplayState == HudDisplayState::FULLY_SHOWN;
    // A bar that is already there keeps its parts as they are. follow() arranges them once the
    // view has loaded.
    if (isThere) return showPromise.resolve(this);
    wallet->isWanted = navigation->isWanted = true;
    slide(showPromise);
}

void HudController::hide(const ViewPromise& hidePromise, bool) {
    if (isShowing) beginHide();
    if (hudDisplayState == HudDisplayState::FULLY_HIDDEN) return hidePromise.resolve(this);
    for (auto* part : parts()) part->isWanted = false;
    slide(hidePromise);
}

// Changes just the parts it is asked about. The navigation stays unless hideBottomHud is set, and
// the back button takes the player's place when forced.
void HudController::showTopHud(const ViewPromise& promise, bool forceShowBackButton, bool hideBottomHud) {
    if (!isShowing) beginShow();
    setAlpha(1);
    wallet->isWanted = true;
    if (hideBottomHud) navigation->isWanted = false;
    if (forceShowBackButton) back->isWanted = true, player->isWanted = false;
    slide(promise);
}

void HudController::showNavigation(bool doShow, bool) {
    // Does nothing while the bar is hidden or still sliding.
    if (hudDisplayState != HudDisplayState::FULLY_SHOWN || navigation->isWanted == doShow) return;
    navigation->isWanted = doShow;
    back->isWanted = !doShow;
    slide(ViewPromise());
}

void HudController::showUserProfileOverlay(bool doShow) {
    if (player->isWanted == doShow) return;
    player->isWanted = doShow;
    slide(ViewPromise());
}

// --- the screens

template <class Marker>
static bool wants(const UIView& view, bool Marker::*setting) {
    // A view without the marker gets the bar with everything on it. A marker is needed only to
    // leave something out.
    const auto* marker = view.node().get<Marker>();
    return !marker || marker->*setting;
}

// A screen appears only when the bar has made room for it.
void HudController::viewBegins(UIView& view) {
    followed = {};  // if the view fails, the one before it comes back, and the bar with it
    const ViewPromise slid("HudDisplayLoadPromise");
    view.addLoadDependency(slid);
    wants(view, &HudProfileShouldShow::displayHud) ? show(slid, false) : hide(slid, false);
}

// Called once a screen has loaded. That includes the first screen, which loads together with the bar, and a screen that
// has come back because the next one failed.
void HudController::follow(UIView& view) {
    followed = view;
    if (!wants(view, &HudProfileShouldShow::displayHud)) return hide(ViewPromise(), false);
    if (!isShowing) beginShow();
    setAlpha(1);
    // The navigation and the back button exclude each other. The player's part appears only along
    // with the navigation.
    const bool hasPlaces = wants(view, &NavigationShouldShow::showNavigation);
    wallet->isWanted = true;
    navigation->isWanted = hasPlaces, back->isWanted = !hasPlaces;
    player->isWanted = hasPlaces && wants(view, &HudProfileShouldShow::displayUserProfileInHud);
    slide(ViewPromise());
}

void HudController::update() {
    // The parts are not arranged before the bar itself has loaded.
    if (loadState != LoadState::DONE_LOADING) return;
    // A gameplay view counts before a screen. Each view is followed once, until another one begins
    // to load and clears followed.
    UIView* view = UIManager::viewOn(LayerType::Gameplay);
    if (!view) view = UIManager::viewOn(LayerType::Screen);
    if (view && view != followed.get() && view->loadState == LoadState::DONE_LOADING) follow(*view);
}

// --- life

void HudController::describe(Fields<HudController>& f) {
    f.inherit<UIView>();
    f("wallet", &HudController::wallet);
    f("player", &HudController::player);
    f("back", &HudController::back);
    f("navigation", &HudController::navigation);
    f("tabs", &HudController::tabs);
    f("nameLabel", &HudController::nameLabel);
    f("trophyLabel", &HudController::trophyLabel);
    f("picture", &HudController::picture);
    f.method("onBack", &HudController::onBack);
}

void HudController::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    resultRow = node().getOrAdd<ResultRow>();
    tabs->build();
    const auto& interface = *UIManager::instance();
    for (LayerType type : {LayerType::Screen, LayerType::Gameplay})
        interface.getUILayer(type)->onViewBeginLoad.subscribe(this, [this](UIView* view) { viewBegins(*view); });
    // A closed popup may have held back a result, so the row is asked to look again. The lucky
    // shot message is the exception.
    interface.getUILayer(LayerType::Popups)->onViewDidHide.subscribe(this, [this](UIView* popup) {
        if (popup->path != luckyShotMotd) resultRow->tellSoon();
    });
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { localizeText(); });
    const User& user = Game::player();
    // Starts with what the account knows. The social data replaces it as soon as its event brings
    // some.
    showPlayer({user.id, user.username, user.profilePicURL});
    hear<CurrentUserSocialInfoUpdatedEvent>(this, [this](const CurrentUserSocialInfoUpdatedEvent& event) {
        if (event.socialUserInfo) showPlayer(*event.socialUserInfo);
    });
    hear<GlobalRewardsToClaimUpdatedEvent>(this,
                                           [this](const GlobalRewardsToClaimUpdatedEvent&) { resultRow->tellSoon(); });
    hear<TourEntriesUpdatedEvent>(this, [this](const TourEntriesUpdatedEvent&) { showTrophies(); });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void HudController::afterLoad() {
    UIView::afterLoad();
    // Follows a screen that has already loaded without waiting for the next frame.
    update();
}

void HudController::showPlayer(const SocialUserInfo& info) {
    nameLabel->setText(info.name);
    picture->setUserAndImage(info).ifPossible();  // it has a default picture
}

// Called when the bar is shown and when tour entries change, since the label doesn't follow the
// number by itself.
void HudController::showTrophies() {
    const int trophies = Game::player().h2hUserData->getTotalTrophies();
    trophyLabel->setText(toText(trophies, NumberFormat::Thousands));
}

// --- going back

void HudController::gotoMainMenu() {
    FlowManager::instance()->loadFrontEndScreen(mainMenuScreen).catchError(tellFailure);
}

void HudController::onBack() {
    // An action that was set for the back button replaces the normal way back entirely.
    if (backAction) return backAction();
    UILayer& screens = *UIManager::instance()->getUILayer(LayerType::Screen);
    auto* screen = dynamic_cast<UIScreen*>(screens.getCurrentView());
    if (!screen) return gotoMainMenu();
    // Tries three ways in turn: the screen's own answer to the button, then the previous screen of
    // the layer, and at last the main menu. Each one is tried only if the one before has failed.
    // The empty then() drops the view, so that goBack() fits a chain without a value.
    screen->onBackButton()
        .catchError(&screens, [&screens](const Failure&) { return screens.goBack().then([](const Ref<UIView>&) {}); })
        .catchError(this, [this](const Failure&) { gotoMainMenu(); });
}

}
