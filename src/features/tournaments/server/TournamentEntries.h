#pragma once
#include "features/tournaments/server/RoundReferee.h"
#include "features/tournaments/server/TournamentFees.h"
#include "features/tournaments/server/TournamentTables.h"
#include "server/OneByOne.h"

namespace Game {

// What players have going in tournaments: how they get into a round, and what follows from it for their documents and
// for the tables.
class TournamentEntries {
public:
    TournamentEntries(GameServer& server, TournamentPlans& plans, TournamentTables& tables)
        : server(server), plans(plans), tables(tables) {}

    PlayTournamentCommand::Result play(ServerCall& call, const PlayTournamentCommand::Params& wish);
    // Who missed the last cut says that he wants to play on: his next round costs the price of that.
    const char* rejoin(ServerCall& call, const std::string& tournamentId);  // why he cannot; none when he can
    bool giveUp(ServerCall& call, const std::string& tournamentId);         // the round under way; false without one

    // The tour that the player has reached, or had reached when they entered: what a place pays follows from it.
    static int tierOf(ServerCall& call, const std::string& tournamentId);

    // None when the round is not his, or no tournament's.
    std::optional<RoundReferee> refereeOf(ServerCall& call, const std::string& matchId);
    std::string roundUnderWay(ServerPlayer& player, const std::string& tournamentId) const;  // its match; empty without
    // After each of his actions: his document and his row are as the round is.
    void keepUp(ServerCall& call, const std::string& matchId);

    // What has not been finished by now is over.
    void close(const Tournament& tournament, int stage);

private:
    void end(ServerCall& call, const std::string& matchId, FinalMatchStatus status);
    void closeFor(const TournamentGroup& group, int stage, const std::string& userId);
    void completeEarlier(const TournamentGroup& group, const std::string& userId);  // who has missed the last stage
    void complete(ServerCall& call, const std::string& tournamentId);  // nothing more can come of his entry
    void reward(ServerCall& call, const TournamentGroup& group, TournamentEntry& entry);
    std::shared_ptr<TournamentRewardGrant> newsOfEnd(ServerCall& call, const TournamentGroup& group,
                                                     TournamentEntry& entry);

    GameServer& server;
    TournamentPlans& plans;
    TournamentTables& tables;
    OneByOne closing;
};

}
