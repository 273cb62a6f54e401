#include "../tests/features/tournaments/round/RefereedRound.h"
#include "../tests/play/AimedHole.h"
#include "../tests/play/TouchedRound.h"
#include "Bench.h"
#include "engine/interface/Canvas.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "play/states/TappedState.h"
#include "play/ui/AimSwingStateUI.h"

using namespace Game;

namespace {

// Frames in which the sounds are read: beside the frames in the game, one in each of them here.
constexpr int soundsAreRead = 200;

// The main thread's part of a frame, without drawing. It may take a millisecond.
void measureAiming() {
    AimedHole game;
    report("play.aim", secondsPerCall([&] { game.world.frame(); }) * 1000, "ms");
    const Vec3 aim = game.target(), ball = game.ball();
    game.touch(InputKind::PointerDown, game.fingerOver(aim));
    int step = 0;
    auto drag = [&] {
        const float share = 0.6f + 0.005f * float(++step % 80);
        game.touch(InputKind::PointerMove, game.fingerOver(computePositionOnGround(ball + (aim - ball) * share)));
    };
    report("play.aim_dragged", secondsPerCall(drag) * 1000, "ms");
}

// Some holes by touches: all but the slowest frame of a hundred, for each moment of play.
void measureRounds() {
    std::map<std::string, std::vector<double>> moments;
    for (const HoleToTry& hole : {par3, par4, par5}) {
        TouchedRound round;
        round.enter(hole);
        round.waitForTurn();
        round.finger.wait(soundsAreRead);
        while (round.waitForTurn() && !round.isHoled()) {
            const char* gesture = round.finger.canPutt() ? "play.putt" : "play.swing";
            round.inEachFrame = [&] {
                const bool isFlying = round.mode()->getGolfer()->ball->isBallInMotion();
                moments[isFlying ? "play.flight" : gesture].push_back(round.frameTook);
            };
            round.playShot();
            round.inEachFrame = nullptr;
        }
    }
    for (auto& [name, frames] : moments) {
        std::ranges::sort(frames);
        report(name, frames[frames.size() * 99 / 100] * 1000, "ms");
    }
}

// The same in a tournament's round, with what stands around the hole.
void measureTournament() {
    RefereedRound round({3, 5});
    if (!round.enter()) throw std::runtime_error("the round does not begin");
    std::map<std::string, std::vector<double>> moments;
    round.inEachFrame = [&] {
        const bool isFlying = round.round()->getGolfer()->ball->isBallInMotion();
        const char* moment = isFlying                  ? "flight"
                             : round.finger.canPutt()  ? "putt"
                             : round.finger.canSwing() ? "swing"
                             : round.finger.canAim()   ? "aim"
                                                       : nullptr;
        if (moment) moments[moment].push_back(round.frameTook);
    };
    for (int hole = 0; hole < 2 && round.waitForTurn(); ++hole) {
        round.finger.wait(soundsAreRead);
        while (round.round() && round.round()->getCurrentHoleIndex() == hole && !round.round()->isTournamentOver()) {
            if (round.isTurn())
                round.hit();
            else if (round.inState<TournamentHoleCompleteState>())
                round.waitForTurn();
            else
                round.finger.wait(1);
        }
    }
    for (auto& [name, frames] : moments) {
        std::ranges::sort(frames);
        report("play.tournament_" + name, frames[frames.size() * 99 / 100] * 1000, "ms");
    }
}

// From the tap on a hole's result until the film over the next hole, or over the same one, is seen. Frames come 60
// times a second, and later where one has more to do. This world reads ground and sounds of a hole within one frame.
// The game does it beside them, and its longest frame there takes a few milliseconds: a change here is one of that
// reading.
void measureNextHole() {
    TouchedRound round;
    if (!round.enter({"heron", 3, 3})) return;
    for (auto [where, name] : {std::pair(TouchedRound::To::nextHole, "play.next_hole"),
                               std::pair(TouchedRound::To::sameHole, "play.same_hole")}) {
        round.playHole();
        double waited = 0;
        bool isSeen = false;
        round.inEachFrame = [&] {
            if (!isSeen) waited += std::max(round.frameTook, 1 / 60.0);
            isSeen |= round.inState<IntroFlybyState>() && UIManager::instance()->getFadeOpacity() < 0.5f;
        };
        if (!round.tapOn(where)) throw std::runtime_error("a hole's result has no way on");
        while (!isSeen) round.finger.wait(1);
        round.inEachFrame = nullptr;
        report(name, waited * 1000, "ms");
    }
}

// A frame of aiming with the window for the ball's spin open: while nothing moves, and while a finger turns the ball.
void measureSpinWindow() {
    AimedHole game;
    Node& canvas = Node::create("Canvas");
    canvas.add<Canvas>();
    auto& window = *Blueprint::load(game.world, "Screens/Gameplay/ShotAdjustWindow")
                        ->instantiate(&canvas)
                        .get<ShotAdjustWindowController>();
    BallSpinAdjustController& spins = *window.ballSpinAdjustController;
    spins.enter(*game.player, BallSpinAdjustController::Keep::Nothing);
    window.show(false);
    game.run(60);
    report("ui.spin_window", secondsPerCall([&] { game.world.frame(); }) * 1000, "ms");
    int step = 0;
    auto drag = [&] {
        spins.setReplayForwardSpin(0.1f * float(++step % 8 - 4));
        game.world.frame();
    };
    report("ui.spin_window_dragged", secondsPerCall(drag) * 1000, "ms");
}

const Bench aiming("play", measureAiming), rounds("play", measureRounds), nextHole("play", measureNextHole);
const Bench tournament("play", measureTournament);
const Bench spinWindow("ui", measureSpinWindow);
}
