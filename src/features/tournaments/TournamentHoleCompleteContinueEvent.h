#pragma once
#include "core/events/EventBus.h"
#include "features/tournaments/TournamentWindows.h"

namespace Game {

// After a hole, the player sees the standings: for whoever records the round. Neither is there when the table could not
// be had.
struct TournamentHoleCompleteContinueEvent : EventBase {
    TournamentHoleCompleteContinueEvent(std::shared_ptr<const TournamentLeaderboard> leaderboard,
                                        std::optional<TournamentEntry> entry)
        : leaderboard(std::move(leaderboard)), entry(std::move(entry)) {}
    std::shared_ptr<const TournamentLeaderboard> leaderboard;
    std::optional<TournamentEntry> entry;
};

}
