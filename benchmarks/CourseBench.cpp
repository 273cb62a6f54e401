/*
 * Measures loading a hole and two searches on it, for a full shot and for a putt. All steps share
 * one `Links`, so their order matters: the flag, the ball and the golfer are placed on the hole
 * that the first measurement loaded.
 */
#include "../tests/physics/course/HeadlessRound.h"
#include "Bench.h"

using namespace Game;

static const Bench courseBench("course", [] {
    Links links;
    report("course.load_hole", secondsPerCall([&] { links.load("heron", 4); }) * 1e3, "ms");

    SampleGolfer& golfer = *links.golfer;
    Hole& hole = links.hole();
    auto& searches = *SimulationManager::instance();
    const ShotContext context(ShotContext::AiRules::NONE, {}, 0, 0, nullptr, 10, -1, -1);
    hole.PlaceFlagAtPin(0, &Node::create("flag"));
    golfer.ball->holePosition = hole.CurrentPin()->position();
    golfer.ball->placeBallAtPosition(hole.Tees[2]->position());
    golfer.setUp(hole.getAimerLocatorPoints().back());
    report("course.find_full_shot",
           secondsPerCall([&] { links.wait(searches.findDistanceShot(context, golfer, 4s, 20)); }) * 1e3, "ms");

    // The putt starts 14 and 8 units from the hole along x and z, about 16.1 in that plane.
    golfer.ball->placeBallAtPosition(golfer.ball->holePosition + Vec3(14, 5, -8));
    golfer.setUp(golfer.ball->holePosition);
    report("course.find_putt",
           secondsPerCall([&] { links.wait(searches.findShotToSink(context, golfer, *golfer.ball, 4s)); }) * 1e3, "ms");
});
