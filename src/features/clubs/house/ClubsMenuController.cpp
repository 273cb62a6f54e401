/*
 * Runs the menu that lies over the club pages: closed, or open at the profile, the messages or the
 * settings. Changes of state pass through go(), which looks after the title, the back action and
 * the tab, and end in show(), which turns the state into visible nodes. Edited settings live in
 * guildSettings, a working copy. To pick a place or a logo the menu closes, the clubs screen takes
 * over, and the way back shows the copy again. setup() has to come first, since show() uses the
 * club house without a check.
 */
#include "features/clubs/house/ClubsMenuController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/picture/Image.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/house/ClubLocations.h"
#include "features/clubs/house/ClubProfileController.h"
#include "features/clubs/house/ClubsScreenController.h"
#include "features/clubs/house/CreateClubSettingsController.h"
#include "features/clubs/season/ClubLeaderboards.h"
#include "features/clubs/season/ClubRulesRewardsModalController.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<ClubsMenuController> clubsMenuClass("ClubsMenuController");

std::string guilds(const char* key) { return translate("guilds", key); }

// The id of the stock logo behind an address; empty for a club's own picture.
std::string stockLogoOf(const std::string& url) {
    // What follows the last prefix, without the ending, is compared with the logos' baseUrl: an
    // address that ends in "STOCK_LOGO_lion.png" gives "lion". The result is also empty when no
    // logo matches or the game data is not cached yet.
    constexpr std::string_view prefix = "STOCK_LOGO_", ending = ".png";
    const auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto at = url.rfind(prefix);
    if (at == url.npos || !data) return "";
    std::string base = url.substr(at + prefix.size());
    if (base.ends_with(ending)) base.resize(base.size() - ending.size());
    for (auto& [id, logo] : data->stockClubLogos)
        if (logo.baseUrl == base) return id;
    return "";
}

}

void ClubsMenuController::describe(Fields<ClubsMenuController>& f) {
    using C = ClubsMenuController;
    f.inherit<UIView>();
    f("menu", &C::menu), f("tools", &C::tools), f("footer", &C::footer), f("tabs", &C::tabs);
    f("profilePage", &C::profilePage), f("messagesPage", &C::messagesPage), f("settingsPage", &C::settingsPage);
    f("clubProfileController", &C::clubProfileController), f("clubSettingsController", &C::clubSettingsController);
    f("saveBtn", &C::saveBtn), f("clubProfileBtn", &C::clubProfileBtn);
    f.method("onOpenMenuClicked", &C::onOpenMenuClicked);
    f.method("onTab", &C::onTab), f.method("onRulesButtonClicked", &C::onRulesButtonClicked);
    f.method("onLeadersButtonClicked", &C::onLeadersButtonClicked);
    f.method("onSaveBtn", &C::onSaveBtn), f.method("onChangeLocationBtn", &C::onChangeLocationBtn);
    f.method("onChangeLogoBtn", &C::onChangeLogoBtn);
}

void ClubsMenuController::setup(ClubHouseScreenController* clubHouse) {
    clubHouseController = clubHouse;
    gotoClosedState();
}

// Also false without a club, or when the club's list of members does not contain the player, so
// callers need not test for that first.
bool ClubsMenuController::canEdit() const {
    const auto* own = userGuildInfo ? userGuildInfo->findMember(player().id) : nullptr;
    return own && own->canEditClubSettings();
}

void ClubsMenuController::onGuildInfoUpdated(GuildInfoPointer guild) {
    userGuildInfo = std::move(guild);
    messagesPage->show(userGuildInfo);
    updateTabs();
    // Going to the same state again refills the profile with the new data. Whoever has lost the
    // club lands at the messages, which need none.
    if (currentScreen == ScreenState::menu_profile) go(userGuildInfo ? currentScreen : ScreenState::menu_messages);
    // Open settings are not filled again, so an update from the server does not wipe out what the
    // player is editing. They close only when the right to edit is gone.
    if (currentScreen == ScreenState::menu_settings && !canEdit()) go(ScreenState::menu_messages);
}
void ClubsMenuController::updateClubMessages() { messagesPage->updateClubMessages(); }

// --- open and closed

// Each open state has a tab, in the same order.
static int tabOf(ClubsMenuController::ScreenState state) { return int(state) - 1; }

void ClubsMenuController::updateTabs() {
    const auto& buttons = tabs->toggles();
    if (buttons.empty()) return;  // they come when the menu opens for the first time
    // The tab for the messages is never hidden here, because it is useful without a club too.
    buttons.at(std::size_t(tabOf(ScreenState::menu_profile)))->node().setActive(userGuildInfo != nullptr);
    buttons.at(std::size_t(tabOf(ScreenState::menu_settings)))->node().setActive(canEdit());
}

