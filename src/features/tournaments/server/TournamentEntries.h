#pragma once
#include "features/tournaments/server/RoundReferee.h"
#include "features/tournaments/server/TournamentFees.h"
#include "features/tournaments/server/TournamentTables.h"

namespace Game {

// The entries of players in tournaments: how players get into a round, and what it changes in documents and tables.
class TournamentEntries {
public:
    TournamentEntries(GameServer& server, TournamentPlans& plans, TournamentTables& tables)
        : server(server), plans(plans), tables(tables) {}

    PlayTournamentCommand::Result play(ServerCall& call, const PlayTournamentCommand::Params& wish);
    // Lets a player who missed the last cut play on. The next round then costs the price for that.
    const char* rejoin(ServerCall& call, const std::string& tournamentId);  // why not; none when it is allowed

    // The player's group in this division, or that in which they have entered: the tour that they have reached, one more
    // for who is usually among the best there, and one less for who isn't in the first half. What a place pays depends
    // on it.
    static int tierOf(ServerCall& call, const std::string& tournamentId, DivisionType division);
    // Of tournaments that are over: 0.1 is among the best tenth of the field.
    static void setResults(ServerCall& call, DivisionType division, const std::vector<float>& finalPercentiles);

    // None when the round is another player's, or not one of a tournament.
    std::optional<RoundReferee> refereeOf(ServerCall& call, const std::string& matchId);
    static std::string roundUnderWay(ServerPlayer& player, const std::string& tournamentId);  // its match; or empty
    // Called after each action of the player: updates the player's document and row from the round.
    void keepUp(ServerCall& call, const std::string& matchId);
    // Ends the round under way. False without one.
    bool endRound(ServerCall& call, const std::string& tournamentId, FinalMatchStatus status);

    // Ends the player's entries in tournaments that the host has called off or taken out of the file, or whose course is
    // gone, and gives back what they had cost.
    void leaveCalledOff(ServerCall& call);

private:
    std::string beginRound(ServerCall& call, const TournamentGroup& group, int stage);
    void updateTable(ServerCall& call, const TournamentGroup& group, const TournamentRound& round);

    GameServer& server;
    TournamentPlans& plans;
    TournamentTables& tables;
};

}
