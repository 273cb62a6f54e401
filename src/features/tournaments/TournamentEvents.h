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

// Events of the tournament service.
struct TournamentScheduleUpdatedEvent : EventHubEvent {
    using Schedule = std::vector<TournamentInfoPointer>;
    std::shared_ptr<const Schedule> scheduledTournaments;  // what the player may see; none before the first schedule
};
struct TournamentUserDataUpdatedEvent : EventHubEvent {};  // the player's entries have changed

}