void ClubsMenuController::go(ScreenState state) {
    // Remembers only open states, so closing the menu twice does not lose the page. Messages, then
    // settings, then closed leaves the settings here, and onOpenMenuClicked() starts from them.
    if (currentScreen != ScreenState::menu_closed) lastScreen = currentScreen;
    currentScreen = state;
    if (state != ScreenState::menu_closed) {
        // Stored only at the first step into the menu. When the player changes tabs the title is
        // already the menu's own, and storing that would lose the page's title.
        if (titleBeforeOpening.empty()) titleBeforeOpening = clubHouseController->menuTitle();
        clubHouseController->setMenuTitle(guilds("title"));
        clubHouseController->clubsMenuBackAction = [this] { onCloseMenuClicked(); };
        tabs->select(tabOf(state));
    }
    if (state == ScreenState::menu_messages) updateClubMessages();
    // The profile in the menu shows what members earned in all seasons, so no season is named.
    if (state == ScreenState::menu_profile && userGuildInfo)
        clubProfileController->setupClubProfile(userGuildInfo, clubProfileBtn.get(), clubHouseController.get(),
                                                ClubPointSortTypes::allTime, "");
    show();
}

void ClubsMenuController::show() {
    const bool isOpen = currentScreen != ScreenState::menu_closed;
    node().setActive(!screenHidden);
    menu->setActive(isOpen);
    // The pages give way only to a menu that can be seen. If it is open but hidden they are shown,
    // or else the screen would be left without either.
    clubHouseController->setPagesShown(!isOpen || screenHidden);
    tools->setActive(!isOpen);
    footer->setActive(showFooter);
    profilePage->setActive(currentScreen == ScreenState::menu_profile);
    messagesPage->node().setActive(currentScreen == ScreenState::menu_messages);
    settingsPage->setActive(currentScreen == ScreenState::menu_settings);
}

// Does not put the old title back, unlike onCloseMenuClicked(). It suits the cases where another
// page follows.
void ClubsMenuController::gotoClosedState() {
    if (clubHouseController) clubHouseController->clubsMenuBackAction = {};
    titleBeforeOpening.clear();  // the next page sets its own title
    go(ScreenState::menu_closed);
}
void ClubsMenuController::showScreen() { screenHidden = false, show(); }
void ClubsMenuController::hideScreen() { screenHidden = true, show(); }
void ClubsMenuController::setShowFooter(bool isShown) { showFooter = isShown, show(); }

void ClubsMenuController::onOpenMenuClicked() {
    if (clubHouseController->clubs().stopPicking()) return onClubScreenCancelSetting();  // with the changes so far
    updateTabs();
    updateClubMessages();
    // Opens where the player was last, provided that the page is still allowed. The settings take
    // the longer way because their working copy has to be made anew.
    if (lastScreen == ScreenState::menu_settings && canEdit()) return gotoSettingsState();
    const bool showsProfile = lastScreen == ScreenState::menu_profile && userGuildInfo;
    go(showsProfile ? ScreenState::menu_profile : ScreenState::menu_messages);
}
void ClubsMenuController::onCloseMenuClicked() {
    // Has to come before gotoClosedState(), which clears the stored title.
    if (!titleBeforeOpening.empty()) clubHouseController->setMenuTitle(titleBeforeOpening);
    gotoClosedState();
}
void ClubsMenuController::onTab(int tab) {
    // Choosing this tab starts from the club's saved values again, so changes that were not saved
    // are dropped.
    if (tab == tabOf(ScreenState::menu_settings)) return gotoSettingsState();
    go(tab == tabOf(ScreenState::menu_profile) ? ScreenState::menu_profile : ScreenState::menu_messages);
}

void ClubsMenuController::onRulesButtonClicked() {
    // An action that was put in from elsewhere goes before the general window. The button for the
    // leaders follows the same rule.
    if (footerRulesButtonAction) return footerRulesButtonAction();
    openWindow(clubRulesRewardsModal);
}
void ClubsMenuController::onLeadersButtonClicked() {
    if (footerLeaderboardButtonAction) return footerLeaderboardButtonAction();
    openWindow(clubLeadersModal, {[house = clubHouseController](auto& club, auto sortType, auto& season) {
                   // The window can still be open when the club house is gone, so the reference is
                   // tested at the time of the click.
                   if (house) house->onOpenClub(club, sortType, season);
               }});
}

// --- settings

