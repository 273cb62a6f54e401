#include <map>

#include "../tests/play/Finger.h"
#include "PlayerAtHome.h"
#include "core/events/EventBus.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "models/GameDataServiceApi.h"
#include "physics/simulation/SimulationManager.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

using Mode = H2HSimultaneousGameModeController;

Mode* match() { return dynamic_cast<Mode*>(GameModeManager::getCurrentGameMode()); }

bool isResidentThinking() {
    const auto& simulations = *SimulationManager::instance();
    return !simulations.registeredIterables().empty() ||
           std::ranges::any_of(simulations.registeredSimulations(),
                               [](auto& each) { return each->speed() != SimSpeed::RealTime; });
}

const Ball& ballOfOpponent(const World& world) {
    for (auto* golfer : world.findAll<Golfer>())
        if (golfer != match()->getGolfer()) return *golfer->ball;
    throw std::logic_error("the player is alone");
}

// All but the slowest frame of a hundred.
double usual(std::vector<double> frames) {
    std::ranges::sort(frames);
    return frames.empty() ? 0 : frames[frames.size() * 99 / 100] * fromSeconds;
}

// A player aims, and takes their time. Meanwhile the opponent's shots arrive, and the opponent's ball flies. The main
// thread's part of a frame, without drawing: 2 ms at most, and while the resident thinks, the simulations' 8 ms beside
// that.
Bench matchBench("match", [] {
    PlayerAtHome player(PlayerAtHome::Picture::None);
    VersusData search;
    search.tour = getService<GameDataServiceApi>().getCachedGlobalGameData()->h2hConfig.at(1);
    loadWindow(loadingVsMatch, search);
    Finger finger(player.world, [&] { player.frame(); });
    std::vector<double> aiming, thinking, flying, arriving;  // frames, in seconds
    while (!match() || match()->modeState() != Mode::ModeState::PLAY_SHOT || !finger.canAim()) {
        const bool isThinking = match() && isResidentThinking();
        const double worked = player.frame();
        if (isThinking) thinking.push_back(worked);
    }
    player.frames(60);

    engine::Object listener;
    bool hasArrived = false;
    eventBus().Subscribe<GameUserMatchActionEvent>(&listener, [&](const GameUserMatchActionEvent& event) {
        hasArrived |= dynamic_cast<const UserShotTakenAction*>(event.userMatchActionEvent->action.get()) != nullptr;
    });
    const Ball& opponents = ballOfOpponent(player.world);
    // The player lets two clocks run out: then the match is over.
    while (match() && match()->modeState() != Mode::ModeState::MATCH_RESULTS) {
        hasArrived = false;
        const bool isThinking = isResidentThinking();
        const double worked = player.frame();
        if (!finger.canAim()) continue;
        if (hasArrived)
            arriving.push_back(worked);
        else if (isThinking)
            thinking.push_back(worked);
        else
            (opponents.isBallInMotion() ? flying : aiming).push_back(worked);
    }
    report("match.resident_thinks", usual(thinking), "ms");
    report("match.aim", usual(aiming), "ms");
    report("match.shots_arrived", double(arriving.size()), "");
    report("match.shot_arrives", arriving.empty() ? 0 : std::ranges::max(arriving) * fromSeconds, "ms");
    report("match.rival_flies", usual(flying), "ms");
});

}
