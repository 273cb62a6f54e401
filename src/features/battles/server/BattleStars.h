#pragma once
#include "features/battles/server/BattleEntries.h"

namespace Game {

// Who is featured in a battle with stars: a resident, who stays in it to the end, and whoever has entered it first when
// there is somebody else. Each player has a view of his own: who plays compares himself with those of his division, who does
// not may watch one of them.
class BattleStars {
public:
    explicit BattleStars(GameServer& server) : server(server) {}

    struct View {
        std::vector<std::string> featured;
        bool isSpectator = false;
        std::string text() const;  // changes with it
    };
    View seenBy(ServerPlayer& player, const Battle& battle);
    const std::string& starOf(const Battle& battle, DivisionType division);  // the resident; none of other battles
    bool isWatched(const Battle& battle, DivisionType division);  // by somebody who is there, and does not play

private:
    const BattleEntry* entryOf(ServerPlayer& player, const Battle& battle) const;

    GameServer& server;
    std::map<std::string, std::string> residents;  // by battle and division
};

}
