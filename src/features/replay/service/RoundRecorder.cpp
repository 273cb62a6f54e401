/*
 * Streams the actions of a whole round to spectators, each with its time since the game mode
 * started; starting again first ends the stream before.
 */
#include "features/replay/service/RoundRecorder.h"

#include "core/time/TimeUtil.h"
#include "features/replay/GameModeEvents.h"
#include "physics/course/LoadHoleManager.h"

namespace Game {

void RoundRecorder::start(const std::string& userId, RoundStart start) {
    end();
    start.inventory = start.inventory->clone();  // the player's own goes on changing
    start.manifestId = World::current().part<HoleRelease>().manifestId;
    spectators.startStreamingSpectatorData();
    hearAll<ReplayGameAction>(this, [this, userId, start](const std::shared_ptr<ReplayGameAction>& action) {
        const double now = World::current().time.real;
        if (const auto* begun = dynamic_cast<const GameModeStartedEvent*>(action.get())) {
            clock.start(now);
            send<InitializeSpectatorGamePacket>(userId, begun->matchId, TimeUtil::now(), start);
        }
        // There is no time before GameModeStartedEvent has started the clock, so earlier actions
        // are not sent. That event itself passes here too, right after the packet that opens the
        // game.
        if (const auto time = clock.read(now)) {
            action->time = *time;
            send<SpectatorGameActionPacket>(action);
        }
    });
}

void RoundRecorder::end() {
    if (EventBusRef::instanceValid()) eventBus().Unsubscribe(this);
    clock = {};
    spectators.stopStreamingSpectatorData();
}

}
