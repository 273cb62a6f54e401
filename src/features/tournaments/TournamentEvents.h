#pragma once
#include "core/events/EventHub.h"
#include "features/matches/MatchSession.h"
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "models/DivisionOf.h"

namespace Game {

struct TournamentMatchSession : MatchSession {  // the round that is being played here
    DivisionOf<TournamentConfigItem> division;
    int stageIndex = 0;
};
using TournamentMatchSessionPointer = std::shared_ptr<const TournamentMatchSession>;

// What the tournament service tells.
struct TournamentScheduleUpdatedEvent : EventHubEvent {
    using Schedule = std::vector<TournamentInfoPointer>;
    std::shared_ptr<const Schedule> scheduledTournaments;  // those that the player may see; none before the first
};
struct TournamentUserDataUpdatedEvent : EventHubEvent {};  // the player's entries have changed

}
