#pragma once
#include <deque>

#include "core/services/SceneBehaviourSingleton.h"
#include "features/progression/AchievementServiceApi.h"
#include "ui/modals/NotificationController.h"

namespace Game {

// A task that has advanced, as its notice shows it.
struct MissionsNotificationEntry {
    std::string id;  // the group's, "-", and the task's place
    UserAchievement::Item item;
    float previousProgress = 0, newProgress = 0;
};
struct MissionNoticeLoadData : NotificationLoadData {
    MissionsNotificationEntry entry;
};

// Keeps which tasks have advanced until it is a good moment to tell the player (MenuEntries::Notice): never between a
// swing and the next aim. What belongs to a match or a hole waits until he is back in the menus, and in a battle
// everything: there the next word about who is out may come at any moment.
class MissionNotices : public SceneBehaviourSingleton<MissionNotices> {
public:
    bool isWaiting() const { return !waiting.empty(); }
    bool suits() const;
    Promise<> showNext();  // settled when it has gone

    void created() override;

private:
    void take(const AchievementUserData& missions);
    std::deque<MissionsNotificationEntry>::const_iterator next() const;
    std::deque<MissionsNotificationEntry> waiting;
    std::vector<std::string> currentAchievementIds;
    std::map<std::string, int> lastProgress;  // by the entry's id
};

}
