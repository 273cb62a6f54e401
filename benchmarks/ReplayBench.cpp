#include "../tests/play/Finger.h"
#include "PlayerAtHome.h"
#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "models/User.h"
#include "play/input/TargetAimer.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

// Somebody in a round of today's tournament, at 60 frames a second.
struct Round {
    PlayerAtHome player{PlayerAtHome::Picture::None, [](ServerPlayer& his) {
                            constexpr int rookie = 2;
                            if (auto& leagues = his.change<User>().leagueUserData) leagues->maxDivisionIdReached = rookie;
                        }};
    double longestFrame = 0;
    Finger finger{player.world, [this] { longestFrame = std::max(longestFrame, player.frame()); }};

    template <class Test>
    void until(Test isTrue, int frames = 60 * 60) {
        while (!isTrue()) {
            if (frames-- == 0) throw std::runtime_error("the round does not go on");
            finger.wait(1);
        }
    }
    void enter() {
        TournamentInfoPointer info;
        Object listener;
        EventHub::instance()->subscribe<TournamentScheduleUpdatedEvent>(
            &listener, [&](const TournamentScheduleUpdatedEvent& event) {
                if (event.scheduledTournaments)
                    for (auto& each : *event.scheduledTournaments)
                        if (each->id.starts_with("heron-nine") && each->config->isPlayable()) info = each;
            });
        until([&] { return info != nullptr; });
        const auto begun = getService<TournamentServiceApi>().playEvent(info->id, DivisionType::Amateur, 0,
                                                                        CurrencyType::Virtual, 0, false, false);
        until([&] { return !begun.isPending(); });
        FlowManager::instance()->loadGameMode(BlueprintPaths::TournamentGameMode, info->forRound());
        until([&] { return finger.canAim(); });
    }
};

// What a frame of a finger on the ring tells, with and without a recorder that listens.
void measureReplays() {
    Round round;
    round.enter();
    round.finger.wait(60);
    const auto* ring = TargetAimer::current();
    float way = 0;
    auto aimAFrame = [&] {
        way += 0.01f;
        round.player.world.time.real += FrameTime::fixedStep;
        TargetPositionUpdate place;
        place.position = place.fdcPosition = ring->Position() + Vec3(way, 0, 0);
        eventBus().Publish(place);
        TargetRadiusUpdate radius;
        radius.radius = 10 + way;
        eventBus().Publish(radius);
        InputPanEvent pan;
        pan.delta = place.position;
        eventBus().Publish(pan);
    };
    const double recorded = secondsPerCall(aimAFrame);
    auto& replays = getService<ReplayServiceApi>();
    replays.deleteAllLocalShots();
    const double alone = secondsPerCall(aimAFrame);
    report("replay.recording", (recorded - alone) * 1000, "ms");

    // The longest frame as a ball comes to rest, when its record is closed.
    const auto* mode = GolfGameModeBaseDriver::running();
    round.until([&] { return round.finger.play(), mode->getGolfer()->ball->isBallInMotion(); });
    round.until([&] { return !mode->getGolfer()->ball->isBallInMotion(); });
    round.longestFrame = 0;
    round.finger.wait(180);
    report("replay.rest", round.longestFrame * 1000, "ms");
}

Bench replays("replay", measureReplays);

}
