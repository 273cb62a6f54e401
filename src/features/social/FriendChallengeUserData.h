#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

// How the player has fared in matches against his friends.
struct FriendChallengeUserData {
    struct Stats {
        std::int64_t wins = 0, losses = 0, ties = 0, coinsWon = 0;
        static void describe(Fields<Stats>& f) {
            f("wins", &Stats::wins), f("losses", &Stats::losses), f("ties", &Stats::ties);
            f("coinsWon", &Stats::coinsWon);
        }
    };
    Map<std::string, Stats> stats;  // by the friend
    static void describe(Fields<FriendChallengeUserData>& f) { f("stats", &FriendChallengeUserData::stats); }
};

struct UpdatedFriendChallengeStats {
    std::string first;  // the friend
    FriendChallengeUserData::Stats second;
    static void describe(Fields<UpdatedFriendChallengeStats>& f) {
        f("first", &UpdatedFriendChallengeStats::first), f("second", &UpdatedFriendChallengeStats::second);
    }
};

}
