/*
 * Picks the page of the clubs' screen when it opens, and picks again when the player joins or
 * leaves a club. The id from ownClub() decides; usersGuild is the fetched copy of that club and
 * can be null or lag behind. beginLoad chooses the start data and asks for the club, then
 * afterLoad sets up the views, sets isLoaded and goes to the welcome, congratulation or hub page.
 * Later events lead on from there: a changed club is fetched again by fetchGuild, a changed
 * membership goes through handleUserData.
 */
#include "features/clubs/house/ClubHouseScreenController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/clubs/house/ClubsMenuController.h"
#include "features/clubs/house/ClubsScreenController.h"
#include "features/clubs/hub/ClubsHubScreenController.h"
#include "features/clubs/season/ClubTitles.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {
const ComponentClass<ClubHouseScreenController> clubHouseClass("ClubHouseScreenController");
const ViewExample clubHouseExample(clubHouseScreen);

// True when the update brought a kick message whose id the previous data lacked. Old ones may
// still lie in the list and must not count again: from {k1} to {k1, k2} gives true, from {k1} to
// {k1} false.
bool wasSentAway(const GuildUserDataUpdatedEvent& event) {
    auto isNew = [&](const std::string& id) {
        const auto& before = event.previousGuildUserData->messages;
        return std::ranges::none_of(before, [&](auto& message) { return message->id == id; });
    };
    return std::ranges::any_of(event.guildUserData->messages, [&](auto& message) {
        return dynamic_cast<const GuildUserKickMessage*>(message.get()) && isNew(message->id);
    });
}
// Empty when the player has no club. The reference points into the player's data, so code that
// compares the id after a request, as fetchGuild does, copies it first.
const std::string& ownClub() { return player().guildUserData->activeGuild; }
}

void ClubHouseScreenController::describe(Fields<ClubHouseScreenController>& f) {
    using C = ClubHouseScreenController;
    f.inherit<MenuScreen>();
    f("clubsScreen", &C::clubsScreen), f("clubsHub", &C::clubsHub), f("clubsMenu", &C::clubsMenu);
    f("pages", &C::pages), f("title", &C::title), f("backButton", &C::backButton);
    f.method("back", &C::back);
}

// --- opening and closing

void ClubHouseScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    // The saved state wins over the caller's data, so that a return leads to the page last seen.
    // With neither, the defaults mean a clean opening.
    const auto* restored = restoreState.as<LoadData>();
    const auto* given = restored ? restored : data.as<LoadData>();
    loadData = given ? *given : LoadData();
    // Subscribed before the club is asked for, so that a change during the load is noted in
    // hasChangedMeanwhile and fetched at the end of afterLoad.
    EventHub::instance()->subscribe<UserGuildUpdatedEvent>(
        this, [this](const UserGuildUpdatedEvent& event) { handleGuild(event); });
    // Should this bring no club, usersGuild stays null. The congratulation and hub pages then
    // fetch the club themselves.
    addLoadDependency(
        getUsersGuildInfo().then(this, [this](const GuildInfoPointer& guild) { usersGuild = guild; }).ifPossible());
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

void ClubHouseScreenController::afterLoad() {
    MenuScreen::afterLoad();
    using State = ClubsHubScreenController::ScreenState;
    // saveState hands out loadData, so once the flag is cleared here, a load from that state finds
    // false and counts as restored.
    const bool isRestored = !std::exchange(loadData.isCleanOpen, false);
    clubsMenu->setup(this), clubsScreen->setup(this), clubsHub->setup(this);
    // Comes after the setup calls and before a page is chosen: while this is false,
    // toggleHudAndMenu does nothing and handleGuild only notes a change.
    isLoaded = true;
    EventHub::instance()->subscribe<GuildUserDataUpdatedEvent>(
        this, [this](const GuildUserDataUpdatedEvent& event) { handleUserData(event); });
    if (isRestored && loadData.seasonInstanceShowing)
        clubsHub->setShowingSeasonInstance(*loadData.seasonInstanceShowing);
    clubsMenu->onGuildInfoUpdated(usersGuild);

    const User& user = player();
    const std::string active = ownClub();
    noteVisit(&GlobalSettings::hasViewedCountryClubs);
    if (active.empty()) {
        clubsHub->setClubsSeen();
        gotoWelcomeScreen();
        clubsHub->setupWithClub(nullptr).ifPossible();  // rewards of a club that the player has left
        // Makes a later return to the same club count as new: with "" saved and "A" active, the
        // next opening congratulates instead of going to the hub.
        saveSeenClub("");
    } else if (user.clientSettings->lastSeenClubId != active) {
        // With null, gotoCongratsScreen fetches the club by its id, and the player is greeted as
        // one who joined.
        const auto own = usersGuild && usersGuild->id == active ? usersGuild : nullptr;
        // A president who has never seen their club has founded it just before the game ended.
        const bool hasFounded = own && own->getGuildMemberRole(user.id) == GuildRole::PRESIDENT;
        gotoCongratsScreen(hasFounded, own, active);
    } else {
        if (isRestored) clubsHub->setInitialScreen(State(loadData.lastHubScreenState));
        gotoClubHubScreen();
    }
    if (std::exchange(hasChangedMeanwhile, false)) fetchGuild();
}

