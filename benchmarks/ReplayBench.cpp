/*
 * Plays a tournament round without a picture to time what a shot's record costs: hearing the
 * events of a frame, ending a shot with its record dropped or kept, and saving it. Round turns the
 * finger's frames into frames of the player and remembers the longest. Recording is measured
 * before keeping, which counts on the first shot's record being gone by then.
 */
#include "../tests/play/Finger.h"
#include "PlayerAtHome.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/KeepShotButton.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "models/User.h"
#include "play/input/AimMarks.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

// Somebody in a round of today's tournament, at 60 frames a second.
struct Round {
    PlayerAtHome player{PlayerAtHome::Picture::None, [](ServerPlayer& atServer) {
                            constexpr int rookie = 2;
                            if (auto& leagues = atServer.change<User>().leagueUserData)
                                leagues->maxDivisionIdReached = rookie;
                        }};
    double longestFrame = 0;
    // Built from player's world, so it is declared after player. Its callback holds this: a Round
    // must stay where it was made.
    Finger finger{player.world, [this] { longestFrame = std::max(longestFrame, player.frame()); }};

    // Asks before it waits, so something already true costs no frame. The default of 3600 frames
    // is a minute of the game's time; after that it throws.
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
                // Where several match, the last one stays.
                if (event.scheduledTournaments)
                    for (auto& each : *event.scheduledTournaments)
                        if (each->id.starts_with("heron-nine") && each->config->isPlayable()) info = each;
            });
        until([&] { return info != nullptr; });
        const auto begun = getService<TournamentServiceApi>().playEvent(info->id, DivisionType::Amateur, 0,
                                                                        CurrencyType::Virtual, 0, false, false);
        until([&] { return !begun.isPending(); });
        FlowManager::instance()->loadGameMode(tournamentGameMode, info->forRound());
        until([&] { return finger.canAim(); });
    }
};

// What a frame of a finger on the ring tells, with and without a recorder that listens.
void measureRecording(Round& round) {
    round.finger.wait(60);
    const auto* ring = TargetAimer::current();
    float way = 0;
    auto aimAFrame = [&] {
        way += 0.01f;
        // No world frame runs between these calls, so the clock is moved by hand.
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
    // What publishing and other listeners take is in both figures and cancels out: 0.012 ms with
    // the recorder and 0.004 ms without it report 0.008. The recorder has to come first, as
    // deleting the shots ends its record.
    const double recorded = secondsPerCall(aimAFrame);
    getService<ReplayServiceApi>().deleteAllLocalShots();
    const double alone = secondsPerCall(aimAFrame);
    report("replay.recording", (recorded - alone) * 1000, "ms");
}

// The whole frame in which a shot is over and its record is dropped or kept; and what saving alone takes of it.
void measureKeeping(Round& round) {
    const World& world = round.player.world;
    auto& replays = getService<ReplayServiceApi>();
    const auto* mode = GolfGameModeBaseDriver::running();
    for (int stroke = 0; stroke < 3; ++stroke) {  // the first one has lost its record
        round.until([&] { return round.finger.play(), mode->getGolfer()->ball->isBallInMotion(); });
        const bool isKept = stroke == 2;
        // Fetched while the ball moves and held here: once the stroke is over the service no
        // longer returns it, and saving still needs it.
        const auto record = replays.getRecordedData({0, 0, stroke});
        if (isKept) {
            round.until([&] { return world.find<KeepShotButton>(); });  // it comes when the list has
            world.find<KeepShotButton>()->keep();
        }
        // Each look at an open shot clears the maximum, so what is left is the one frame that
        // closed it: 9 ms, still open, and then 14 ms, closed, report 14.
        round.until([&] {
            const bool isOpen = replays.getRecordedData({0, 0, stroke}) || mode->getGolfer()->ball->isBallInMotion();
            if (isOpen) round.longestFrame = 0;
            return !isOpen;
        });
        if (stroke > 0) report(isKept ? "replay.keep" : "replay.drop", round.longestFrame * 1000, "ms");
        // With the first record lost and the last one kept, only the dropped shot is saved here.
        if (!record || isKept) continue;
        const double begin = secondsWorked();
        replays.saveShotReplay(record).ifPossible();
        report("replay.save", (secondsWorked() - begin) * 1000, "ms");
    }
}

Bench replays("replay", [] {
    Round round;
    round.enter();
    measureRecording(round);
    measureKeeping(round);
});

}
