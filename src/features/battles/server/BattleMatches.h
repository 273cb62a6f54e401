#pragma once
#include <string>

#include "features/battles/server/BattleBoards.h"
#include "features/battles/server/BattleNews.h"
#include "features/battles/server/BattleSchedule.h"
#include "server/OneByOne.h"

namespace Game {

// Tell this to the server to call a battle off (server.tell(call, BattleCalledOff{id})): everybody gets the fee back.
// Only tests do that.
struct BattleCalledOff {
    std::string battleId;
};

// The battles that are played: they begin, go on by the clock, pay, and are forgotten after a day. BattleReferee.h has
// what happens within a stage, BattleEntries.h what happens to a player's entry.
class BattleMatches {
public:
    BattleMatches(GameServer& server, BattlePlans& plans, BattleField& field, BattleStars& stars,
                  BattleSchedule& schedule, BattleBoards& boards)
        : server(server),
          plans(plans),
          stars(stars),
          schedule(schedule),
          boards(boards),
          field(field),
          ghosts(server, field),
          standings(server, field) {}

    // The referee of a match that the player is in; none for other matches.
    std::optional<BattleReferee> refereeOf(const ServerCall& call, const std::string& matchId);
    bool isPlaying(const std::string& userId) const;  // and not out yet
    void showShot(const BattleReferee& referee);      // the latest one, to those who are to see it fly
    // From now on the player may listen to the match, and hears there of the balls that fly beside the golfer's.
    void letWatch(const std::string& userId, const std::string& matchId, const std::string& golfer) {
        ghosts.letWatch(userId, matchId, golfer);
    }
    bool isWatching(const std::string& userId, const std::string& matchId) const {
        return ghosts.isWatching(userId, matchId);
    }
    void follow(const std::string& matchId) { running.insert(matchId); }
    void begin(const BattlePointer& battle);
    void goOn();  // does what is due, each match in a call of its own
    bool isAnyRunning();
    void moveAlong(Duration lost);  // nobody could play for so long: all clocks have waited
    void callOffPlayed();           // all in which a player still is
    // Calls a battle off, in its lobby or after some shots: everybody who is still in it gets the fee back.
    void callOff(const std::string& battleId);
    void forgetLobby(const std::string& battleId);
    // Lets go of players whose account has ended: the others play on.
    void letGo(const std::function<bool(const std::string& userId)>& isGone);

private:
    const BattleMatch& matchOf(const std::string& id) { return server.shared().get<BattleMatch>(id); }
    void goOn(const std::string& id);
    void judge(const BattlePointer& battle, const std::string& id);
    bool isForgotten(const BattleMatch& match) const;
    void forget(const std::string& id);
    void release(ServerCall& call, const std::string& battleId, const std::string& matchId);

    GameServer& server;
    BattlePlans& plans;
    BattleStars& stars;
    BattleSchedule& schedule;
    BattleBoards& boards;
    BattleField& field;
    BattleGhosts ghosts;
    BattleStandings standings;
    OneByOne oneByOne;
    std::set<std::string> running;  // also those that are over, until they are forgotten
};

}