void ClubHouseScreenController::beginUnload(const ViewPromise& unloadPromise) {
    isLoaded = false;
    MenuScreen::beginUnload(unloadPromise);
}

void ClubHouseScreenController::update() {
    MenuScreen::update();
    // Done in each update, so code that sets or clears an action need not touch the button.
    backButton->setActive(bool(clubsMenuBackAction || clubsScreenBackAction));
}

Promise<> ClubHouseScreenController::onBackButton() {
    for (auto* action : {&clubsMenuBackAction, &clubsScreenBackAction})
        if (const auto back = std::exchange(*action, {})) {
            back();
            return Promise<>::resolved();
        }
    return MenuScreen::onBackButton();
}

// --- choosing a view

void ClubHouseScreenController::showClubsScreen() {
    clubsHub->hideScreen();
    clubsScreen->showScreen();
}
void ClubHouseScreenController::showClubHubScreen() {
    clubsScreen->hideScreen();
    clubsHub->showScreen();
}

void ClubHouseScreenController::toggleHudAndMenu(bool isOn) {
    // Before the load is done, the exchange is skipped and isMenuShown keeps its value. Afterwards
    // only a real change passes: it starts as true, so a first call with true does nothing.
    if (!isLoaded || std::exchange(isMenuShown, isOn) == isOn) return;
    isOn ? clubsMenu->showScreen() : clubsMenu->hideScreen();
    setState(node(), isOn ? "" : "greatMoment");  // every page that hides the menu is one
    showBar(isOn);
}
// The bar of the menus comes to each screen that has loaded. A page that was there by then has to hide it once more.
void ClubHouseScreenController::didShow() {
    MenuScreen::didShow();
    if (!isMenuShown) showBar(false);
}
void ClubHouseScreenController::showBar(bool isOn) {
    UILayer* layer = UIManager::instance()->getUILayer(LayerType::HUD);
    UIView* bar = layer ? layer->getCurrentView() : nullptr;
    // When this is called late, it must not hide the menu bar of the next screen.
    if (!bar || UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView() != this) return;
    const ViewPromise isThere("clubs and the menu bar");
    isOn ? bar->show(isThere, false) : bar->hide(isThere, false);
}

void ClubHouseScreenController::setPagesShown(bool areShown) {
    // Alpha alone would leave the unseen pages open to taps, so their input is switched off with
    // it.
    pages->setAlpha(areShown ? 1 : 0);
    pages->interactable = pages->blocksRaycasts = areShown;
}

void ClubHouseScreenController::gotoWelcomeScreen() {
    clubsScreen->gotoWelcomeScreen();
    showClubsScreen();
    clubsMenu->gotoClosedState();
    toggleHudAndMenu(true);
}

void ClubHouseScreenController::gotoCongratsScreen(bool wasCreated, GuildInfoPointer guild,
                                                   const std::string& joinedGuildId) {
    const std::string id = guild ? guild->id : joinedGuildId;
    if (congratulatedFor == id) return;  // the answer and the changed membership both lead here
    // Only the id is known, so this asks for the club and comes back with it. congratulatedFor is
    // not set yet: a failed request does not use up the page, and if two requests run, the second
    // answer stops at the check above.
    if (!guild) {
        getService<GuildServiceApi>()
            .getGuildInfo(id)
            .then(this, [this, wasCreated](
                            const GuildInfoPointer& found) { gotoCongratsScreen(wasCreated, found, found->id); })
            .catchError(this, [this](const Failure& failure) { giveUp(failure); });
        return;
    }
    congratulatedFor = id;
    saveSeenClub(id);
    clubsHub->setClubsSeen();
    takeGuild(guild);
    showClubsScreen();
    clubsScreen->gotoCongratsScreen(wasCreated, *guild);
    clubsMenu->gotoClosedState();
    toggleHudAndMenu(false);
}

