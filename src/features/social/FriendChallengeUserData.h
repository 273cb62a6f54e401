/*
 * Holds wins, losses, ties and coins won against each friend, together with a record that carries
 * the new figures for a single friend.
 */
#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

// The player's results in matches against friends.
struct FriendChallengeUserData {
    struct Stats {
        std::int64_t wins = 0, losses = 0, ties = 0, coinsWon = 0;
        static void describe(auto& f) {
            f("wins", &Stats::wins), f("losses", &Stats::losses), f("ties", &Stats::ties);
            f("coinsWon", &Stats::coinsWon);
        }
    };
    Map<std::string, Stats> stats;  // by the friend's id
    static void describe(auto& f) { f("stats", &FriendChallengeUserData::stats); }
};

// Shaped like one entry of `stats`, key first and value second. FriendChallengeStatsUpdatedEvent
// carries it, so a listener learns which friend's figures changed.
struct UpdatedFriendChallengeStats {
    std::string first;  // the friend's id
    FriendChallengeUserData::Stats second;
    static void describe(auto& f) {
        f("first", &UpdatedFriendChallengeStats::first), f("second", &UpdatedFriendChallengeStats::second);
    }
};

}
