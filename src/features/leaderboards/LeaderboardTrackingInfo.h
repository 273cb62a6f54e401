#pragma once

namespace Game {

// What the last matches have added, until the leaderboards show it.
struct LeaderboardTrackingInfo {
    int coins = 0, numGames = 0, wins = 0, losses = 0, trophies = 0;
    friend bool operator==(const LeaderboardTrackingInfo&, const LeaderboardTrackingInfo&) = default;
};

}
