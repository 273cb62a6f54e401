#include "features/clubs/hub/ClubsHubScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/ShortDate.h"
#include "engine/files/Preferences.h"
#include "features/clubs/chat/ClubChatView.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/season/ClubLeaderboards.h"
#include "features/clubs/season/ClubRulesRewardsModalController.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/clubs/season/GuildRecapWidget.h"
#include "features/clubs/season/GuildSeasonResults.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "features/social/FriendWindows.h"
#include "features/store/RewardServiceApi.h"
#include "net/PeriodicPing.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ClubsHubScreenController> clubsHubClass("ClubsHubScreenController");
static const char* const chatTerms = "clubChatTerms";  // 1: the player has accepted them

void ClubsHubScreenController::describe(Fields<ClubsHubScreenController>& f) {
    using C = ClubsHubScreenController;
    f.inherit<UIView>();
    f("mainTabs", &C::mainTabs), f("seasonTabs", &C::seasonTabs), f("header", &C::header);
    f("seasonTabsRow", &C::seasonTabsRow);
    f("chatPage", &C::chatPage), f("membersPage", &C::membersPage), f("seasonsPage", &C::seasonsPage);
    f("summaryPage", &C::summaryPage), f("standingsPage", &C::standingsPage), f("challengesPage", &C::challengesPage);
    f("recapPage", &C::recapPage), f("resultsPage", &C::resultsPage), f("stagePage", &C::stagePage);
    f("continueButton", &C::continueButton), f("continueText", &C::continueText);
    f("clubName", &C::clubName), f("clubDate", &C::clubDate), f("clubMembers", &C::clubMembers);
    f("clubLogo", &C::clubLogo), f("clubChatView", &C::clubChatView), f("clubMemberList", &C::clubMemberList);
    f("memberSortDropdown", &C::memberSortDropdown), f("seasonPointsDropdown", &C::seasonPointsDropdown);
    f("noSeasonsText", &C::noSeasonsText), f("seasonsList", &C::seasonsList);
    f("headerTrophyWidget", &C::headerTrophyWidget), f("countdownType", &C::countdownType);
    f("countdown", &C::countdown), f("countdownTime", &C::countdownTime);
    f("seasonDivisionGraph", &C::seasonDivisionGraph);
    f("seasonPointsGraph", &C::seasonPointsGraph), f("advancedClubList", &C::advancedClubList);
    f("noAdvancedDataText", &C::noAdvancedDataText), f("challengeRowsWidget", &C::challengeRowsWidget);
    f("recapWidget", &C::recapWidget), f("seasonCompleteWidget", &C::seasonCompleteWidget);
    f("seasonStageCompleteWidget", &C::seasonStageCompleteWidget);
    f.method("onMainTab", &C::onMainTab), f.method("onSeasonTab", &C::onSeasonTab);
    f.method("onClubMemberDropdown", &C::onClubMemberDropdown);
    f.method("onSeasonPointsDropdown", &C::onSeasonPointsDropdown), f.method("onContinueBtn", &C::onContinueBtn);
}

void ClubsHubScreenController::setup(ClubHouseScreenController* clubHouse) {
    house = clubHouse;
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateSeasonCountdown(); });
    hear<GlobalRewardsToClaimUpdatedEvent>(this, [this](const GlobalRewardsToClaimUpdatedEvent&) {
        if (isSetUp) processGlobalRewardsToClaim().ifPossible();
    });
    hear<GuildUserRoleUpdatedEvent>(this, [this](const GuildUserRoleUpdatedEvent& event) {
        if (!event.guildInfo) return;
        userClubInfo = event.guildInfo;
        sortAndPopulateClubMembersList();
    });
}

Promise<> ClubsHubScreenController::setupWithClub(GuildInfoPointer club) {
    isSetUp = true;
    userClubInfo = std::move(club);
    if (userClubInfo) updateClubHeaderInfo();
    return processGlobalRewardsToClaim();
}

// --- choosing a page

// Closes a window of the clubs before a page opens by itself below it: the window would lead away from that page.
static void closeClubWindow() {
    static constexpr std::string_view windows[] = {clubLeadersModal,         clubDivisionRankLeaderboard,
                                                   clubChallengeLeaderboard, clubLifetimeChallengeTitles,
                                                   clubRulesRewardsModal,    clubsPopupModal,
                                                   userProfileModal};
    UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    UIView* shown = popups ? popups->getCurrentView() : nullptr;
    if (shown && std::ranges::count(windows, shown->path)) popups->unloadAndHideView(shown).ifPossible();
}

static void openRewards() { openWindow(clubRulesRewardsModal, {1}); }

void ClubsHubScreenController::enter(ScreenState state, std::string newTitle, std::function<void()> back) {
    if (hidesMenu(state)) closeClubWindow();
    currentScreen = state;
    title = std::move(newTitle), backAction = std::move(back);
    show();
}

