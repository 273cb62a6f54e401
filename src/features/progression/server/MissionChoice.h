#pragma once
#include <set>

#include "engine/random/Random.h"
#include "features/progression/AchievementUserData.h"
#include "models/GameDataRecords.h"

// Chooses the tasks that a player gets when a new group begins.
namespace Game {

// A task as designers write it in content/events/tasks.json.
struct MissionTask {
    enum class Kind { Match, Other, Small };
    NameOf<MissionTask> action;   // one that the server counts
    NameOf<Kind> actionStrParam;  // with what, for actions that say so: a ball, a kind of bag
    AchievementActionType actionType{};
    Kind kind{};
    std::string leadsTo;                 // the part of the game where it is done
    std::optional<QSchoolUnlock> needs;  // the school must have opened this
    int perDay = 0;                      // how often it can be done in a day; 0: without a limit
    std::vector<int> amounts;            // by tour; the last one is for all later tours; 0: not on this tour
    static void describe(Fields<MissionTask>& f);
};

// A group, as in content/events/missions.json.
struct MissionGroup {
    struct Place {
        MissionTask::Kind kind{};
        float fees = 0;  // coins, as a multiple of the entry fee on the player's tour
        RewardInstance reward;
        std::optional<RewardInstance> passReward;  // comes with it for who has the season pass
        int skipGems = 0;  // what it costs to have it done, beside its coins; 0: it has to be played
        static void describe(Fields<Place>& f);
    };
    bool opensOneByOne = false;  // a task can only be claimed after the one before; all of them count from the start
    bool leadsAround = false;    // no two tasks lead to the same place, and none comes twice in a row
    int evenings = 1;            // that it takes; a player with fewer left gets less to do
    std::vector<Place> tasks;
    static void describe(Fields<MissionGroup>& f);
};

struct MissionPlayer {
    int tour = 1, entryFee = 0;
    std::function<bool(QSchoolUnlock)> isOpen;
    int days = 1;                  // that are left for the group, including today
    bool isInTheMiddle = false;    // of today: the player may have used up what the day offers
    std::set<std::string> lately;  // actions that should not be chosen again
};

// Chooses one task for each place. The player can do all of them, and none comes twice. Throws std::runtime_error
// if there are too few.
std::vector<AchievementConfig::Item> chooseMissions(const MissionGroup& group, const std::vector<MissionTask>& tasks,
                                                    const MissionPlayer& player, Random& random);

}
