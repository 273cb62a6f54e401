#include "features/social/profile/UserProfileModalController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/interface/Canvas.h"
#include "features/clubs/ClubsDivision.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/MasteryWindows.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/ReportUser.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "play/modes/GameModeManager.h"
#include "ui/localization/LocManager.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {
const ComponentClass<UserProfileModalController> userProfileClass("UserProfileModalController");
const ViewExample userProfileExample(userProfileModal);
}

void UserProfileModalController::describe(Fields<UserProfileModalController>& f) {
    using C = UserProfileModalController;
    f.inherit<UIScreen>();
    f("tabGroup", &C::tabGroup), f("scrollRect", &C::scrollRect), f("playerInfoWidget", &C::playerInfoWidget);
    f("generalInfoWidget", &C::generalInfoWidget), f("battleInfoWidget", &C::battleInfoWidget);
    f("gameplayStatsWidget", &C::gameplayStatsWidget), f("memberRoleWidget", &C::memberRoleWidget);
    f("guildGraphWidget", &C::guildGraphWidget), f("crestalCup", &C::crestalCup);
    f("changeNameButton", &C::changeNameButton), f("optionsButton", &C::optionsButton);
    f("guildMemberButton", &C::guildMemberButton), f("guildInviteButton", &C::guildInviteButton);
    f("guildAwards", &C::guildAwards), f("guildAwardsLabel", &C::guildAwardsLabel), f("ballsField", &C::ballsField);
    f("newBallCollectionBadge", &C::newBallCollectionBadge);
    f("newCountryClubsBadge", &C::newCountryClubsBadge), f("newCourseMasteryBadge", &C::newCourseMasteryBadge);
    f("courseMasteryGrowlBadge", &C::courseMasteryGrowlBadge);
    f("courseMasteryCompletePercentLabel", &C::courseMasteryCompletePercentLabel);
    f("courseMasteryDivisionLabel", &C::courseMasteryDivisionLabel);
    f("courseMasteryDivisionImage", &C::courseMasteryDivisionImage), f("masteryProgressBar", &C::masteryProgressBar);
    f("profileBadges", &C::profileBadges), f("profileTournaments", &C::profileTournaments);
    f("ballCollectionPositionObject", &C::ballCollectionPositionObject);
    f("trophyRoomsPositionObject", &C::trophyRoomsPositionObject), f("badgesPositionObject", &C::badgesPositionObject);
    f("tournamentsPositionObject", &C::tournamentsPositionObject);
    f("generalStatsPositionObject", &C::generalStatsPositionObject);
    f("battleRoyalePositionObject", &C::battleRoyalePositionObject);
    f("onTheCoursePositionObject", &C::onTheCoursePositionObject);
    f.event("onClubTab", &C::onClubTab), f.event("onPlayerTab", &C::onPlayerTab);
    f.event("onMemberRoleTab", &C::onMemberRoleTab), f.event("onDefaultTab", &C::onDefaultTab);
    f.method("onTab", &C::onTab), f.method("onChangeNamePress", &C::onChangeNamePress);
    f.method("handleReportUser", &C::handleReportUser);
    f.method("openBallCollectionScreen", &C::openBallCollectionScreen);
    f.method("openCourseMasteryScreen", &C::openCourseMasteryScreen);
    f.method("openClubsHubScreenController", &C::openClubsHubScreenController);
    f.method("handlePreviousGuildRecord", &C::handlePreviousGuildRecord);
    f.method("handleNextGuildRecord", &C::handleNextGuildRecord);
    f.method("handleMemberRole", &C::handleMemberRole), f.method("leaveMemberRole", &C::leaveMemberRole);
    f.method("handleAcceptMemberRole", &C::handleAcceptMemberRole);
    f.method("handleSendGuildInvite", &C::handleSendGuildInvite);
}

// --- opening and closing

void UserProfileModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    auto& users = getService<UserServiceApi>();
    const std::string ownId = users.getUserId().value_or("");
    const auto* given = data.as<UserProfileLoadData>();
    loadData = given ? *given : UserProfileLoadData{.userId = ownId, .launchedFromMainMenu = true};
    if (loadData.userId.empty()) return loadPromise.reject(NonFatalException("No user for the user profile."));
    isLocalUser = loadData.userId == ownId;
    if (isLocalUser) users.invalidateUserSummaryCache(ownId);  // to show what was just won
    clubs.begin(loadData.userId, ownId);
    addLoadDependency(users.getUserSummary(loadData.userId).then(this, [this](const UserSummary& summary) {
        userSummary = summary;
        return clubs.load(summary.guildId);
    }));
    addLoadDependency(UserInfoManager::instance()
                          ->getSocialUserInfoData(loadData.userId)
                          .then(this, [this](const SocialUserInfo& info) { socialUserInfo = info; }));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void UserProfileModalController::afterLoad() {
    UIScreen::afterLoad();
    fill();
    if (loadData.startingSection == UserProfileLoadData::Section::NONE && !seasonSummaries.empty())
        showPage(Page::Club);
    else
        showTabs();
    setStartingSection();
    hear<CurrentUserSocialInfoUpdatedEvent>(this, [this](const CurrentUserSocialInfoUpdatedEvent& event) {
        if (!isLocalUser || !event.socialUserInfo) return;
        socialUserInfo = *event.socialUserInfo;
        fillHead();
    });
    hear<UserGuildUpdatedEvent>(this, [this](const UserGuildUpdatedEvent&) { handleUpdatedUserGuildData(); });
    LocManager::instance()->onLocalizationUpdated.subscribe(this, [this] { fill(); });
    noteVisit(&GlobalSettings::hasViewedUserProfile);
    if (auto* analyticsService = AnalyticsUtils::getAnalyticsService())
        analyticsService->postUserProfileUpdate(getService<UserServiceApi>().getUser());
}

void UserProfileModalController::closed() {
    if (loadData.closePromise) loadData.closePromise->resolveIfPending();
}

// --- what is on it

void UserProfileModalController::fill() {
    fillHead(), fillFigures(), fillClub(), fillCollections();
    profileBadges->show(userSummary), profileTournaments->show(userSummary);
    crestalCup->setData(userSummary, socialUserInfo.name, isLocalUser);
    showNewContent();
    updateActionButtons();
}

void UserProfileModalController::fillHead() {
    const GuildInfo* club = clubs.targetPlayerGuildInfo();
    playerInfoWidget->SetData(socialUserInfo, userSummary, club ? club->name : "", divisionNameOf(userSummary.division),
                              userSummary.division);
}

void UserProfileModalController::fillFigures() {
    const UserSummary& summary = userSummary;
    const float winsPercent =
        summary.h2hGamePlayed ? float(summary.h2hGamesWon) * 100 / float(summary.h2hGamePlayed) : 0;
    generalInfoWidget->SetData(summary.globalProgress ? summary.globalProgress->virtualCoins : 0, summary.coinsWon,
                               summary.h2hGamesWon, winsPercent);
    battleInfoWidget->SetData(summary.battleWins, summary.battleFinalRoundsReached);
    gameplayStatsWidget->SetData(summary.longestDrive, summary.longestPutt, summary.holesInOne, summary.albatrosses,
                                 summary.birdies, summary.eagles);
}

void UserProfileModalController::fillClub() {
    seasonSummaries = clubs.seasons();
    currentSeasonIndex = std::max(0, int(seasonSummaries.size()) - 1);
    showGuildRecord(0);
    guildGraphWidget->showArrowButtons(seasonSummaries.size() > 1);
    memberRoleWidget->SetData(socialUserInfo.name, clubs.targetPlayerGuildMember(), clubs.localPlayerGuildMember());

    int trophies = 0, titles = 0;
    hasClubAwards = false;
    if (userSummary.userGuildSummary)
        for (auto& season : userSummary.userGuildSummary->seasonRecords) {
            if (season.stagesProcessedThrough < GuildSeasonStage::FINALS) continue;
            const bool isPlaced = season.playoffsDivision > GuildSeasonDivision::TIN && season.completedSeasonWithGuild;
            trophies += season.isInTrophyRanks();
            titles += int(season.titles.size());
            hasClubAwards |= isPlaced || !season.titles.empty();  // a banner, too
        }
    guildAwardsLabel->setText(translate("guilds", "profile.club-awards-value",
                                        {{"trophy", std::to_string(trophies)}, {"title", std::to_string(titles)}}));
    guildAwards->setInteractable(!seasonSummaries.empty() && !GameModeManager::getCurrentGameMode());
}

void UserProfileModalController::showGuildRecord(int step) {
    if (seasonSummaries.empty()) return;
    const int seasons = int(seasonSummaries.size());
    currentSeasonIndex = (currentSeasonIndex + step + seasons) % seasons;
    const auto& season = seasonSummaries[std::size_t(currentSeasonIndex)];
    guildGraphWidget->SetData(season.SeasonTitle, season.PointsH2H, season.PointsTournaments, season.PointsBattle,
                              season.PointsMission, season.specialization);
    if (step) UISounds::playSfx("click");
}

