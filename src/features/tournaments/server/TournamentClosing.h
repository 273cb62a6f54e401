#pragma once
#include "features/tournaments/server/TournamentEntries.h"
#include "server/OneByOne.h"

namespace Game {

// Closes the stages of tournaments: draws the cut, and after the last stage tells everybody their place and what it has
// won.
class TournamentClosing {
public:
    TournamentClosing(GameServer& server, TournamentPlans& plans, TournamentTables& tables, TournamentEntries& entries)
        : server(server), plans(plans), tables(tables), entries(entries) {}
    void close(const Tournament& tournament, int stage);  // rounds that are not finished by now end

private:
    void closeFor(const TournamentGroup& group, int stage, const std::string& userId);
    void completeEarlier(const TournamentGroup& group, const std::string& userId);  // the player missed the last stage
    static void complete(ServerCall& call, const std::string& tournamentId);  // nothing more can come of the entry
    void reward(ServerCall& call, const TournamentGroup& group, TournamentEntry& entry);

    GameServer& server;
    TournamentPlans& plans;
    TournamentTables& tables;
    TournamentEntries& entries;
    OneByOne closing;
};

}
