/*
 * Measures battles from both sides: making the table on a server alone, and the frames of a player
 * in a stage. The second part goes through the real steps of joining, each awaited by running
 * frames, before it measures until the stage is over. Frames in which another's shot arrives are
 * kept apart from the rest, so that the cost of an arrival shows.
 */
#include "PlayerAtHome.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/BattleServiceApi.h"
#include "features/battles/play/BattleGameModeController.h"
#include "features/battles/server/BattleReferee.h"
#include "features/matches/MatchServiceApi.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

// A table goes out every second to every player: 1 ms is the most that it may take.
void measureTable() {
    GameServer server;
    server.step(*readInstant("2027-01-06T17:50:00Z"));
    // The plans are asked for the battle after the server's present time, so the step to a fixed
    // instant comes first and each run measures the same battle.
    BattlePlans plans(server);
    BattleField field(server);
    const auto battle = plans.nextAfter(server.now());
    BattleMatch match;
    match.battleId = battle->id, match.stageStart = battle->config->startTime;
    for (auto* golfer : BattleField::residentsOf(server, *battle, DivisionType::Amateur, 24))
        match.residents.push_back(golfer->id);
    // The table is asked for at the same moment in each call, so the rounds do equal work.
    const auto when = match.clock(*battle->config).windowCloses;
    field.table(*battle, "a battle", match, when);  // reads the shots of the hole
    // Writing the message as JSON counts too, since that is part of sending it.
    const auto table = [&] {
        BattleStageLeaderboardUpdatedEvent event;
        event.leaderboard = field.table(*battle, "a battle", match, when);
        return writeJson(event);
    };
    report("battle.table", secondsPerCall([&] { table(); }) * fromSeconds, "ms");
}

// Enters the next open battle, and waits for its first stage.
void enterBattle(PlayerAtHome& player) {
    BattleInfoPointer open;
    Object listener;
    // Keeps the first battle that can be joined; later events and entries do not replace it. An
    // event without a list is skipped.
    EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(&listener,
                                                                [&](const BattleScheduleUpdatedEvent& event) {
                                                                    if (!event.scheduledBattles) return;
                                                                    for (auto& info : *event.scheduledBattles)
                                                                        if (!open && info->config->isOpenJoinable())
                                                                            open = info;
                                                                });
    while (!open) player.frame();
    auto& service = getService<BattleServiceApi>();
    // The request only starts here. The loop below waits for the entry, which has to exist before
    // the battle can be played, and the mode is loaded only after that answer.
    service.joinEvent(open->id, DivisionType::Amateur, CurrencyType::Virtual, false).ifPossible();
    while (!service.getCurrentActiveUserBattleEntry()) player.frame();
    const auto joined = service.playJoinedEvent(open->id);
    while (joined.isPending()) player.frame();
    FlowManager::instance()->loadGameMode(battleGameMode);
}

// The longest frame of a stage in which others' balls fly, and the longest one in which a shot of theirs arrives.
void measureStage() {
    using State = BattleGameModeController::ModeState;
    // False while there is no mode or another one, as the cast gives null then. So it serves both
    // to wait for the stage and to notice its end.
    const auto isShooting = [] {
        const auto* mode = dynamic_cast<BattleGameModeController*>(GameModeManager::getCurrentGameMode());
        return mode && mode->modeState() == State::STAGE_ACTIVE;
    };
    PlayerAtHome player(PlayerAtHome::Picture::None);
    enterBattle(player);
    while (!isShooting()) player.frame();
    bool hasArrived = false;
    Object listener;
    eventBus().Subscribe<GameUserMatchActionEvent>(&listener,
                                                   [&](const GameUserMatchActionEvent&) { hasArrived = true; });
    double longest = 0, longestArrival = 0;
    while (isShooting()) {
        // Reset before each frame, so the flag tells of this frame alone. Frames of 4 ms, 9 ms
        // with a shot and 5 ms give 5 and 9. If no shot arrives, the second figure stays 0.
        hasArrived = false;
        const double time = player.frame();
        double& longestOfItsKind = hasArrived ? longestArrival : longest;
        longestOfItsKind = std::max(longestOfItsKind, time);
    }
    report("battle.longest_frame", longest * fromSeconds, "ms");
    report("battle.longest_frame_with_shot", longestArrival * fromSeconds, "ms");
}

Bench battleBench("battle", [] {
    measureTable();
    measureStage();
});

}