void ClubsHubScreenController::show() {
    using enum ScreenState;
    node().setActive(!screenHidden);
    if (screenHidden) return;
    const ScreenState state = currentScreen;
    const bool isSeason = state >= SeasonDivisionTabClubs && state <= SeasonFinalsTab;
    mainTabs->node().setActive(state <= SeasonsTab), seasonTabsRow->setActive(isSeason);
    if (state <= SeasonsTab) mainTabs->select(int(state));
    if (isSeason) seasonTabs->select(int(state) - int(SeasonDivisionTabClubs));
    header->setActive(state == MembersTab || state == SeasonsTab);
    chatPage->setActive(state == ChatTab), membersPage->setActive(state == MembersTab);
    seasonsPage->setActive(state == SeasonsTab), summaryPage->setActive(state == SeasonDivisionTabClubs);
    standingsPage->setActive(state == SeasonPlayoffsTab || state == SeasonFinalsTab);
    challengesPage->setActive(state == SeasonChallenges), recapPage->setActive(state == Recap);
    resultsPage->setActive(state == SeasonResultsTrophy || state == SeasonResultsNoTrophy);
    stagePage->setActive(state == SeasonStageResults), continueButton->setActive(hidesMenu(state));
    countdown->setActive(isSeason);

    house->clubsScreenBackAction = backAction;
    house->setMenuTitle(title);
    house->toggleHudAndMenu(!hidesMenu(state));
    house->setShowFooter(state <= SeasonDivisionTabClubs);
    const bool isSummary = state == SeasonDivisionTabClubs;
    house->setLeaderboardButtonAction(isSummary ? [this] { openDivisionBoard(); } : std::function<void()>());
    house->setRulesButtonAction(isSummary ? openRewards : std::function<void()>());
    house->rememberHub(int(state), seasonInstanceShowing);
}
void ClubsHubScreenController::showScreen() { screenHidden = false, show(); }
void ClubsHubScreenController::hideScreen() { screenHidden = true, show(); }

void ClubsHubScreenController::returnToScreen(std::optional<ScreenState> state) {
    if (!userClubInfo) return house->gotoWelcomeScreen();
    switch (state.value_or(std::exchange(initialScreenState, ScreenState::SeasonsTab))) {
        case ScreenState::ChatTab: return onChatTabBtn();
        case ScreenState::MembersTab: return gotoMembersState();
        case ScreenState::SeasonDivisionTabClubs:
            return seasonInstanceShowing
                       ? gotoClubSeasons(seasonInstanceShowing->guildSeasonId, ScreenState::SeasonDivisionTabClubs)
                       : gotoSeasonsState();
        case ScreenState::SeasonPlayoffsTab: return gotoStandings(ScreenState::SeasonPlayoffsTab);
        case ScreenState::SeasonFinalsTab: return gotoStandings(ScreenState::SeasonFinalsTab);
        default: return gotoSeasonsState();
    }
}

void ClubsHubScreenController::onMainTab(int tab) {
    tab == 0 ? onChatTabBtn() : tab == 1 ? gotoMembersState() : gotoSeasonsState();
}
void ClubsHubScreenController::onSeasonTab(int tab) {
    tab == 0 ? gotoSeasonSummaryTab()
             : gotoStandings(tab == 1 ? ScreenState::SeasonPlayoffsTab : ScreenState::SeasonFinalsTab);
}

void ClubsHubScreenController::onGuildInfoUpdated(GuildInfoPointer club) {
    userClubInfo = std::move(club);
    updateClubHeaderInfo();
    if (clubChatView->getInitStatus()) clubChatView->setGuildInfo(userClubInfo);
    getService<GuildServiceApi>().saveGuildSnapshot(userClubInfo.get());
    const auto* shown =
        seasonInstanceShowing ? userClubInfo->getGuildSeasonInstance(seasonInstanceShowing->guildSeasonId) : nullptr;
    if (shown) seasonInstanceShowing = *shown;
    switch (currentScreen) {
        case ScreenState::MembersTab: return sortAndPopulateClubMembersList();
        case ScreenState::SeasonsTab: return showSeasonRows();
        case ScreenState::SeasonDivisionTabClubs:
            if (shown) gotoClubSeasons(shown->guildSeasonId, currentScreen);
            return;
        case ScreenState::SeasonPlayoffsTab:
        case ScreenState::SeasonFinalsTab:
            if (shown && !gotoSeasonStageResultsIfNecessary()) updateAdvancedClubsList();
            return;
        default: return;
    }
}

