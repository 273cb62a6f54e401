#pragma once
#include "features/battles/server/BattleEntries.h"
#include "features/replay/server/SpectatorPage.h"

namespace Game {

// Who is featured in a battle with stars: a resident who comes into its last stage, and whoever has entered it first when
// there is somebody else. Each player has a view of his own: who plays compares himself with those of his division, who does
// not may watch one of them.
class BattleStars {
public:
    BattleStars(GameServer& server, BattleField& field) : server(server), field(field) {}

    struct View {
        std::vector<std::string> featured;
        bool isSpectator = false;
        std::string text() const;  // changes with it
    };
    View seenBy(ServerPlayer& player, const Battle& battle);
    // Finds out who is good enough, a little at each call: all shots on its holes are read. Before that nobody is featured.
    void prepare(const Battle& battle);
    bool isWatched(const Battle& battle, DivisionType division);  // by somebody who is there, and does not play
    // Somebody wants to look on. They may be there a little before it begins.
    void letWatch(ServerCall& call, const BattlePointer& battle, const WatchAsked& asked);

private:
    const BattleEntry* entryOf(ServerPlayer& player, const Battle& battle) const;
    const std::string& residentOf(const Battle& battle, DivisionType division);
    void letWatch(const BattlePointer& battle, DivisionType division, const WatchAsked& asked);

    GameServer& server;
    BattleField& field;
    std::map<std::string, std::string> residents;  // by battle and division
    std::map<std::string, std::size_t> placesRead;  // by battle, until all are
    std::set<std::string> ready;
};

}
