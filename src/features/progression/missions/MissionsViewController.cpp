/*
 * Fills the list of missions and keeps it current. Events, a change of language and the arrival of
 * the club's points all lead to updateMissions, which rebuilds the whole list from the last
 * achievement event, the player's data and the club's config. Before the first achievement event
 * that method draws nothing, so the other sources may report in any order.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/missions/MissionsList.h"
#include "models/GuildSeasonConfig.h"
#include "models/PlayerFacts.h"
#include "models/UserEvents.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

// All missions of the player, listed by group. Above them is the chest that fills with the player's pins.
class MissionsViewController final : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        hear<UserAchievementDataUpdatedEvent>(this, [this](const UserAchievementDataUpdatedEvent& event) {
            // The whole event is kept, because the list needs the configs of completed groups as
            // well as the achievement itself.
            missions = event;
            updateMissions();
        });
        hear<PinsEarnedUpdatedEvent>(this, [this](const PinsEarnedUpdatedEvent&) { updateMissions(); });
        // Nothing of this event is stored. The list is redrawn because the chest takes into
        // account whether the player has the season pass.
        hear<UserRewardSeasonDataUpdatedEvent>(this,
                                               [this](const UserRewardSeasonDataUpdatedEvent&) { updateMissions(); });
        askForClubPoints();
        if (auto* texts = LocManager::instance())
            texts->onLocalizationUpdated.subscribe(this, [this] { updateMissions(); });
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIView::afterLoad();
        updateMissions();
    }

    static void describe(Fields<MissionsViewController>& f) {
        f.inherit<UIView>();
        f("missionsList", &MissionsViewController::missionsList);
    }

private:
    // The missions are shown without these points at first, and also while there is no connection.
    void askForClubPoints() {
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

    void updateMissions() {
        const User& user = player();
        if (!missions.achievement) return;
        // Drawing the list counts as seeing it, so this happens on every redraw.
        rememberSeen(*missions.achievement);
        // Stays empty until the chest is unlocked, which differs from a chest with zero pins.
        std::optional<PinsForChest> pins;
        if (isUnlockedBySchool(QSchoolUnlock::PinBag))
            pins = {user.numberOfPinsEarned, getService<UserServiceApi>().getPinsRequired(), hasSeasonPass(user)};
        // An empty list that outlives the call, for an event without achievementData.
        static const std::vector<AchievementConfig> none;
        missionsList->setData(missionEntries(
            *missions.achievement, missions.achievementData ? missions.achievementData->completedConfigs : none, pins,
            TimeUtil::gameTimeNow(), [this](const AchievementConfig& group) { return clubPointsOf(group); }));
    }

    std::optional<int> clubPointsOf(const AchievementConfig& group) const {
        // No value means that the club's points are not known or do not apply, which is not the
        // same as zero points.
        if (!currentGuildSeasonConfig) return std::nullopt;
        const int trophies = player().h2hUserData->getTotalTrophies();
        return currentGuildSeasonConfig->pointsConfig.getAchievementPoints(group.kind(), trophies);
    }

    void rememberSeen(const AchievementUserData& seen) const {
        const auto& settings = player().clientSettings;
        // exchange stores the new ids and returns the old ones, so the settings are passed on only
        // after a change. With a, b stored and a, b, c active, the first redraw updates them and
        // the next finds them equal. The order of the ids counts too. The widget compares with
        // this same list to decide whether missions are new.
        if (std::exchange(settings->lastSeenActiveMissionIds, seen.activeIds()) != seen.activeIds())
            getService<UserServiceApi>().updateClientSettings(settings);
    }

    UserAchievementDataUpdatedEvent missions;  // empty before the first event
    // None if the player is in no club.
    std::shared_ptr<const GuildSeasonConfig> currentGuildSeasonConfig;
    Ref<MissionsList> missionsList;
};
const ComponentClass<MissionsViewController> missionsViewClass("MissionsViewController");

}

}
