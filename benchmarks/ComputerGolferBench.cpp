/*
 * Lets a computer golfer plan the same hole for four stroke targets, one after the other, and
 * measures each frame until it has an answer. The frames of all four go into one list, from which
 * a single figure is taken.
 */
#include "../tests/play/PlayedHole.h"
#include "Bench.h"
#include "play/computer/CPUGolferController.h"

using namespace Game;

namespace {

// What a frame costs while a computer golfer thinks about a hole: all but the slowest of a hundred.
Bench thinkingBench("play", [] {
    PlayedHole golf;
    golf.load("heron", 4);
    golf.teeUp();
    auto& computer = golf.player->node().add<CPUGolferController>();
    std::vector<double> frames;
    for (int strokes = 4; strokes <= 7; ++strokes) {
        bool isDone = false;
        // Passed for both callbacks, so the loop ends whichever of them is called.
        const auto end = [&](const CPUGolferSimToScore::Shots&) { isDone = true; };
        computer.simulateToScore(std::make_shared<ShotContext>(ShotContext::AiRules::DESIRED_STROKES,
                                                               ShotContext::CourseParams{"heron", 4, 5, 0, 0}, 0, 15.0f,
                                                               nullptr, strokes, -1.0f, -1.0f),
                                 end, end);
        while (!isDone) {
            const auto begin = std::chrono::steady_clock::now();
            golf.world.frame();
            frames.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        }
    }
    std::ranges::sort(frames);
    // Of 1000 sorted frames this is the one at 990, with nine slower ones above it.
    report("play.thinking_frame", frames[frames.size() * 99 / 100] * 1000, "ms");
});

}
