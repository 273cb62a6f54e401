#include "features/equipment/service/CourseMasteryService.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/equipment/MasteryPinCost.h"
#include "features/equipment/service/CourseMasteryCommands.h"
#include "models/SidebandData.h"

namespace Game {

CourseMasteryService::CourseMasteryService()
    : connection(getService<ConnectionServiceApi>()),
      users(getService<UserServiceApi>()),
      gameData(getService<GameDataServiceApi>()),
      userDataUpdated([this](auto& tell) {
          if (const auto user = users.getUser()) tell({.courseMasteryUserData = user->courseMastery});
      }) {
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        if (!user || !event.sidebandData || !event.sidebandData->courseMastery) return;
        user->courseMastery = event.sidebandData->courseMastery;
        userDataUpdated.publishState();
    });
}

// --- from the server

Promise<Map<std::string, CourseMasteryInfo>> CourseMasteryService::getCourseMasteryInfo() {
    if (!courseMasteryInfoCache || courseMasteryInfoCache->isRejected())
        courseMasteryInfoCache = connection.runCommand<GetCourseMasteryInfoCommand>().then(
            this, [](const GetCourseMasteryInfoCommand::Result& result) {
                if (result.exception) throw ServiceApiException(*result.exception);
                return result.courseInfo;
            });
    return *courseMasteryInfoCache;
}

Promise<int> CourseMasteryService::claimCourseMasteryChallengePoints(const std::string& course,
                                                                     const std::string& challengeId,
                                                                     CourseMasteryTier tierCompleted) {
    using Command = ClaimCourseMasteryChallengePointsCommand;
    return connection.runCommand<Command>({course, challengeId, tierCompleted})
        .then(this, [](const Command::Result& result) { return result.pointsEarned; });
}
Promise<RewardedItem> CourseMasteryService::claimCourseMasteryTierCompletionReward(const std::string& course,
                                                                                   CourseMasteryTier tier) {
    using Command = ClaimCourseMasteryTierCompletionRewardCommand;
    return connection.runCommand<Command>({course, tier}).then(this, [](const Command::Result& result) {
        return result.reward;
    });
}

// --- how far the player is

CourseMasteryTier CourseMasteryService::getMasteryTierByPercentComplete(float percentageCompleted) const {
    const GameData data = gameData.getCachedGlobalGameData();
    return data ? masteryTierOf(data->courseMasteryPins, percentageCompleted) : CourseMasteryTier::BRONZE;
}

static const CourseMasteryProgress& playersProgress(const CourseMasteryInfo& course) {
    return player().courseMastery->progressOn(course.course);
}

Pair<int, int> CourseMasteryService::getCourseMissionCompletion(const CourseMasteryInfo& course) const {
    const auto claims = course.claimsOf(playersProgress(course));
    return {claims.tiers, claims.allTiers};
}
Pair<int, int> CourseMasteryService::getCoursePointsCompletion(const CourseMasteryInfo& course) const {
    const auto claims = course.claimsOf(playersProgress(course));
    return {claims.points, claims.allPoints};
}
bool CourseMasteryService::getTierCompleteForCourse(const CourseMasteryInfo& course, CourseMasteryTier tier) const {
    return course.isClaimed(tier, playersProgress(course));
}

// --- what the screens of pins offer as filters

std::vector<std::string> CourseMasteryService::getLocalizedPinStatFilterOptions() const {
    std::vector<std::string> options{translate("common", "all")};
    for (const char* stat : {"power", "accuracy", "top-spin", "back-spin", "draw"})
        options.push_back(translate("inventory", std::string("stat.") + stat));
    for (int option = int(StatFilterOption::Driver); option <= int(StatFilterOption::SandWedge); ++option)
        options.push_back(translate("inventory", "clubtype-" + std::string(enumText(StatFilterOption(option)))));
    return options;
}
std::vector<std::string> CourseMasteryService::getLocalizedPinPropFilterOptions() const {
    std::vector<std::string> options{translate("common", "all")};
    for (int option = int(PropFilterOption::ClubPoints); option <= int(PropFilterOption::PuttLength); ++option)
        options.push_back(translate("pins", "sort." + inLowerCase(enumText(PropFilterOption(option)))));
    return options;
}

// --- the mastery pin

CourseMasteryPin CourseMasteryService::pinOf(std::optional<CourseMasteryTier> userTier) const {
    const auto user = users.getUser();
    if (!userTier && user) userTier = user->courseMastery->masteryPinTier;
    const GameData data = gameData.getCachedGlobalGameData();
    return data && userTier ? data->courseMasteryPins.valueOr(*userTier) : CourseMasteryPin();
}
int CourseMasteryService::getMasteryPinGuildPointsBoost(std::optional<CourseMasteryTier> userTier) const {
    return pinOf(userTier).guildPointsBoostPercent;
}
int CourseMasteryService::getMasteryPinVCBoost(std::optional<CourseMasteryTier> userTier) const {
    return pinOf(userTier).virtualBoostPercent;
}

int CourseMasteryService::getTournamentPinCost(const TournamentConfigItem::DivisionConfig& division) const {
    const GameData data = gameData.getCachedGlobalGameData();
    return data ? MasteryPinCost::ofTournament(*data, division) : 0;
}
int CourseMasteryService::getBattlePinCost(int stageCount) const {
    const GameData data = gameData.getCachedGlobalGameData();
    return data ? MasteryPinCost::ofBattle(*data, stageCount) : 0;
}
int CourseMasteryService::getH2HPinCost() const {
    const GameData data = gameData.getCachedGlobalGameData();
    return data ? MasteryPinCost::ofMatch(*data) : 0;
}

void CourseMasteryService::displayMasteryPinConsumed(const MasteryPinConsumeNotificationEntry& entry) {
    pinConsumed.publish({.notificationEntry = entry});
}

void CourseMasteryServiceApi::displayMasteryPinPaid(CourseMasteryTier tier, const std::vector<RewardedItem>& paid) {
    MasteryPinConsumeNotificationEntry entry{.tier = tier};
    for (const RewardedItem& item : paid)
        entry.boostedClubPoints |= item.clubSeasonPoints > 0, entry.boostedVC |= item.virtualCoins > 0;
    if (entry.boostedClubPoints || entry.boostedVC) displayMasteryPinConsumed(entry);
}

void CourseMasteryService::setUseMasteryPinPreference(bool usingMasteryPin) {
    const auto& settings = player().clientSettings;
    if (std::exchange(settings->useMasteryPinsPreference, usingMasteryPin) == usingMasteryPin) return;
    // If this cannot be saved now, it is saved with the next change.
    users.updateClientSettings(settings).ifPossible();
    preferenceUpdated.publish({.useByDefault = usingMasteryPin});
}

// --- pictures and names

std::string CourseMasteryServiceApi::getMasteryPinPath(CourseMasteryTier division) {
    return "Images/pins/Mastery/MASTERY_PIN_" + std::string(enumText(division));
}
std::string CourseMasteryServiceApi::getMasteryPinBackgroundPath(CourseMasteryTier division) {
    return "Images/pins/Mastery/mastery_bkd_" + inLowerCase(enumText(division));
}
std::string CourseMasteryServiceApi::getLocalizedMasteryPinLevel(CourseMasteryTier pinLevel) {
    const std::string key = "mastery.tier." + inLowerCase(enumText(pinLevel));
    return translate("pins", key);
}

}
