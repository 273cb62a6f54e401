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

// Each player sees the balls of five others fly, the same five for a whole stage: players first, then residents near
// the cut line. Somebody who watches a golfer sees five balls beside that golfer's own, in the same way. A shot is a
// large message, and on a slow connection the ranking must not wait behind it: so at most one is sent every two
// seconds. None of this is stored: a player who misses a ball still has the table.
class BattleGhosts {
public:
    BattleGhosts(GameServer& server, BattleField& field) : server(server), field(field) {}

    void letWatch(const std::string& userId, const std::string& matchId, const std::string& golfer);
    bool isWatching(const std::string& userId, const std::string& matchId) const;  // or has just done so

    void shot(const std::string& matchId, const BattleMatch& match, const BattleUserShotTakenAction& action);
    void goOn(const Battle& battle, const std::string& matchId, const BattleMatch& match);
    void forget(const std::string& matchId);

private:
    struct Viewer {
        int stage = -1;
        std::vector<std::string> seen;  // the five
        Instant lastSent{};
        std::vector<std::shared_ptr<BattleUserShotTakenAction>> waiting;  // players' shots, the oldest first
        std::map<std::string, std::set<int>> shown;                       // by resident: the shots that were sent
    };
    // `golfer`: the one whose balls the viewer sees anyway.
    void goOnFor(const std::string& userId, const std::string& golfer, const Battle& battle, const std::string& matchId,
                 const BattleMatch& match);
    void choose(Viewer& viewer, const Battle& battle, const std::string& matchId, const BattleMatch& match,
                const std::string& golfer);
    std::shared_ptr<BattleUserShotTakenAction> residentShot(Viewer& viewer, const Battle& battle,
                                                            const std::string& matchId, const BattleMatch& match);

    GameServer& server;
    BattleField& field;
    std::map<std::string, std::map<std::string, Viewer>> viewers;  // by match and player
    struct Watched {
        std::string matchId, golfer;
    };
    std::map<std::string, Watched> watched;  // by the player who watches
};

}
