#pragma once
#include "features/battles/server/BattleEntries.h"
#include "features/replay/server/SpectatorPage.h"

namespace Game {

// Who is featured in a battle with stars: a resident, who stays in it to the end, and whoever has entered it first when
// there is somebody else. Each player has a view of their own: those who play compare themselves with their division,
// the others may watch one of them.
class BattleStars {
public:
    BattleStars(GameServer& server, BattleField& field) : server(server), field(field) {}

    struct View {
        std::vector<std::string> featured;
        bool isSpectator = false;
        std::string text() const;  // changes with it
    };
    View seenBy(ServerPlayer& player, const Battle& battle);
    const std::string& starOf(const Battle& battle, DivisionType division);  // the resident; none of other battles
    bool isWatched(const Battle& battle, DivisionType division);  // by somebody who is there, and does not play
    // Somebody wants to look on. They may be there a little before it begins.
    void letWatch(ServerCall& call, const BattlePointer& battle, const WatchAsked& asked);

private:
    const BattleEntry* entryOf(ServerPlayer& player, const Battle& battle) const;
    void letWatch(const BattlePointer& battle, DivisionType division, const WatchAsked& asked);

    GameServer& server;
    BattleField& field;
    std::map<std::string, std::string> residents;  // by battle and division
};

}
