#pragma once
#include "features/progression/server/MissionChoice.h"
#include "server/Calendar.h"

namespace Game {

// What a player has to do. It is decided when each group begins for that player. The player's document says how far
// the player has come.
struct ChosenMissions {
    std::vector<AchievementConfig> groups;           // those that the player's document names
    Map<std::string, std::set<std::string>> lately;  // by series: the actions in its latest group
    Map<std::string, int> mistakes;                  // by group: told of its files when it was chosen; none for most
    const AchievementConfig* find(const std::string& id) const;
    static void describe(Fields<ChosenMissions>& f);
};
AchievementUserData& missionsOf(ServerCall& call);  // in the player's document, to change them

// Begins and ends the players' groups by the calendar, and tells the players.
class MissionGroups {
public:
    explicit MissionGroups(GameServer& server);

    bool follow(ServerCall& call);  // true if the player has new groups
    // Tells how far the player has come. The state goes out with the answer, or before everything that this call pushes.
    // In that case the client keeps it until the groups have arrived.
    void show(ServerCall& call, bool hasNewGroups);

private:
    using Run = Calendar<MissionGroup>::Run;
    Map<std::string, std::vector<MissionTask>> tasks() const;
    std::vector<MissionTask> tasksOf(const std::string& series) const;
    void tryOnEachTour(const Run& run) const;
    void begin(ServerCall& call, const Run& run, bool isNew);
    void goOnWith(ServerCall& call, const std::string& id);  // one that the player had before
    std::optional<AchievementConfig> choose(ServerCall& call, const Run& run, bool isNew);
    bool isMended(const ChosenMissions& chosen, const Run& run) const;  // since it was chosen
    void mend(ServerCall& call, const Run& run);
    bool isOver(const User& user, const AchievementConfig& group) const;
    bool isCalledOff(const AchievementConfig& group) const;
    void removeOver(ServerCall& call);
    void pushGroups(ServerPlayer& player) const;
    void tell(ServerPlayer& player);
    void showLater(const ServerPlayer& player);

    GameServer& server;
    Calendar<MissionGroup> groups;
    std::optional<CurrencyPrice> passPrice;  // none if nobody can buy it
};

}