void ClubsMenuController::gotoSettingsState() {
    if (!userGuildInfo) return go(ScreenState::menu_messages);
    // Begins a new round of editing. savedSettings keeps what the club has now, guildSettings is
    // the copy that changes, and the picture and the mark for changes from an earlier round are
    // dropped.
    savedSettings = {.name = userGuildInfo->name,
                     .description = userGuildInfo->description,
                     .location = userGuildInfo->location,
                     .joinMode = userGuildInfo->joinMode,
                     .minimumJoinDivisionId = userGuildInfo->minimumJoinDivisionId,
                     .stockLogoId = stockLogoOf(userGuildInfo->logo)};
    guildSettings = savedSettings.Clone();
    customClubLogoTexture = nullptr;
    hasChangedSettings = false;
    showSettings();
}
// Shows the working copy as it stands, which is what the way back from the pickers needs. The club
// is checked again because it can have been lost while the player was choosing.
void ClubsMenuController::showSettings() {
    if (!userGuildInfo) return go(ScreenState::menu_messages);
    go(ScreenState::menu_settings);
    fillSettings();
}
void ClubsMenuController::fillSettings() {
    clubSettingsController->setCreateParams(guildSettings, saveBtn.get(), savedSettings, true,
                                            ClubLocations::nameOf(guildSettings.location), customClubLogoTexture,
                                            userGuildInfo ? userGuildInfo->logo : "");
    clubSettingsController->updateMainButton(hasChangedSettings);
}

void ClubsMenuController::onSaveBtn() {
    // The question is asked from within a callback, so it holds a reference that tells whether the
    // menu still exists by then.
    clubSettingsController->checkIfClubSettingsValid([self = Ref(this)] {
        if (self)
            askInClubs(self.get(),
                       {.titleText = translate("common", "save"),
                        .bodyText = guilds("confirm-save-body"),
                        .positiveButtonText = translate("common", "save"),
                        .neutralButtonText = translate("common", "cancel")},
                       CountryClubsPopupModal::Resolution::Positive, &ClubsMenuController::saveClubSettings);
    });
}

void ClubsMenuController::saveClubSettings() {
    // Reads the form only now, after the player has confirmed. If saving fails, the copy and the
    // mark for changes stay as they are, and the player can try again.
    guildSettings = clubSettingsController->settings();
    const bool hasOwnPicture = !guildSettings.logoBytes.empty();
    lockedWhile("SAVE_GUILD_LOCK", getService<GuildServiceApi>().modifyGuildSettings(guildSettings))
        .then(this,
              [this, hasOwnPicture] {
                  // The picture has been sent, so the next save must not send it again. Whether
                  // there was one is noted before the request, since the text afterwards depends
                  // on it. The texture stays, and the form goes on showing it.
                  guildSettings.logoBytes.clear();
                  savedSettings = guildSettings.Clone();
                  hasChangedSettings = false;
                  fillSettings();
                  tellInClubs(translate("common", "save"),
                              guilds(hasOwnPicture ? "change-image.review" : "save-positive-body"));
              })
        .catchError([](const Failure&) { tellInClubs(translate("common", "save"), guilds("save-negative-body")); });
}

void ClubsMenuController::onChangeLocationBtn() {
    // Takes over what has been entered in the form before the menu closes. The way back fills the
    // form from guildSettings, so anything not copied here would be lost.
    guildSettings = clubSettingsController->settings();
    gotoClosedState();
    clubHouseController->clubs().pickLocation(guildSettings.location);
    clubHouseController->clubsScreenBackAction = [this] { onClubScreenCancelSetting(); };
}
void ClubsMenuController::onChangeLogoBtn() {
    guildSettings = clubSettingsController->settings();
    gotoClosedState();
    clubHouseController->clubs().pickLogo(guildSettings.stockLogoId, customClubLogoTexture,
                                          userGuildInfo ? userGuildInfo->logo : "");
    clubHouseController->clubsScreenBackAction = [this] { onClubScreenCancelSetting(); };
}
// The common way back from both pickers, also after a choice was saved. It changes none of the
// settings itself: the save methods write their choice first and then come through here.
void ClubsMenuController::onClubScreenCancelSetting() {
    clubHouseController->clubs().stopPicking();
    clubHouseController->clubsScreenBackAction = {};
    clubHouseController->showClubHubScreen();
    showSettings();
}
void ClubsMenuController::onClubScreenLocationSave() {
    // Read before the return below, which ends the picking.
    guildSettings.location = clubHouseController->clubs().selectedLocationCode();
    hasChangedSettings = true;
    onClubScreenCancelSetting();
}
void ClubsMenuController::onClubScreenLogoSave() {
    const auto& clubs = clubHouseController->clubs();
    customClubLogoTexture = clubs.customLogo();
    guildSettings.stockLogoId = clubs.selectedStockLogo();
    // Only an own picture is sent as bytes. Choosing a stock logo empties them, so that an own
    // picture chosen earlier is not saved along with it.
    guildSettings.logoBytes = customClubLogoTexture ? encodePng(*customClubLogoTexture) : "";
    hasChangedSettings = true;
    onClubScreenCancelSetting();
}

}
