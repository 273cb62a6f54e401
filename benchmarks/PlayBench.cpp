#include "../tests/play/AimedHole.h"
#include "Bench.h"

using namespace Game;

namespace {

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

const Bench play("play", measureAiming);

}
