#pragma once
#include "features/replay/server/SpectatorPage.h"
#include "features/tournaments/server/TournamentEntries.h"

namespace Game {

// Who may watch whose round of a tournament. All others may watch a player who is in a round. A player who is in none may
// watch one golfer: another player, or else a resident, of the player's own division if one of them is on the course.
class WatchedRounds {
public:
    struct Watching {
        std::string featured;  // the golfer; empty when there is nobody to watch
        std::set<std::string> spectators;
        bool operator==(const Watching&) const = default;
    };

    WatchedRounds(GameServer& server, TournamentPlans& plans, TournamentTables& tables, TournamentEntries& entries);
    Watching of(ServerPlayer& player, const TournamentPointer& tournament);

private:
    void letWatch(const WatchAsked& asked);
    std::set<std::string> othersThan(const std::string& id) const;
    const std::vector<std::string>& playersIn(const Tournament& tournament);
    std::string residentIn(ServerPlayer& player, const TournamentPointer& tournament, int stage);
    std::string residentOf(const TournamentGroup& group, int stage);

    GameServer& server;
    TournamentPlans& plans;
    TournamentTables& tables;
    TournamentEntries& entries;
    std::map<std::string, std::string> residents;             // who is watched, by group and stage
    std::map<std::string, std::vector<std::string>> playing;  // by tournament, at `playersSeenAt`
    Instant playersSeenAt{};
};

}
