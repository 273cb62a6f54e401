#pragma once
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/progression/Deeds.h"
#include "features/social/server/Residents.h"

namespace Game {

// Who has won the most coins in events of one kind, tournaments or battles. What players have won was told as
// EventEnded and PinsPaid. What a resident has won follows from the resident and from the days that have passed.
struct CoinsBoard {
    struct Row {
        std::string userId;
        std::int64_t coins = 0;
        int rank = 0;
    };
    std::vector<Row> top, around;  // the best, and those around the player

    static CoinsBoard of(ServerCall& call, PlayedIn mode, LeaderboardSpan span);
    static std::int64_t coinsOf(const Resident& resident, PlayedIn mode, Instant now, LeaderboardSpan span);

    template <class Entry>  // as the commands of one kind have the rows
    static std::vector<Entry> as(const std::vector<Row>& rows) {
        std::vector<Entry> all(rows.size());
        for (std::size_t i = 0; i < rows.size(); ++i)
            all[i].userId = rows[i].userId, all[i].coinsEarned = rows[i].coins, all[i].rank = rows[i].rank;
        return all;
    }
};

}
