#include "features/battles/results/EventResultsScreenController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/clubs/BattleBonus.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/store/StoreUIUtil.h"
#include "models/User.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<EventResultsScreenController> eventResultsClass("EventResultsScreenController");

void EventResultsScreenController::describe(Fields<EventResultsScreenController>& f) {
    using S = EventResultsScreenController;
    f.inherit<UIScreen>();
    f.optional("showPlayerResults", &S::showPlayerResults), f.optional("showClubResults", &S::showClubResults);
    f("playerPart", &S::playerPart), f("eventWinnerRect", &S::eventWinnerRect);
    f("eliminatedTextRect", &S::eliminatedTextRect), f("bagContainer", &S::bagContainer);
    f("rays", &S::rays), f("clubPart", &S::clubPart), f("winningClub", &S::winningClub), f("userClub", &S::userClub);
    f("placeField", &S::placeField), f("rewardField", &S::rewardField), f("winnerField", &S::winnerField);
    f("continueLabel", &S::continueLabel), f("winnerProfile", &S::winnerProfile), f("bagImage", &S::bagImage);
    f("winningClubName", &S::winningClubName), f("clubPlaceField", &S::clubPlaceField);
    f("clubRewardField", &S::clubRewardField), f("winningClubLogo", &S::winningClubLogo);
    f("userClubLogo", &S::userClubLogo);
}

void EventResultsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                             const ViewData& restoreState) {
    if (const auto* given = data.as<EventResultsLoadData>()) loadData = *given;
    playerPart->setActive(showPlayerResults);
    clubPart->setActive(false);
    if (showPlayerResults) showPlayer();
    if (showClubResults) addLoadDependency(askForClubs().ifPossible());
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// --- the player

static std::string placeText(int rank) {
    return translate("battle", "event-results-placed", {{"rank", toOrdinal(rank, NumberFormat::Thousands)}});
}

void EventResultsScreenController::showPlayer() {
    const auto& rank = loadData.usersRank;
    placeField->setText(rank ? placeText(*rank) : translate("battle", "event-results-not-placed"));
    eventWinnerRect->setActive(false);
    eliminatedTextRect->setActive(!loadData.isLastStage);
    const bool hasWon = loadData.bagTypeToClaim || loadData.coinsToClaim > 0;
    rays->setActive(hasWon);
    continueLabel->setText(translate("common", hasWon ? "button-collect-rewards" : "button-continue"));
    showReward();
    if (loadData.isLastStage && !loadData.winnerUserId.empty()) askForWinner();
}

void EventResultsScreenController::showReward() {
    const auto& bag = loadData.bagTypeToClaim;
    bagContainer->setActive(bag.has_value());
    if (bag) bagImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(*bag)).ifPossible();
    rewardField->setText(rewardText(), Marks::Read);
}

// What the player has won; else how close they have come.
std::string EventResultsScreenController::rewardText() const {
    const auto won = [](const std::string& what) {
        return translate("battle", "event-results-reward", {{"bag", what}});
    };
    if (const auto& bag = loadData.bagTypeToClaim) return won(BagTypeUtil::getBagTypeDisplayName(*bag));
    if (loadData.coinsToClaim > 0)
        return won(StoreUIUtil::getPriceText({float(loadData.coinsToClaim), CurrencyType::Virtual}));
    if (!loadData.bestShot) return translate("battle", "event-results-no-reward");
    return translate("battle", "event-results-best-shot",
                     {{"distance", GolfTextUtil::getPuttingFormattedDistance(*loadData.bestShot, false)}});
}

void EventResultsScreenController::askForWinner() {
    if (loadData.winnerUserId == getService<UserServiceApi>().getUserId()) return;  // the player's place says so
    if (auto* players = UserInfoManager::instance())
        players->getSocialUserInfoData(loadData.winnerUserId)
            .then(this,
                  [this](const SocialUserInfo& winner) {
                      eventWinnerRect->setActive(true);
                      winnerField->setText(translate("battle", "event-results-winner", {{"name", winner.name}}));
                      winnerProfile->setUserAndImage(winner).ifPossible();
                  })
            .ifPossible();
}

void EventResultsScreenController::beginShow() {
    UIScreen::beginShow();
    if (showPlayerResults && loadData.bagTypeToClaim)
        UISounds::playSfx(loadData.usersRank == 1 ? "Golf_UI_Royale_WinnerScreen" : "Golf_UI_Royale_CollectRewards");
    if (showClubResults && loadData.triggerClubSfx) UISounds::playSfx("Golf_PG_Royale_WinnerFX");
}

// --- clubs. Whatever is missing of them is left out.

Promise<> EventResultsScreenController::askForClubs() {
    auto& service = getService<BattleServiceApi>();
    return service.getBattleInfo(loadData.battleId).then(this, [this, &service](const BattleInfoPointer& battle) {
        if (!battle->config || !battle->config->guildBonusEnabled || battle->state <= BattleState::ACTIVE)
            return Promise<>::resolved();
        if (loadData.battleGuildLeaderboard) return showClubs(*loadData.battleGuildLeaderboard);
        return service.getGuildLeaderboard(loadData.battleId, loadData.stageCount - 1)
            .then(this, [this](const BattleGuildLeaderboardResult& clubs) { return showClubs(clubs); });
    });
}

Promise<> EventResultsScreenController::showClubs(const BattleGuildLeaderboardResult& clubs) {
    auto& guilds = getService<GuildServiceApi>();
    std::vector<Promise<>> all;
    winningClub->setActive(!clubs.topEntries.empty());
    if (!clubs.topEntries.empty())
        all.push_back(
            guilds.getGuildSummary(clubs.topEntries.front().guildId).then(this, [this](const GuildSummary& club) {
                winningClubName->setText(club.name);
                winningClubLogo->setImageUrl(club.logo).ifPossible();
            }));
    const std::string own = player().guildUserData->activeGuild;
    const auto found = std::ranges::find(clubs.userLocalEntries, own, &BattleGuildLeaderboardEntry::guildId);
    const bool isRanked = !own.empty() && found != clubs.userLocalEntries.end();
    userClub->setActive(isRanked);
    if (isRanked) {
        all.push_back(guilds.getGuildSummary(own).then(
            this, [this](const GuildSummary& club) { userClubLogo->setImageUrl(club.logo).ifPossible(); }));
        if (loadData.activeGuildSeasonPointsConfig)
            showOwnClub(*found, loadData.activeGuildSeasonPointsConfig);
        else
            all.push_back(guilds.getGuildSeasonConfigWithGuildId(own).then(
                this, [this, club = *found](const GuildServiceApi::SeasonConfig& season) {
                    showOwnClub(club, season->pointsConfig);
                }));
    }
    clubPart->setActive(!all.empty());
    return allOf(all);
}

void EventResultsScreenController::showOwnClub(const BattleGuildLeaderboardEntry& club,
                                               const std::optional<GuildSeasonConfig::PointsConfig>& points) {
    clubPlaceField->setText(placeText(club.rank));
    const int perMember = points ? battleBonusOf(*points, club.rank) : 0;
    clubRewardField->setText(
        translate("battle", "event-results-club-reward",
                  {{"memCount", std::to_string(club.participatingMemberCount)},
                   {"perMem", std::to_string(perMember)},
                   {"total", toText(club.participatingMemberCount * perMember, NumberFormat::Thousands)}}));
}

// --- the end

Promise<> EventResultsScreenController::onBackButton() {
    dismiss();
    return Promise<>::resolved();
}
void EventResultsScreenController::closed() {
    if (loadData.dismissPromise) loadData.dismissPromise->resolveIfPending();
}

}
