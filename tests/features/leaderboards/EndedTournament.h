/*
 * Plays out the end of a tournament within a server call: it announces the end with the player's
 * rank, grants 500 virtual coins and records a completed entry. One tournament id runs through the
 * reward, the event and the entry, and the entry points to the reward by number, so these have to
 * agree.
 */
#pragma once
#include "account/server/AccountPage.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/RewardGrants.h"
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// A tournament that counts for the cup is over, and the player was third.
inline void endTournament(ServerCall& call) {
    // Whole blocks of twelve hours since the start date, less three: 50 hours after it, 50 / 12
    // gives 4 and the id ends in 1.
    const auto number = (call.server.now() - *readInstant("2026-01-05T06:00:00Z")) / Duration(12h) - 3;
    const std::string id = "heron-nine-" + std::to_string(number);
    auto grant = std::make_shared<TournamentRewardGrant>();
    grant->reason = GrantReason::tournamentComplete;
    grant->tournamentRewardDefn.id = 7, grant->tournamentRewardDefn.tournamentId = id;
    grant->tournamentRewardDefn.place = 3;
    grant->tournamentRewardDefn.imageURL = pictureAddress(call, "/images/tournaments/heron-nine.png");
    call.server.tell(call, CupTournamentEnded{.end = call.server.now(),
                                              .result = {.tournamentId = id, .displayName = "Nine", .rank = 3},
                                              .stats = grant->crestalCupStats});
    // Read after the event has gone out; an empty field throws before a coin is granted or an
    // entry written.
    if (!grant->crestalCupStats) throw std::runtime_error("it does not count for a cup");
    Reward pays;
    pays.things.virtualCoins = 500;
    addGrant(call, grant, pays);
    auto& data = call.player.change<User>().tournamentUserData;
    if (!data) data = std::make_shared<TournamentUserData>();
    TournamentEntry entry;
    entry.tournamentId = id, entry.tournamentInstanceId = id + ".Amateur", entry.rewardDefnId = 7;
    data->completedEntries.push_back(entry);
    call.sideband().tournamentUserData = data;
}

}
