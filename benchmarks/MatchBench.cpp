#include <map>

#include "../tests/play/Finger.h"
#include "PlayerAtHome.h"
#include "assets/BlueprintPaths.h"
#include "core/events/EventBus.h"
#include "features/h2h/H2HEvents.h"
#include "features/h2h/VersusScreen.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "models/GameDataServiceApi.h"
#include "physics/simulation/SimulationManager.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// All but the slowest frame of a hundred.
double usual(std::vector<double> frames) {
    std::ranges::sort(frames);
    return frames.empty() ? 0 : frames[frames.size() * 99 / 100] * 1000;
}

// A player aims, and takes his time; his opponent's shots arrive and his ball flies meanwhile.
Bench matchBench("match", [] {
    using State = H2HSimultaneousGameModeController::ModeState;
    PlayerAtHome player;
    VersusData search;
    search.tour = getService<GameDataServiceApi>().getCachedGlobalGameData()->h2hConfig.at(1);
    UIManager::instance()->loadViewIntoLayer(BlueprintPaths::LoadingVsMatch, LayerType::Screen, search);
    auto match = [] { return dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode()); };
    Finger finger(player.world, [&] { player.frame(); });
    while (!match() || match()->modeState() != State::PLAY_SHOT || !finger.canAim()) player.frame();
    player.frames(60);

    engine::Object listener;
    bool hasArrived = false;
    eventBus().Subscribe<GameUserMatchActionEvent>(&listener, [&](const GameUserMatchActionEvent& event) {
        hasArrived |= dynamic_cast<const UserShotTakenAction*>(event.userMatchActionEvent->action.get()) != nullptr;
    });
    const Ball* rivals = nullptr;
    for (auto* each : player.world.findAll<Golfer>())
        if (each != match()->getGolfer()) rivals = each->ball.get();
    std::vector<double> aiming, flying, arriving;
    // He lets two clocks run out: then the match is over.
    while (match() && match()->modeState() != State::MATCH_RESULTS) {
        hasArrived = false;
        const double worked = player.frame();
        if (!finger.canAim()) continue;
        (hasArrived ? arriving : rivals->isBallInMotion() ? flying : aiming).push_back(worked);
    }
    report("match.aim", usual(aiming), "ms");
    report("match.shots_arrived", double(arriving.size()), "");
    report("match.shot_arrives", arriving.empty() ? 0 : std::ranges::max(arriving) * 1000, "ms");
    report("match.rival_flies", usual(flying), "ms");
});

}