// The hub first shows what the player has missed.
void ClubHouseScreenController::gotoClubHubScreen() {
    // Both actions belong to pages that are being left. If kept, they would still show the back
    // button over the hub.
    clubsMenuBackAction = clubsScreenBackAction = {};
    clubsMenu->gotoClosedState();
    showClubHubScreen();
    getUsersGuildInfo()
        .then(this,
              [this](const GuildInfoPointer& guild) {
                  usersGuild = guild;
                  return clubsHub->setupWithClub(guild);
              })
        .then(this,
              [this] {
                  if (!clubsHub->isProcessingRewards() && !clubsHub->currentScreenHidesHudAndMenu())
                      clubsHub->returnToScreen();
              })
        .catchError(this, [this](const Failure& failure) { giveUp(failure); });
}

// Without the player's club there is nothing to show.
void ClubHouseScreenController::giveUp(const Failure& failure) {
    tellFailure(failure);
    goHome();
}

void ClubHouseScreenController::onOpenClub(const GuildSummary& club, ClubPointSortTypes sortType,
                                           const std::string& seasonId) {
    auto& clubs = getService<GuildServiceApi>();
    if (clubs.isBotClub(club.id)) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("guilds", "placeholder-club"));
        return;
    }
    // A failure is only told and the player stays on the page, unlike in giveUp, which leaves the
    // screen.
    lockedWhile("OPEN_CLUB_LOCK", clubs.getGuildInfo(club.id))
        .then(this,
              [this, sortType, seasonId](const GuildInfoPointer& guild) { gotoClubProfile(guild, sortType, seasonId); })
        .catchError(tellFailure);
}

void ClubHouseScreenController::gotoClubProfile(GuildInfoPointer guild, ClubPointSortTypes sortType,
                                                const std::string& seasonId) {
    showClubsScreen();
    toggleHudAndMenu(true);
    clubsMenu->gotoClosedState();
    // Asked before the profile opens, since opening it moves the pages on from the search.
    const bool isInFinder = ownClub().empty() && clubsScreen->isFinding();
    clubsScreen->gotoClubProfile(std::move(guild), sortType, seasonId);
    if (isInFinder) return;  // then "back" leads to the list
    // The club is looked up when the action runs, not now, as the player may have joined or left
    // one in between.
    clubsScreenBackAction = [this] { ownClub().empty() ? returnToClubsScreen() : returnToClubsHub(); };
}

void ClubHouseScreenController::returnToClubsHub() {
    if (ownClub().empty()) return gotoWelcomeScreen();
    clubsMenu->gotoClosedState();
    showClubHubScreen();
    toggleHudAndMenu(true);
    clubsHub->returnToScreen(clubsHub->getCurrentScreen());
}
void ClubHouseScreenController::returnToClubsScreen() { ownClub().empty() ? gotoWelcomeScreen() : returnToClubsHub(); }

void ClubHouseScreenController::openTitlesPreview(const Map<GuildSeasonTitle, int>& titleCounts) {
    // Keeps a second tap from opening a second window. The flag falls when the window hides or its
    // loading fails; without either path the titles could not be opened again.
    if (std::exchange(isViewingTitlesPopup, true)) return;
    UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    // The layer outlives the window, so the handler of the last opening is removed before a new
    // one is added.
    popups->onViewDidHide.unsubscribe(this);
    popups->onViewDidHide.subscribe(this, [this](UIView* view) {
        // Other popups of this layer report here too and must leave the flag alone.
        if (dynamic_cast<ClubTitlesPreviewController*>(view)) isViewingTitlesPopup = false;
    });
    loadWindow(clubLifetimeChallengeTitles, {titleCounts}).catchError(this, [this](const Failure& failure) {
        isViewingTitlesPopup = false;
        tellFailure(failure);
    });
}

// --- for its views

void ClubHouseScreenController::setMenuTitle(const std::string& text) { title->setText(text); }
void ClubHouseScreenController::setShowFooter(bool isShown) { clubsMenu->setShowFooter(isShown); }
void ClubHouseScreenController::setLeaderboardButtonAction(std::function<void()> action) {
    clubsMenu->footerLeaderboardButtonAction = std::move(action);
}
void ClubHouseScreenController::setRulesButtonAction(std::function<void()> action) {
    clubsMenu->footerRulesButtonAction = std::move(action);
}
void ClubHouseScreenController::rememberHub(int screenState, std::optional<GuildInfo::GuildSeasonInstance> season) {
    loadData.lastHubScreenState = screenState;
    loadData.seasonInstanceShowing = std::move(season);
}