void UserProfileModalController::fillCollections() {
    const auto released = getService<InventoryServiceApi>().getReleasedBallProgressionItemList().size();
    ballsField->setText(
        translate("common", "of",
                  {{"current", std::to_string(collectedBalls(userSummary))}, {"total", std::to_string(released)}}));

    auto show = [this](int perCent, CourseMasteryTier tier) {
        courseMasteryCompletePercentLabel->setText(inPercent(std::to_string(perCent)));
        courseMasteryDivisionLabel->setText(CourseMasteryServiceApi::getLocalizedMasteryPinLevel(tier));
        showMasteryRing(*courseMasteryDivisionImage, *masteryProgressBar, tier, perCent);
    };
    const User& user = player();
    if (isLocalUser)
        show(user.courseMastery->percentageCompleted, user.courseMastery->masteryPinTier);
    else if (const auto& mastery = userSummary.userCourseMasterySummary)
        show(mastery->percentageCompleted, mastery->masteryPinTier);
}

// Marks what is new to the player. These marks are the player's own, on every profile.
void UserProfileModalController::showNewContent() {
    const User& user = player();
    const GlobalSettings seen = *user.clientSettings;
    const auto division = divisionForClubs();
    newBallCollectionBadge->setActive(!seen.hasViewedBallCollection &&
                                      isUnlockedBySchool(QSchoolUnlock::BallCollection));
    newCountryClubsBadge->setActive(hasClubAwards && !seen.hasViewedCountryClubs &&
                                    isUnlockedBySchool(QSchoolUnlock::CountryClubs) && division &&
                                    user.leagueUserData->maxDivisionIdReached >= *division);
    const bool canClaim = user.courseMastery->getClaimableItems() > 0;
    const bool isMasteryOpen = isUnlockedBySchool(QSchoolUnlock::CourseMastery);
    const bool isMasteryNew = !seen.hasViewedCourseMastery && isMasteryOpen;
    newCourseMasteryBadge->setActive(isMasteryNew && !(isLocalUser && canClaim));
    courseMasteryGrowlBadge->setActive(isLocalUser && canClaim && isMasteryOpen);
}

void UserProfileModalController::updateActionButtons() {
    const bool isBot = loadData.userId.find(UserInfoManager::BotPrefix) != std::string::npos;
    changeNameButton->setActive(isLocalUser && loadData.launchedFromMainMenu);
    optionsButton->setActive(!isLocalUser && !isBot);
    guildMemberButton->setActive(!isLocalUser && clubs.canEditMember());
    guildInviteButton->setActive(!isLocalUser && !isBot && clubs.canInvite());
}

// --- where it opens

void UserProfileModalController::setStartingSection() {
    using enum UserProfileLoadData::Section;
    switch (loadData.startingSection) {
        case BALL_COLLECTION: return scrollTo(ballCollectionPositionObject);
        case TROPHY_ROOMS: return scrollTo(trophyRoomsPositionObject);
        case BADGES: return scrollTo(badgesPositionObject);
        case TOURNAMENTS: return scrollTo(tournamentsPositionObject);
        case GENERAL_STATS: return scrollTo(generalStatsPositionObject);
        case BATTLE_ROYALE: return scrollTo(battleRoyalePositionObject);
        case ON_THE_COURSE: return scrollTo(onTheCoursePositionObject);
        case EDIT_GUILD_ROLE: return handleMemberRole();
        case NONE: return;
    }
}

void UserProfileModalController::scrollTo(const Ref<Element>& section) {
    section->layOutNow();
    const Element& content = *scrollRect->content;
    const float below = content.worldRect().max.y - section->worldRect().max.y;
    scrollRect->scrollTo({content.anchoredPosition().x, below}, 0s).ifPossible();
}

void UserProfileModalController::showPage(Page page) {
    switch (page) {
        case Page::OnlyPlayer: onDefaultTab(); break;
        case Page::Club: onClubTab(); break;
        case Page::Player: onPlayerTab(); break;
        case Page::MemberRole: onMemberRoleTab(); break;
    }
    if (page == Page::Club || page == Page::Player) tabGroup->select(page == Page::Club ? 0 : 1);
}

// --- where it leads

void UserProfileModalController::onChangeNamePress() {
    AnalyticsUtils::post("enter-menu", {{"MENU", "settings"}});
    openWindow(settingsScreen);
}

void UserProfileModalController::handleReportUser() { openWindow(reportUserModal, {.flaggedUserId = loadData.userId}); }

void UserProfileModalController::openBallCollectionScreen() {
    if (passesSchool(QSchoolUnlock::BallCollection)) openWindow(ballCollectionScreen, {userSummary, socialUserInfo});
}

void UserProfileModalController::openCourseMasteryScreen() {
    if (passesSchool(QSchoolUnlock::CourseMastery))
        openWindow(courseMasteryScreen,
                   {userSummary, socialUserInfo, loadData.userId, userSummary.userCourseMasterySummary});
}

}
