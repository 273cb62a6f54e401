/*
 * Decides which page of the player's club shows and tells the club house how to frame it. Page
 * changes run through enter, which stores the state, title and back action, and then show, which
 * applies them to the blueprint, the tabs and the house. The pages share userClubInfo, which is
 * null without a club, and seasonShowing, which holds one season and, once loaded, its rules.
 * Loading is asynchronous, so answers check the club and the current page again before they change
 * what shows. setup has to come before the first visible show, because show uses the house.
 */
#include "features/clubs/hub/ClubsHubScreenController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/files/Preferences.h"
#include "features/clubs/ChatView.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/hub/ClubMembersPage.h"
#include "features/clubs/hub/ClubNewsPages.h"
#include "features/clubs/hub/ClubSeasonsPage.h"
#include "features/clubs/season/ClubLeaderboards.h"
#include "features/clubs/season/ClubRulesRewardsModalController.h"
#include "features/clubs/season/ClubTitles.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "features/social/FriendWindows.h"
#include "features/store/RewardServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ClubsHubScreenController> clubsHubClass("ClubsHubScreenController");

void ClubsHubScreenController::describe(Fields<ClubsHubScreenController>& f) {
    using C = ClubsHubScreenController;
    f.inherit<UIView>();
    f("mainTabs", &C::mainTabs), f("seasonTabs", &C::seasonTabs), f("countdown", &C::countdown);
    f("clubName", &C::clubName), f("clubDate", &C::clubDate), f("clubMembers", &C::clubMembers);
    f("clubLogo", &C::clubLogo), f("clubChatView", &C::clubChatView), f("membersPage", &C::membersPage);
    f("seasonsPage", &C::seasonsPage), f("standingsPage", &C::standingsPage);
    f("seasonDivisionGraph", &C::seasonDivisionGraph), f("seasonPointsGraph", &C::seasonPointsGraph);
    f("challengeRowsWidget", &C::challengeRowsWidget), f("clubNewsPages", &C::clubNewsPages);
    f.method("onMainTab", &C::onMainTab), f.method("onSeasonTab", &C::onSeasonTab);
}

void ClubsHubScreenController::setup(ClubHouseScreenController* clubHouse) {
    house = clubHouse;
    // Events that arrive before setupWithClub can be passed over, because setupWithClub starts the
    // same check itself.
    hear<GlobalRewardsToClaimUpdatedEvent>(this, [this](const GlobalRewardsToClaimUpdatedEvent&) {
        if (isSetUp) clubNewsPages->processGlobalRewardsToClaim().ifPossible();
    });
    hear<GuildUserRoleUpdatedEvent>(this, [this](const GuildUserRoleUpdatedEvent& event) {
        // Without club info in the event, the club that is already held stays.
        if (!event.guildInfo) return;
        userClubInfo = event.guildInfo;
        membersPage->show(userClubInfo);
    });
}

// Accepts a null club: the header is then left alone, but the rewards are still checked, since
// they belong to the player. isSetUp is set first, so that a rewards event during the check is
// handled too.
Promise<> ClubsHubScreenController::setupWithClub(GuildInfoPointer club) {
    isSetUp = true;
    userClubInfo = std::move(club);
    if (userClubInfo) updateClubHeaderInfo();
    return clubNewsPages->processGlobalRewardsToClaim();
}

// Needs a club, as it dereferences userClubInfo unchecked.
void ClubsHubScreenController::updateClubHeaderInfo() {
    const GuildInfo& club = *userClubInfo;
    clubName->setText(club.name);
    clubLogo->setImageUrl(club.logo).ifPossible();
    clubDate->setText(translate("guilds", "est") + " " + shortDate(club.createdTime));
    // Members present against the most allowed: 12 members with a limit of 50 read "12/50".
    clubMembers->setText(std::to_string(club.members.size()) + "/" +
                         std::to_string(getService<GuildServiceApi>().getGuildMaxMembers()));
}

// Replaces the club and refreshes what is built from it. The club must not be null. The chat gets
// it only if it has been started; otherwise gotoChatState starts it later with the club held by
// then. The challenges and the pages from Recap on are left as they are.
void ClubsHubScreenController::onGuildInfoUpdated(GuildInfoPointer club) {
    userClubInfo = std::move(club);
    updateClubHeaderInfo();
    if (clubChatView->getInitStatus()) clubChatView->setGuildInfo(userClubInfo);
    getService<GuildServiceApi>().saveGuildSnapshot(userClubInfo.get());
    if (currentScreen == ScreenState::MembersTab) return membersPage->show(userClubInfo);
    if (currentScreen == ScreenState::SeasonsTab) return seasonsPage->show(*userClubInfo);
    // seasonShowing holds a copy of the season, which new club info does not change. Loading the
    // season again replaces that copy, and passing currentScreen keeps the player on the same
    // season tab.
    if (isSeasonPage(currentScreen)) gotoClubSeasons(seasonShowing->season.guildSeasonId, currentScreen);
}

