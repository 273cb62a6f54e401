#pragma once
#include <unordered_map>

#include "features/social/server/SocialPage.h"
#include "features/tournaments/server/TournamentTables.h"

namespace Game {

// The results of golfers in tournaments that are over, as profiles show them. A player's tournaments are those in the
// player's document; a resident's are the latest ones of the resident's division.
class TournamentHonours {
public:
    TournamentHonours(GameServer& server, TournamentPlans& plans)
        : server(server), plans(plans), tables(server, plans) {}
    void addTo(ServerCall& call, const SummaryAsked& asked);

private:
    struct End {
        int rank = 0, score = 0;
    };
    using Ends = std::unordered_map<std::string, End>;  // by golfer
    const Ends& endsOf(const TournamentGroup& group);

    GameServer& server;
    TournamentPlans& plans;
    TournamentTables tables;           // of its own: old fields would drive out those that are played now
    std::map<std::string, Ends> ends;  // by group
};

}
