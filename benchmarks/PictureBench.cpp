#include <ctime>

#include "Bench.h"
#include "engine/describe/Enumeration.h"
#include "engine/picture/Camera.h"
#include "engine/world/World.h"
#include "presentation/course/HolePicture.h"
#include "presentation/course/HoleScenery.h"
#include "presentation/course/HoleShowcase.h"
#include "presentation/rendering/PicturePace.h"

namespace {

using Game::HoleShowcase;

// Worked by this thread, or by all of the process: what other programs take does not count.
double workedSeconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// A frame of 720x1280 from drawing the first thing to its last finished point. "main" is what the game's thread works
// for it, "work" what all cores do.
void benchHole() {
    constexpr int frames = 25;
    engine::World world;
    engine::World::Scope scope(world);
    auto start = std::chrono::steady_clock::now();
    HoleShowcase hole("courses/heron/hole-04");
    auto& scenery = world.part<engine::Scenery>();
    auto canvas = scenery.device().target(720, 1280);
    hole.camera().setTarget(canvas);
    canvas->read();
    report("picture.hole_load", std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() * 1000,
           "ms");
    auto measure = [&](const std::string& name) {
        hole.camera().render();
        canvas->read();  // shaders are compiled now
        double whole = 1e9, main = 1e9, work = 1e9;
        int asked = 1 << 30;
        for (int i = 0; i < frames; ++i) {
            scenery.device().resetCounts();
            double before = workedSeconds(CLOCK_THREAD_CPUTIME_ID), allBefore = workedSeconds(CLOCK_PROCESS_CPUTIME_ID);
            auto begin = std::chrono::steady_clock::now();
            const int askedBefore = allocations();
            hole.camera().render();
            asked = std::min(asked, allocations() - askedBefore);
            main = std::min(main, workedSeconds(CLOCK_THREAD_CPUTIME_ID) - before);
            canvas->read();
            work = std::min(work, workedSeconds(CLOCK_PROCESS_CPUTIME_ID) - allBefore);
            whole = std::min(whole, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        }
        report(name, whole * 1000, "ms");
        report(name + "_main", main * 1000, "ms");
        report(name + "_work", work * 1000, "ms");
        report(name + "_triangles", double(scenery.device().counts().triangles), "");
        report(name + "_draws", double(scenery.device().counts().draws), "");
        report(name + "_allocations", asked, "");
    };
    for (auto look :
         {HoleShowcase::Look::tee, HoleShowcase::Look::flight, HoleShowcase::Look::aim, HoleShowcase::Look::putt})
        hole.look(look), measure("picture.hole_" + std::string(engine::enumText(look)));
    hole.look(HoleShowcase::Look::shore);
    measure("picture.hole_shore");
    scenery.seconds += 1;  // a view that rests keeps its mirror
    measure("picture.hole_shore_resting");
    hole.look(HoleShowcase::Look::tee);
    scenery.edges = engine::PictureEdges::softened;
    measure("picture.hole_tee_smooth");

    // What a frame costs at each step of GolfRenderQualityManager's way down, 0 being the finest.
    hole.look(HoleShowcase::Look::shore);
    hole.camera().setTarget(nullptr);
    scenery.screen = canvas;
    int number = 0;
    for (const Game::PictureStep& step : Game::pictureSteps()) {
        scenery.resolution = step.points, scenery.edges = step.edges, scenery.quality = step.quality;
        measure("picture.step_" + std::to_string(number++));
    }
}

// The largest hole comes by itself while another picture is being drawn, until some frames after it is seen. Only what
// the game's thread works is counted: drawing in software takes all cores, and the clock with them.
void benchHoleLoad() {
    constexpr int framesAfter = 20;
    engine::World world;
    engine::World::Scope scope(world);
    auto& scenery = world.part<engine::Scenery>();
    auto canvas = scenery.device().target(720, 1280);
    auto& camera = engine::Node::create("Camera").add<engine::Camera>();
    camera.setTarget(canvas);
    camera.node().setPosition({0, 60, 0});
    const double before = workedSeconds(CLOCK_THREAD_CPUTIME_ID);
    Game::rehearseHole(scenery);
    report("picture.hole_rehearsal", (workedSeconds(CLOCK_THREAD_CPUTIME_ID) - before) * 1000, "ms");

    auto& hole = engine::Node::create("Hole").add<Game::HoleScenery>();
    hole.show("courses/whisper/hole-02");
    double longest = 0;
    for (int frame = 0, seen = 0; seen < framesAfter; ++frame) {
        canvas->read();  // a frame begins when the last one is on the screen
        const double begin = workedSeconds(CLOCK_THREAD_CPUTIME_ID);
        world.frame();
        longest = std::max(longest, workedSeconds(CLOCK_THREAD_CPUTIME_ID) - begin);
        seen += hole.picture() != nullptr;
    }
    report("picture.longest_frame_of_hole_load", longest * 1000, "ms");
}

Bench pictures("picture", [] {
    benchHole();
    benchHoleLoad();
});

}