// Drops what belongs to the club that was left, so that neither the chat nor a season of it
// carries over to the next one.
void ClubsHubScreenController::cleanupAfterLeave() {
    clubChatView->unInit();
    userClubInfo = nullptr;
    seasonShowing.reset();
    seasonsPage->forgetOpenSeason();
    initialScreenState = ScreenState::SeasonsTab;
    // A trophy or no-trophy page stays open, since its rewards are the player's. When it is left
    // through leaveNews, returnToScreen finds no club and goes to the welcome screen.
    if (!hasRewardsToShow()) currentScreen = ScreenState::SeasonsTab;
}

bool ClubsHubScreenController::isProcessingRewards() const {
    return clubNewsPages->isCheckingRewards() || hasRewardsToShow();
}
void ClubsHubScreenController::setClubsSeen() { clubNewsPages->setClubsSeen(); }

// --- choosing a page

// Closes a window of the clubs before a page opens by itself below it: the window would lead away from that page.
static void closeClubWindow() {
    static constexpr std::string_view windows[] = {clubLeadersModal,         clubDivisionRankLeaderboard,
                                                   clubChallengeLeaderboard, clubLifetimeChallengeTitles,
                                                   clubRulesRewardsModal,    clubsPopupModal,
                                                   userProfileModal};
    UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    UIView* shown = popups ? popups->getCurrentView() : nullptr;
    // Looks only at the view that the layer names as current, and closes it only if its path is in
    // the list; other popups stay.
    if (shown && std::ranges::count(windows, shown->path)) popups->unloadAndHideView(shown).ifPossible();
}

static void openRewards() { openWindow(clubRulesRewardsModal, {.initialScreen = 1}); }

// Puts the hub on a page. The state is stored first because currentScreenHidesHudAndMenu reads it:
// SeasonChallenges (6) leaves windows open, Recap (7) and later states close them. Without a back
// argument the action becomes empty, so a main tab does not keep the one of a season page. While
// the hub is hidden this is only remembered, until showScreen applies it.
void ClubsHubScreenController::enter(ScreenState state, std::string newTitle, std::function<void()> back) {
    currentScreen = state;
    if (currentScreenHidesHudAndMenu()) closeClubWindow();
    title = std::move(newTitle), backAction = std::move(back);
    show();
}

void ClubsHubScreenController::show() {
    using enum ScreenState;
    node().setActive(!screenHidden);
    // A hidden hub must not touch the house, or it would change the title and buttons of whatever
    // shows instead. showScreen runs all of this again.
    if (screenHidden) return;
    // The blueprint state is chosen by the enumerator's text, so renaming a ScreenState needs the
    // same change in the blueprint.
    setState(node(), enumText(currentScreen));
    // The first three states double as tab indexes, so their order must match the tabs. The season
    // tabs are offset instead: SeasonPlayoffsTab is 4, less 3 for SeasonDivisionTabClubs, which
    // selects tab 1.
    if (currentScreen <= SeasonsTab) mainTabs->select(int(currentScreen));
    if (isSeasonPage(currentScreen)) seasonTabs->select(int(currentScreen) - int(SeasonDivisionTabClubs));

    house->clubsScreenBackAction = backAction;
    house->setMenuTitle(title);
    house->toggleHudAndMenu(!currentScreenHidesHudAndMenu());
    // Relies on the enum's order: the three main tabs and the season summary have the footer,
    // playoffs, finals and later pages do not.
    house->setShowFooter(currentScreen <= SeasonDivisionTabClubs);
    const bool isSummary = currentScreen == SeasonDivisionTabClubs;
    // Set on each show, empty where it does not apply, so that no button keeps the action of the
    // page before. openDivisionBoard dereferences seasonShowing, which gotoSeasonPage has made
    // sure of before it enters the summary.
    house->setLeaderboardButtonAction(isSummary ? [this] { openDivisionBoard(); } : std::function<void()>());
    house->setRulesButtonAction(isSummary ? openRewards : std::function<void()>());
    house->rememberHub(int(currentScreen), seasonShowing ? std::optional(seasonShowing->season) : std::nullopt);
}
void ClubsHubScreenController::showScreen() { screenHidden = false, show(); }
void ClubsHubScreenController::hideScreen() { screenHidden = true, show(); }

