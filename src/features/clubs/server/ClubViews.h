#pragma once
#include "features/clubs/server/ClubMembers.h"
#include "features/clubs/server/Clubs.h"
#include "features/clubs/service/GuildCommands.h"

// What clients see of clubs: each one, lists of them, and what a golfer has reached with theirs.
namespace Game {

// Only members get the messages, and who waits to come in.
std::shared_ptr<GuildInfo> infoFor(ServerCall& call, Clubs& clubs, const StoredClub& club);
GuildSummary summaryFor(ServerCall& call, Clubs& clubs, const StoredClub& club);

// Lists of clubs: those that a player can search for, and the leaderboards.
class ClubBoards {
public:
    ClubBoards(GameServer& server, Clubs& clubs, ClubMembers& members)
        : server(server), clubs(clubs), members(members) {}

    // Clubs in the player's language come first, and in each group those with the most points.
    std::vector<GuildSummary> search(ServerCall& call, const GuildSearchParams& terms);
    std::vector<ClubStanding> cohort(const std::string& cohortId);  // empty for an unknown one
    std::vector<GuildSeasonCohort::LeaderboardEntry> cohortTable(const std::string& cohortId, GuildSeasonStage stage);
    // A week is a season; an empty id stands for the present one.
    std::vector<GuildLeaderboardEntry> board(LeaderboardScope scope, const std::string& seasonId,
                                             std::optional<GuildSeasonDivision> division);
    // The best of a board, and those around one club.
    GetGuildLeaderboardCommand::Result leaders(const GetGuildLeaderboardCommand::Params& asked);

private:
    GameServer& server;
    Clubs& clubs;
    ClubMembers& members;
};

// Adds a golfer's club, and what it has reached with them, to what others see of the golfer.
void showHonours(GameServer& server, Clubs& clubs);

}
