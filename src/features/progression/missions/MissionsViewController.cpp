#include "features/progression/missions/MissionsViewController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "models/PlayerFacts.h"
#include "models/UserEvents.h"
#include "ui/localization/LocManager.h"

namespace Game {

static const ComponentClass<MissionsViewController> missionsViewClass("MissionsViewController");

void MissionsViewController::describe(Fields<MissionsViewController>& f) {
    f.inherit<UIView>();
    f("missionsList", &MissionsViewController::missionsList);
}

void MissionsViewController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    hear<UserAchievementDataUpdatedEvent>(this, [this](const UserAchievementDataUpdatedEvent& event) {
        missions = event;
        updateMissions();
    });
    hear<PinsEarnedUpdatedEvent>(this, [this](const PinsEarnedUpdatedEvent&) { updateMissions(); });
    hear<UserRewardSeasonDataUpdatedEvent>(this, [this](const UserRewardSeasonDataUpdatedEvent&) { updateMissions(); });
    askForClubPoints();
    if (auto* texts = LocManager::instance())
        texts->onLocalizationUpdated.subscribe(this, [this] { updateMissions(); });
    UIView::beginLoad(loadPromise, data, restoreState);
}

// The missions are shown without these points at first, and also while there is no connection.
void MissionsViewController::askForClubPoints() {
    auto& clubs = getService<GuildServiceApi>();
    if (!clubs.isUserInGuild()) return;
    clubs.getGuildSeasonConfigWithGuildId(player().guildUserData->activeGuild)
        .then(this,
              [this](const GuildServiceApi::SeasonConfig& config) {
                  currentGuildSeasonConfig = config;
                  updateMissions();
              })
        .ifPossible();
}

void MissionsViewController::afterLoad() {
    UIView::afterLoad();
    updateMissions();
}

void MissionsViewController::updateMissions() {
    const User& user = player();
    if (!missions.achievement) return;
    rememberSeen(*missions.achievement);
    std::optional<PinsForChest> pins;
    if (isUnlockedBySchool(QSchoolUnlock::PinBag))
        pins = {user.numberOfPinsEarned, getService<UserServiceApi>().getPinsRequired(), hasSeasonPass(user)};
    static const std::vector<AchievementConfig> none;
    missionsList->setData(missionEntries(
        *missions.achievement, missions.achievementData ? missions.achievementData->completedConfigs : none, pins,
        TimeUtil::gameTimeNow(), [this](const AchievementConfig& group) { return clubPointsOf(group); }));
}

std::optional<int> MissionsViewController::clubPointsOf(const AchievementConfig& group) const {
    if (!currentGuildSeasonConfig) return std::nullopt;
    const int trophies = player().h2hUserData->getTotalTrophies();
    return currentGuildSeasonConfig->pointsConfig.getAchievementPoints(group.kind(), trophies);
}

void MissionsViewController::rememberSeen(const AchievementUserData& seen) const {
    const User& user = player();
    if (hasSeenMissions(seen)) return;
    user.clientSettings->lastSeenActiveMissionIds = seen.activeIds();
    getService<UserServiceApi>().updateClientSettings(user.clientSettings);
}

bool hasSeenMissions(const AchievementUserData& missions) {
    return player().clientSettings->lastSeenActiveMissionIds == missions.activeIds();
}

}