void ClubsHubScreenController::returnToScreen(std::optional<ScreenState> state) {
    if (!userClubInfo) return house->gotoWelcomeScreen();
    // The initial state serves once and then falls back to the season list. value_or evaluates its
    // argument in any case, so it is used up even when a state is given.
    const ScreenState page = state.value_or(std::exchange(initialScreenState, ScreenState::SeasonsTab));
    if (page == ScreenState::ChatTab) return onChatTabBtn();
    if (page == ScreenState::MembersTab) return gotoMembersState();
    if (isSeasonPage(page) && seasonShowing) return gotoClubSeasons(seasonShowing->season.guildSeasonId, page);
    // Also the way out for a season page without a season to show, and for states that cannot be
    // reopened from here, such as Recap.
    gotoSeasonsState();
}

void ClubsHubScreenController::leaveNews() {
    // Leaves the news state before anything loads. gotoClubSeasons reports a failure and opens the
    // list only when it started from SeasonsTab; started from a news page, a failure would leave
    // the player there.
    currentScreen = ScreenState::SeasonsTab;
    returnToScreen();
}

void ClubsHubScreenController::onMainTab(int tab) {
    if (tab == int(ScreenState::ChatTab)) return onChatTabBtn();
    tab == int(ScreenState::MembersTab) ? gotoMembersState() : gotoSeasonsState();
}
void ClubsHubScreenController::onSeasonTab(int tab) {
    // The reverse of the offset in show: tab 0 gives state 3, the summary, and tab 2 gives state
    // 5, the finals.
    gotoSeasonPage(ScreenState(int(ScreenState::SeasonDivisionTabClubs) + tab));
}

// --- chat and members

void ClubsHubScreenController::onChatTabBtn() {
    static constexpr const char* terms = "clubChatTerms";  // 1: the player has accepted them
    auto& kept = world().part<Preferences>();
    if (kept.number(terms) == 1) return gotoChatState();
    // The hub stays in its present state until the player answers, and chat is entered only from
    // the answer. The action holds the preferences by reference, so they must outlive the popup.
    openWindow(clubsPopupModal,
               {.titleText = translate("guilds", "chat-disclaimer-title"),
                .bodyText = translate("guilds", "chat-disclaimer-body"),
                .positiveButtonText = translate("common", "accept"),
                .negativeButtonText = translate("common", "decline"),
                .resolutionAction =
                    [self = Ref<ClubsHubScreenController>(this), &kept](const CountryClubsPopupModal::Result& result) {
                        if (!self || !self->userClubInfo) return;  // kicked meanwhile
                        // Everything but a clear acceptance leads to the season list, and nothing
                        // is stored, so the question comes again next time.
                        if (result.resolution != CountryClubsPopupModal::Resolution::Positive)
                            return self->gotoSeasonsState();
                        kept.set(terms, 1), kept.save();
                        self->gotoChatState();
                    },
                .bodyContainsLink = true});
}
void ClubsHubScreenController::gotoChatState() {
    if (!userClubInfo) return;
    enter(ScreenState::ChatTab, translate("guilds", "title"));
    AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", "chat"}});
    // The chat is started once and kept while the player visits other pages; cleanupAfterLeave
    // ends it, so the next club starts it anew.
    if (!clubChatView->getInitStatus()) clubChatView->init(userClubInfo);
}

void ClubsHubScreenController::gotoMembersState() {
    if (!userClubInfo) return;
    enter(ScreenState::MembersTab, translate("guilds", "title"));
    AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", "members"}});
    membersPage->show(userClubInfo);
}

// --- seasons

void ClubsHubScreenController::gotoSeasonsState() {
    if (!userClubInfo) return;
    enter(ScreenState::SeasonsTab, translate("guilds", "title"));
    seasonsPage->show(*userClubInfo);
}

// Opens a page of one season. This needs the season's rules; without them, a page that is already open stays.
void ClubsHubScreenController::gotoClubSeasons(const std::string& seasonId, ScreenState page) {
    lockedWhile("CLUB_SEASONS_LOAD", getService<GuildServiceApi>().getGuildSeasonConfigWithGuildSeasonId(seasonId))
        .then(this,
              [this, seasonId, page, from = currentScreen](const std::shared_ptr<const GuildSeasonConfig>& config) {
                  if (!userClubInfo || currentScreen != from) return;  // the player has gone elsewhere
                  const auto* season = userClubInfo->getGuildSeasonInstance(seasonId);
                  if (!season) return gotoSeasonsState();
                  // Season and rules are replaced together, so the pages never combine two
                  // seasons. seasonId is the lambda's own copy here: callers pass references into
                  // seasonShowing, which this line overwrites.
                  seasonShowing = {*season, config};
                  // Results of a stage come before the page asked for; if they open, that page is
                  // not entered.
                  if (!clubNewsPages->gotoSeasonStageResultsIfNecessary(*userClubInfo, *seasonShowing))
                      gotoSeasonPage(page);
              })
        .catchError(this, [this, from = currentScreen](const Failure& failure) {
            // Only a player who is still on the season list is told. A refresh of an open season
            // page fails silently and leaves its present content.
            if (currentScreen != from || from != ScreenState::SeasonsTab) return;
            tellFailure(failure);
            gotoSeasonsState();
        });
}

