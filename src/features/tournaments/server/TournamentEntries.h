#pragma once
#include "features/tournaments/server/RoundReferee.h"
#include "features/tournaments/server/TournamentFees.h"
#include "features/tournaments/server/TournamentTables.h"
#include "server/OneByOne.h"

namespace Game {

// The entries of players in tournaments: how players get into a round, and what it changes in documents and tables.
class TournamentEntries {
public:
    TournamentEntries(GameServer& server, TournamentPlans& plans, TournamentTables& tables)
        : server(server), plans(plans), tables(tables) {}

    PlayTournamentCommand::Result play(ServerCall& call, const PlayTournamentCommand::Params& wish);
    // Lets a player who missed the last cut play on. The next round then costs the price for that.
    const char* rejoin(ServerCall& call, const std::string& tournamentId);  // why not; none when it is allowed
    bool giveUp(ServerCall& call, const std::string& tournamentId);         // the round under way; false without one

    // The player's group in this division, or that in which they have entered: the tour that they have reached, one more
    // for who is usually among the best there, and one less for who isn't in the first half. What a place pays depends
    // on it.
    static int tierOf(ServerCall& call, const std::string& tournamentId, DivisionType division);
    // Of tournaments that are over: 0.1 is among the best tenth of the field.
    static void setResults(ServerCall& call, DivisionType division, const std::vector<float>& finalPercentiles);

    // None when the round is another player's, or not one of a tournament.
    std::optional<RoundReferee> refereeOf(ServerCall& call, const std::string& matchId);
    std::string roundUnderWay(ServerPlayer& player, const std::string& tournamentId) const;  // its match; empty without
    // Called after each action of the player: updates the player's document and row from the round.
    void keepUp(ServerCall& call, const std::string& matchId);

    // Ends the player's entries in tournaments that the host has called off or taken out of the file, and gives back
    // what they had cost.
    void leaveCalledOff(ServerCall& call);
    // Closes a stage. Rounds that are not finished by now end.
    void close(const Tournament& tournament, int stage);

private:
    void end(ServerCall& call, const std::string& matchId, FinalMatchStatus status);
    void closeFor(const TournamentGroup& group, int stage, const std::string& userId);
    void completeEarlier(const TournamentGroup& group, const std::string& userId);  // the player missed the last stage
    void complete(ServerCall& call, const std::string& tournamentId);  // nothing more can come of the entry
    void rate(ServerCall& call, const TournamentGroup& group, const TournamentTables::Rows& rows);
    void reward(ServerCall& call, const TournamentGroup& group, TournamentEntry& entry);
    std::shared_ptr<TournamentRewardGrant> newsOfEnd(ServerCall& call, const TournamentGroup& group,
                                                     TournamentEntry& entry);

    GameServer& server;
    TournamentPlans& plans;
    TournamentTables& tables;
    OneByOne closing;
};

}
