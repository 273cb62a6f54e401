#pragma once
#include "core/events/EventBus.h"
#include "features/tournaments/TournamentWindows.h"

namespace Game {

// Tells whoever records the round that the player now sees the standings after a hole. Table and entry are both missing
// when the table could not be loaded.
struct TournamentHoleCompleteContinueEvent : EventBase {
    TournamentHoleCompleteContinueEvent(std::shared_ptr<const TournamentLeaderboard> leaderboard,
                                        std::optional<TournamentEntry> entry)
        : leaderboard(std::move(leaderboard)), entry(std::move(entry)) {}
    std::shared_ptr<const TournamentLeaderboard> leaderboard;
    std::optional<TournamentEntry> entry;
};

}