// Opens a tab of the season in seasonShowing. Without a club or season it falls back to the list,
// and without rules it goes through gotoClubSeasons. Past these checks the rules can be
// dereferenced.
void ClubsHubScreenController::gotoSeasonPage(ScreenState page) {
    using enum ScreenState;
    if (!userClubInfo || !seasonShowing) return gotoSeasonsState();
    const ClubSeasonShown& shown = *seasonShowing;
    if (!shown.config) return gotoClubSeasons(shown.season.guildSeasonId, page);  // which comes back here
    enter(page, shown.season.localizedSeasonTitle(), [this] { gotoSeasonsState(); });
    const auto stage = page == SeasonFinalsTab     ? GuildSeasonStage::FINALS
                       : page == SeasonPlayoffsTab ? GuildSeasonStage::PLAYOFFS
                                                   : GuildSeasonStage::REGULAR_SEASON;
    countdown->show(shown.config, stage);
    // Playoffs and finals share one standings page, told apart by the stage; only the summary goes
    // on to the graphs.
    if (page != SeasonDivisionTabClubs) return standingsPage->show(shown, userClubInfo->id, stage);
    seasonDivisionGraph->Setup(shown.season, *shown.config);
    seasonPointsGraph->setData(shown.season, *shown.config, userClubInfo->logo);
}

// Needs seasonShowing with its rules loaded, as neither is checked. Stages other than playoffs and
// finals, END_SEASON among them, lead to the summary.
void ClubsHubScreenController::gotoPresentStage() {
    const auto stage = seasonShowing->config->getCurrentSeasonState();
    gotoSeasonPage(stage == GuildSeasonStage::FINALS     ? ScreenState::SeasonFinalsTab
                   : stage == GuildSeasonStage::PLAYOFFS ? ScreenState::SeasonPlayoffsTab
                                                         : ScreenState::SeasonDivisionTabClubs);
}

// --- titles and boards

// Needs the season's rules, which say how many points a title takes.
void ClubsHubScreenController::gotoSeasonChallenge(const GuildInfo::GuildSeasonInstance& season) {
    lockedWhile("CLUB_CHALLENGE_LOAD",
                getService<GuildServiceApi>().getGuildSeasonConfigWithGuildSeasonId(season.guildSeasonId))
        .then(this,
              [this, season, from = currentScreen](const SeasonConfig& config) {
                  if (userClubInfo && currentScreen == from) showSeasonChallenge(season, config);
              })
        .catchError(tellFailure);
}

void ClubsHubScreenController::showSeasonChallenge(const GuildInfo::GuildSeasonInstance& season,
                                                   const SeasonConfig& config) {
    enter(ScreenState::SeasonChallenges, translate("guilds", "club-challenges"), [this] { gotoSeasonsState(); });
    // The callback holds its own share of the rules, so they are still there when a row is chosen
    // later. It reads userClubInfo only at that moment, and so uses the newest club, or does
    // nothing once the player has left.
    challengeRowsWidget->setup(
        titleUsersOf(season, config->seasonEnd), config.get(), *userClubInfo,
        [this, config, id = season.guildSeasonId](GuildSeasonTitle type, const std::string& holder) {
            if (userClubInfo) openWindow(clubChallengeLeaderboard, {type, userClubInfo, config, id, holder});
        });
}

// Needs a club and a season; show offers it only on the season summary, where gotoSeasonPage has
// checked both.
void ClubsHubScreenController::openDivisionBoard() {
    const auto& season = seasonShowing->season;
    openWindow(clubDivisionRankLeaderboard,
               {userClubInfo->id, season.guildSeasonId, season.division, seasonShowing->config,
                [this](auto& club, auto sortType, auto& seasonId) { onOpenClub(club, sortType, seasonId); }});
}
void ClubsHubScreenController::onOpenClub(const GuildSummary& club, ClubPointSortTypes sortType,
                                          const std::string& seasonId) {
    house->onOpenClub(club, sortType, seasonId);
}

}
