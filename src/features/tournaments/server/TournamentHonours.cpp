/*
 * Adds badges with rank and score to the profile of a golfer, for tournaments that are over. addTo
 * first gathers the groups to look at, from the document of a player or from the division of a
 * resident, and then looks the golfer up in what endsOf has kept of each group. What endsOf keeps
 * is never refreshed, so it must only be asked about groups whose last stage is closed; addTo sees
 * to that.
 */
#include "features/tournaments/server/TournamentHonours.h"

#include "account/server/AccountPage.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/User.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {
constexpr std::size_t mostShown = 12;    // of a player, the latest ones
constexpr std::size_t mostLookedAt = 8;  // for a resident, who plays one in five or so
constexpr std::size_t mostKept = 128;    // groups, with some hundred golfers each
}

const TournamentHonours::Ends& TournamentHonours::endsOf(const TournamentGroup& group) {
    const std::string id = group.id();
    if (const auto found = ends.find(id); found != ends.end()) return found->second;
    // Empties everything at once, so a reference returned earlier may not be used after another
    // call.
    if (ends.size() >= mostKept) ends.clear();
    Ends& all = ends[id];
    for (auto& row : tables.table(group, std::nullopt))
        if (row.rank) all.emplace(row.userId, End{*row.rank, row.getOverallParScore()});  // the best row comes first
    return all;
}

void TournamentHonours::addTo(ServerCall& call, const SummaryAsked& asked) {
    const std::string& userId = asked.summary.userId;
    std::vector<TournamentGroup> groups;
    if (asked.player) {
        const auto& data = asked.player->get<User>().tournamentUserData;
        for (auto& entry : data ? data->completedEntries : std::vector<TournamentEntry>())
            if (const auto tournament = plans.find(entry.tournamentId);
                tournament && tournament->division(entry.division))
                groups.push_back({tournament, entry.division});
        // Drops from the front, which relies on completed entries standing in order with the
        // latest last.
        if (groups.size() > mostShown) groups.erase(groups.begin(), groups.end() - mostShown);
    } else {
        const auto& divisions = gameDataOf(server).leagueDivisions;
        for (auto& tournament : plans.over(server.now(), mostLookedAt)) {
            // Takes the resident's division as it was when the tournament began, not today's.
            // Divisions count from 1 and the list from 0, so division 1 is at index 0.
            const int league = asked.resident->standing(tournament->start()).division;
            const DivisionType division = divisions.at(std::size_t(league - 1)).divisionType;
            if (tournament->division(division)) groups.push_back({tournament, division});
        }
    }
    for (auto& group : groups) {
        // A golfer who is out of a tournament that still runs has no place in it yet.
        if (!group.tournament->isClosed(group.tournament->stages() - 1, server.now())) continue;
        const Ends& all = endsOf(group);
        if (const auto end = all.find(userId); end != all.end())
            asked.summary.tournamentBadges.push_back({group.division, end->second.rank, end->second.score,
                                                      pictureAddress(call, group.tournament->config->imageUrl)});
    }
}

}
