#pragma once
#include "features/battles/server/BattleMatches.h"
#include "features/battles/service/BattleCommands.h"

namespace Game {

// Where players wait for a battle: who comes in, when it begins, and what all others hear of those who wait.
class BattleLobbies {
public:
    BattleLobbies(GameServer& server, BattlePlans& plans, BattleSchedule& schedule, BattleMatches& matches)
        : server(server), plans(plans), schedule(schedule), matches(matches) {}

    const char* join(ServerCall& call, const JoinBattleCommand::Params& params);  // the reason against it, or null
    void follow(const std::string& battleId) { waiting.try_emplace(battleId); }
    void goOn();  // does what is due, each lobby in a call of its own
    bool isAnybodyIn();
    void moveAlong(Duration lost);                                          // nobody could come in for so long
    void beginAnew(const std::string& userId) { toldNames.erase(userId); }  // for a client that knows nothing yet
    // Lets go of players whose account has ended.
    void letGo(const std::function<bool(const std::string& userId)>& isGone);

private:
    void goOn(const std::string& id);
    void payBackAtMaintenance(const std::string& id);
    void tellThoseInside(const Battle& battle);
    void tellOthers(const Battle& battle);
    BattleUpdateLobbyMessage standingOf(const Battle& battle, DivisionType division);
    const std::string& ballOf(const Resident& resident);

    GameServer& server;
    BattlePlans& plans;
    BattleSchedule& schedule;
    BattleMatches& matches;
    // None of these is needed after a restart.
    std::map<std::string, Instant> waiting;        // the battles, and when those inside were told of the others
    std::map<std::string, std::string> toldNames;  // by player: the names that they were told
    std::map<int, std::string> balls;              // of residents
};

int finalRoundsOf(const Resident& resident, Instant now);  // how many last stages of battles this resident has reached

}
