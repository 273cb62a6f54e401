#pragma once
#include "features/battles/server/BattleReferee.h"

namespace Game {

// Tells players how they stand while a stage runs: their own place within a second, and all places every few seconds.
class BattleStandings {
public:
    static constexpr Duration rankingInterval = 1s, tableInterval = 3s;

    BattleStandings(GameServer& server, BattleField& field) : server(server), field(field) {}
    void tell(const Battle& battle, const std::string& matchId, const BattleMatch& match);  // when it is time
    void forget(const std::string& matchId) { told.erase(matchId); }

private:
    struct Told {
        Instant rankings{}, table{};
        std::map<std::string, std::string> ranking;  // by player: their own place, as they know it
    };
    GameServer& server;
    BattleField& field;
    std::map<std::string, Told> told;  // by match
};

}
