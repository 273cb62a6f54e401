#pragma once
#include "core/events/EventHub.h"
#include "features/matches/MatchSession.h"
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "models/DivisionOf.h"

// What the tournament service tells. What other players do in a round comes as GameUserMatchActionEvent.
namespace Game {

// The round that is being played here. Copies are flat: card and events are the service's own.
struct TournamentMatchSession : MatchSession {
    DivisionOf<TournamentConfigItem> division;
    int stageIndex = 0;
    std::vector<std::shared_ptr<PlayerEvents>> playerEvents{std::make_shared<PlayerEvents>()};  // of the one player
    std::shared_ptr<MatchScorecard> matchScorecard;  // none before the match has started
    std::shared_ptr<const HoleStartedEvent> lastHoleStartedEvent;
    std::shared_ptr<const HoleCompleteEvent> lastHoleCompleteEvent;
    std::shared_ptr<const MatchCompleteEvent> matchCompleteEvent;

    PlayerEvents& getPlayerEvents(int playerIndex) const { return *playerEvents.at(std::size_t(playerIndex)); }
};
using TournamentMatchSessionPointer = std::shared_ptr<const TournamentMatchSession>;

struct TournamentScheduleUpdatedEvent : EventHubEvent {
    using Schedule = std::vector<TournamentInfoPointer>;
    std::shared_ptr<const Schedule> scheduledTournaments;  // those that the player may see; none before the first
};
struct TournamentMatchSessionUpdatedEvent : EventHubEvent {  // the session has it already
    MatchEventPointer matchEvent;
};
struct TournamentShotEvent : EventHubEvent {
    std::shared_ptr<const ShotEvent> shotEvent;
};
struct TournamentUserDataUpdatedEvent : EventHubEvent {};  // the player's entries have changed

}
