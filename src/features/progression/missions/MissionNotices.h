#pragma once
#include <deque>

#include "core/services/SceneBehaviourSingleton.h"
#include "features/progression/AchievementServiceApi.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/Window.h"

namespace Game {

// A task that has advanced, as its notice shows it.
struct MissionsNotificationEntry {
    std::string id;  // the group's id, "-", and the task's place in it
    UserAchievement::Item item;
    float previousProgress = 0, newProgress = 0;
};
struct MissionNoticeLoadData : NotificationLoadData {
    MissionsNotificationEntry entry;
};
inline constexpr Window<MissionNoticeLoadData> missionsNotificationModal{
    "Blueprints/Screens/Missions/MissionsNotificationModal", LayerType::Notification};

// Keeps the tasks that have advanced until it is a good moment to tell the player (MenuEntries::Notice). That is never
// on the course itself. Tasks that belong to a match or a hole wait until the player is back in the menus.
// During a battle everything waits, because the next message about who is out may come at any moment. If the game ends
// before the player was told that a task is done, the next start tells it.
class MissionNotices : public SceneBehaviourSingleton<MissionNotices> {
public:
    bool isWaiting() const { return next() != waiting.end(); }  // one that may be told where the player is
    bool suits() const;
    Promise<> showNext();  // settled when the notice has gone

    void created() override;

private:
    void take(const AchievementUserData& missions);
    void noteSeen(const std::string& id);
    std::deque<MissionsNotificationEntry>::const_iterator next() const;
    std::deque<MissionsNotificationEntry> waiting;
    std::vector<std::string> currentAchievementIds;
    std::map<std::string, int> lastProgress;  // by the entry's id
};

}
