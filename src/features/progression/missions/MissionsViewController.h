#pragma once
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/missions/MissionsList.h"
#include "models/GuildSeasonConfig.h"
#include "ui/views/UIView.h"

namespace Game {

// All missions of the player, listed by group. Above them is the chest that fills with the player's pins.
class MissionsViewController final : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<MissionsViewController>& f);

private:
    void askForClubPoints();
    void updateMissions();
    void rememberSeen(const AchievementUserData& missions) const;
    std::optional<int> clubPointsOf(const AchievementConfig& group) const;
    UserAchievementDataUpdatedEvent missions;  // empty before the first event
    // None if the player is in no club.
    std::shared_ptr<const GuildSeasonConfig> currentGuildSeasonConfig;
    Ref<MissionsList> missionsList;
};

// Whether the player has looked at these groups. The ids are compared in the map's order.
bool hasSeenMissions(const AchievementUserData& missions);

}
