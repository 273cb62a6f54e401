#pragma once
#include "features/battles/server/BattleEntries.h"
#include "features/replay/server/SpectatorPage.h"

namespace Game {

// Who is featured in a battle with stars: a resident, who stays in it to the end, and the first player who has entered
// it. Players see themselves featured only when others are there. Each player has a view of their own: those who play
// compare themselves with their division, the others may watch one of the featured players.
class BattleStars {
public:
    BattleStars(GameServer& server, BattleField& field) : server(server), field(field) {}

    struct View {
        std::vector<std::string> featured;
        bool isSpectator = false;
        std::string text() const;  // differs when the view does
    };
    View seenBy(ServerPlayer& player, const Battle& battle);
    const std::string& starOf(const Battle& battle, DivisionType division);  // the resident; empty for other battles
    bool isWatched(const Battle& battle, DivisionType division);             // by somebody connected who does not play
    // Somebody wants to watch. That may be a little before the battle begins. Returns the match in which the golfer
    // plays, or an empty id if that golfer can't be watched.
    std::string letWatch(ServerCall& call, const BattlePointer& battle, const WatchAsked& asked);

private:
    const BattleEntry* entryOf(ServerPlayer& player, const Battle& battle) const;
    std::string letWatch(const BattlePointer& battle, DivisionType division, const WatchAsked& asked);

    GameServer& server;
    BattleField& field;
    std::map<std::string, std::string> residents;  // by battle and division
};

}
