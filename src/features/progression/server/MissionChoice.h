#pragma once
#include <set>

#include "engine/random/Random.h"
#include "features/progression/AchievementUserData.h"
#include "models/GameDataRecords.h"

// Which tasks a player gets, when a group begins for him.
namespace Game {

// A task as designers write it in content/events/tasks.json.
struct MissionTask {
    enum class Kind { Match, Other, Small };
    std::string action, actionStrParam;
    AchievementActionType actionType{};
    Kind kind{};
    std::string leadsTo;                 // in the game
    std::optional<QSchoolUnlock> needs;  // that the school has opened it
    int perDay = 0;                      // how much of it a day has; 0: as much as he likes
    std::vector<int> amounts;            // by tour, the last one for all that follow; 0: not on this tour
    static void describe(Fields<MissionTask>& f);
};

// A group, as an entry of content/events/missions.json has it.
struct MissionGroup {
    struct Place {
        MissionTask::Kind kind{};
        float fees = 0;  // in coins: so many times the entry fee of his tour
        RewardInstance reward;
        static void describe(Fields<Place>& f);
    };
    bool opensOneByOne = false;  // a task is collected behind the one before; all of them count from the start
    bool leadsAround = false;    // no two tasks lead to the same place, and none comes twice in a row
    int evenings = 1;            // that it takes. Who comes with fewer left gets less to do
    std::vector<Place> tasks;
    static void describe(Fields<MissionGroup>& f);
};

struct MissionPlayer {
    int tour = 1, entryFee = 0;
    std::function<bool(QSchoolUnlock)> isOpen;
    int days = 1;                  // of the group that are left, with today
    bool isInTheMiddle = false;    // of today: he may have had what the day has to give
    std::set<std::string> lately;  // actions that are not to come again
};

// One task for each place, possible for him and none twice. Throws std::runtime_error when there are too few.
std::vector<AchievementConfig::Item> chooseMissions(const MissionGroup& group, const std::vector<MissionTask>& tasks,
                                                    const MissionPlayer& player, Random& random);

}