void ClubsHubScreenController::cleanupAfterLeave() {
    clubChatView->unInit();
    userClubInfo = nullptr;
    seasonInstanceShowing.reset(), seasonConfigShowing = nullptr;
    clubSeasonDataList.clear();
    openSeasonId.reset();
    seasonsList->setData({});
    headerTrophyWidget->setupWithTrophies({});
    initialScreenState = ScreenState::SeasonsTab;
    if (!isShowingRewards) currentScreen = ScreenState::SeasonsTab;
}

void ClubsHubScreenController::updateClubHeaderInfo() {
    const GuildInfo& club = *userClubInfo;
    clubName->setText(club.name);
    clubLogo->setImageUrl(club.logo).ifPossible();
    clubDate->setText(translate("guilds", "est") + " " + shortDate(club.createdTime));
    clubMembers->setText(std::to_string(club.members.size()) + "/" +
                         std::to_string(getService<GuildServiceApi>().getGuildMaxMembers()));
}

// --- chat

void ClubsHubScreenController::onChatTabBtn() {
    auto& kept = world().part<Preferences>();
    if (kept.number(chatTerms) == 1) return gotoChatState();
    openWindow(clubsPopupModal,
               {.titleText = translate("guilds", "chat-disclaimer-title"),
                .bodyText = translate("guilds", "chat-disclaimer-body"),
                .positiveButtonText = translate("common", "accept"),
                .negativeButtonText = translate("common", "decline"),
                .resolutionAction =
                    [self = Ref<ClubsHubScreenController>(this), &kept](const CountryClubsPopupModal::Result& result) {
                        if (!self || !self->userClubInfo) return;  // kicked meanwhile
                        if (result.resolution != CountryClubsPopupModal::Resolution::Positive)
                            return self->gotoSeasonsState();
                        kept.set(chatTerms, 1), kept.save();
                        self->gotoChatState();
                    },
                .bodyContainsLink = true});
}
void ClubsHubScreenController::gotoChatState() {
    if (!userClubInfo) return;
    enter(ScreenState::ChatTab, translate("guilds", "title"));
    AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", "chat"}});
    if (!clubChatView->getInitStatus()) clubChatView->init(userClubInfo);
}

// --- members

void ClubsHubScreenController::gotoMembersState() {
    if (!userClubInfo) return;
    std::vector<std::string> sorts;
    for (const char* sort : {"currentseason", "alltime", "playoffs", "finals"})
        sorts.push_back(translate("guilds", std::string("member-sort-") + sort));
    memberSortDropdown->setOptions(sorts, int(memberSortBy));
    enter(ScreenState::MembersTab, translate("guilds", "title"));
    AnalyticsUtils::post("enter-menu", {{"MENU", "GUILD"}, {"WHAT", "members"}});
    sortAndPopulateClubMembersList();
}
void ClubsHubScreenController::onClubMemberDropdown(int value) {
    memberSortBy = MemberSortBy(value);
    sortAndPopulateClubMembersList();
}

void ClubsHubScreenController::sortAndPopulateClubMembersList() {
    if (!userClubInfo) return;
    const GuildInfo& club = *userClubInfo;
    const bool isAllTime = memberSortBy == MemberSortBy::allTime;
    const auto stage = memberSortBy == MemberSortBy::playoffs ? std::optional(GuildSeasonStage::PLAYOFFS)
                       : memberSortBy == MemberSortBy::finals ? std::optional(GuildSeasonStage::FINALS)
                                                              : std::nullopt;
    auto rows = rowsOfClub(
        club,
        [&](const std::string& userId) {
            return isAllTime ? club.getAllSeasonPointsForUser(userId)
                             : club.getActiveSeasonPointsForUser(userId, stage);
        },
        !isAllTime, [this](auto& counts) { house->openTitlesPreview(counts); });
    if (memberSortBy == MemberSortBy::currentSeason && club.activeSeason) {
        std::vector<PlacesBefore::Place> places;
        for (auto& row : rows) places.push_back({row->memberInfo.userId, row->rank, row->rankMovement});
        placesBefore.mark("members", club.id + "." + club.activeSeason->guildSeasonId, places);
    }
    const auto* own = club.findMember(getService<UserServiceApi>().getUserId().value_or(""));
    for (auto& row : rows)
        row->canChangeRole =
            own && !row->isLocalPlayer && !row->isFormerMember && own->mayGive(GuildRole::MEMBER, row->memberInfo);
    const int most = getService<GuildServiceApi>().getGuildMaxMembers();
    const bool hasStageEnded = club.activeSeason && club.activeSeason->stagesProcessedThrough;
    if (!isAllTime && hasStageEnded && int(rows.size()) > most)
        rows.insert(rows.begin() + most, std::make_shared<ClubMemberItemData>(translate(
                                             "guilds", "member-top-divider", {{"val", std::to_string(most)}})));
    clubMemberList->setData(std::move(rows));
}

}
