#pragma once
#include "features/battles/server/BattleReferee.h"

namespace Game {

// Each player sees the balls of five others fly, the same ones for a whole stage: players first, then residents near
// the line. A shot is large, and on a slow line the ranking must not queue behind it: one comes every two seconds at
// most. Nothing of it is remembered: who misses a ball has the table.
class BattleGhosts {
public:
    BattleGhosts(GameServer& server, BattleField& field) : server(server), field(field) {}

    void shot(const std::string& matchId, const BattleMatch& match, const BattleUserShotTakenAction& action);
    void goOn(const Battle& battle, const std::string& matchId, const BattleMatch& match);
    void forget(const std::string& matchId) { viewers.erase(matchId); }

private:
    struct Viewer {
        int stage = -1;
        std::vector<std::string> seen;  // the five
        Instant lastSent{};
        std::vector<std::shared_ptr<BattleUserShotTakenAction>> waiting;  // players' shots, the oldest first
        std::map<std::string, std::set<int>> shown;                       // of residents: their shots
    };
    void choose(Viewer& viewer, const Battle& battle, const std::string& matchId, const BattleMatch& match,
                const std::string& userId);
    std::shared_ptr<BattleUserShotTakenAction> residentShot(Viewer& viewer, const Battle& battle,
                                                            const std::string& matchId, const BattleMatch& match);

    GameServer& server;
    BattleField& field;
    std::map<std::string, std::map<std::string, Viewer>> viewers;  // by match and player
};

}