// No club gives null, a copy with the right id is used without a request, and otherwise the club
// is fetched: with usersGuild "A" and "B" active, B is asked for. The answer is not stored here;
// beginLoad and gotoClubHubScreen do that.
Promise<GuildInfoPointer> ClubHouseScreenController::getUsersGuildInfo() {
    const std::string active = ownClub();
    if (active.empty()) return Promise<GuildInfoPointer>::resolved(nullptr);
    if (usersGuild && usersGuild->id == active) return Promise<GuildInfoPointer>::resolved(usersGuild);
    return getService<GuildServiceApi>().getGuildInfo(active);
}

void ClubHouseScreenController::saveSeenClub(const std::string& clubId) {
    const User& user = player();
    // Saves a request when nothing has changed. Otherwise the local value changes first, without
    // waiting for the service.
    if (user.clientSettings->lastSeenClubId == clubId) return;
    user.clientSettings->lastSeenClubId = clubId;
    getService<UserServiceApi>().updateClientSettings(user.clientSettings).ifPossible();
}

// --- changes by others

void ClubHouseScreenController::takeGuild(GuildInfoPointer guild) {
    usersGuild = std::move(guild);
    clubsMenu->onGuildInfoUpdated(usersGuild);
    // Null goes to the menu alone; the hub is told of a lost club by cleanupAfterLeave.
    if (usersGuild) clubsHub->onGuildInfoUpdated(usersGuild);
}

// When the club changes while it is being fetched, it is fetched once more.
void ClubHouseScreenController::fetchGuild() {
    // One request runs at a time. Calls that come meanwhile share one flag, so three changes
    // during a fetch cause one more request, not three.
    if (std::exchange(isFetching, true)) return void(hasChangedMeanwhile = true);
    const std::string active = ownClub();
    getService<GuildServiceApi>()
        .getGuildInfo(active)
        .then(this,
              [this, active](const GuildInfoPointer& guild) {
                  // The player may have changed clubs while the request ran; an answer for the old
                  // one is dropped.
                  if (ownClub() == active) takeGuild(guild);
              })
        .finally(this,
                 [this] {
                     // Cleared first, or the fetchGuild below would take the request for a running
                     // one and only set the flag again.
                     isFetching = false;
                     if (std::exchange(hasChangedMeanwhile, false) && !ownClub().empty()) fetchGuild();
                 })
        .ifPossible();
}
void ClubHouseScreenController::handleGuild(const UserGuildUpdatedEvent& event) {
    if (!event.guildData || event.guildData->guildId != ownClub()) return;
    isLoaded ? fetchGuild() : void(hasChangedMeanwhile = true);
}

void ClubHouseScreenController::handleUserData(const GuildUserDataUpdatedEvent& event) {
    // Messages can change while the club stays the same, so the menu is updated before the ids are
    // compared.
    clubsMenu->updateClubMessages();
    if (!event.guildUserData) return;
    const std::string &now = event.guildUserData->activeGuild, &before = event.previousGuildUserData->activeGuild;
    if (now == before) return;
    if (now.empty()) {
        // Taken before onLeaveGuild, which drops usersGuild and the name with it.
        const std::string club = usersGuild ? usersGuild->name : translate("guilds", "message-title");
        onLeaveGuild();
        // Nothing comes between the player and a prize. The message that tells the same stays in the menu.
        if (wasSentAway(event) && !clubsHub->hasRewardsToShow()) tellSentAway(club);
        return;
    }
    if (clubsScreen->isFounding()) return;  // the answer is about to come, and tells who founded it
    // Also reached on a direct change from "A" to "B": congratulatedFor still holds A and lets B
    // pass.
    gotoCongratsScreen(false, nullptr, now);
}

void ClubHouseScreenController::tellSentAway(const std::string& club) {
    openOver(*this, clubsPopupModal,
             {.titleText = club,
              .bodyText = translate("guilds", "message-kicked"),
              .positiveButtonText = translate("common", "ok")})
        .ifPossible();
}

void ClubHouseScreenController::onLeaveGuild() {
    // Without this, joining the same club again would show no congratulation.
    congratulatedFor.clear();
    usersGuild = nullptr;
    clubsHub->cleanupAfterLeave();
    clubsMenu->onGuildInfoUpdated(nullptr);
    saveSeenClub("");
    if (clubsHub->hasRewardsToShow()) return;  // that page leads on by itself
    clubsMenuBackAction = clubsScreenBackAction = {};
    setLeaderboardButtonAction({}), setRulesButtonAction({});
    gotoWelcomeScreen();
}

}
