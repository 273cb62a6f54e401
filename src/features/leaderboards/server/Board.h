#pragma once
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/social/server/Residents.h"
#include "server/GameServer.h"

namespace Game {

// Ranks all players and residents by their trophies. The residents play on all day, and their order is made anew from
// time to time. A player moves after each match.
class Board {
public:
    static constexpr Duration lifetime = std::chrono::minutes(10);  // of the residents' order

    explicit Board(GameServer& server) : server(server) {}
    void refresh();                     // when it is older than that, or a resident has played against a player
    void update(ServerPlayer& player);  // takes the player's standing as it is now
    void leave(const ServerPlayer& player);
    void residentHasPlayed() { hasResidentPlayed = true; }
    int size() const { return int(residents.size() + players.size()); }
    std::vector<LeaderboardEntry> between(int minRank, int maxRank);  // both are in it, as far as there are any
    std::optional<LeaderboardEntry> find(const std::string& id);
    std::vector<LeaderboardEntry> amongThemselves(const std::set<std::string>& ids);  // ranked from 1

private:
    struct ResidentRow {
        LeaderboardEntry entry;
        const Resident* resident = nullptr;
        bool hasMoved = false;  // since the order was made before
    };
    void moveResidents(Instant now);
    void loadPlayers();
    void bringPlayers();  // whose standing may have changed
    // The rank is left at 0: the board counts it.
    std::optional<LeaderboardEntry> standing(const std::string& id) const;
    int residentsBefore(const LeaderboardEntry& entry) const;
    int playersBefore(const LeaderboardEntry& entry) const;

    GameServer& server;
    // Each list is in order; `rank` is not kept. There are two, so that the residents' matches move no player.
    std::vector<ResidentRow> residents;
    std::vector<LeaderboardEntry> players;
    std::unordered_map<std::string, LeaderboardEntry> known;  // the players, by id
    std::set<std::string> changed;
    Instant madeAt{};
    bool hasResidentPlayed = false;  // against a player since then
};

}
