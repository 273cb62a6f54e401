#include "features/tournaments/challenge/StrokeFilm.h"

#include "assets/AssetManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Content.h"
#include "engine/math/Functions.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "physics/course/LoadHoleManager.h"
#include "presentation/effects/Flag.h"

namespace Game {

static const ComponentClass<StrokeFilm> strokeFilmClass("StrokeFilm");

static constexpr float looksFirst = 1.2f, looksAfter = 1.6f;  // seconds before and after a ball moves
static constexpr std::size_t mostPoints = 40;                 // of the line behind the ball, one a frame

// --- coming and going

void StrokeFilm::enabled() {
    if (Camera* main = Camera::main(); main && main != eye.get()) {
        below = main;
        main->setEnabled(false);
    }
}
void StrokeFilm::disabled() {
    if (below) below->setEnabled(true);
    below = nullptr;
}

void StrokeFilm::show(const std::string& course, int hole, Strokes shown) {
    std::erase_if(shown, [](const auto& stroke) { return !stroke || stroke->snapshots.empty(); });
    if (shown.empty()) return;
    strokes = std::move(shown);
    begin(0);
    startRoutine(bringHole(course, hole));
}

Routine StrokeFilm::bringHole(std::string course, int hole) {
    // Its files lie on the device, but may not be open yet.
    const std::string blueprint = LoadHoleManager::constructHolePath(false, course, hole);
    co_await AssetManager::instance()->loadBundleForScene(blueprint);
    const std::string path = "courses/" + course + "/hole-" + formatted("%02d", hole);
    const auto pins = std::make_shared<std::vector<Vec3>>();
    scenery->show(path, [&content = world().part<Content>(), path, pins](int points) {
        HoleScene scene = HoleScene::load(content, path, points);
        *pins = scene.pins;
        return scene;
    });
    while (!scenery->picture() && !scenery->hasFailed()) co_await nextFrame();
    if (scenery->picture()) {
        placeFlag(*pins);
        onShown();
    } else {
        strokes.clear();
        onFailed();
    }
}

// The last ball is in the cup, or near the one that was played.
void StrokeFilm::placeFlag(const std::vector<Vec3>& pins) {
    const Vec3 end = strokes.back()->getLastSnapshot()->position;
    const auto far = [&end](const Vec3& pin) { return glm::distance(pin, end); };
    const Vec3 cup = *std::ranges::min_element(pins, {}, far);
    scenery->picture()->marks.cup = cup;
    auto& flag = *Blueprint::load(world(), "GolfAssets/Courses/Common/Flag")->instantiate(&node()).get<Flag>();
    flag.placeAtPosition(cup);
    Wind breeze;
    breeze.dir = Vec3(1, 0, 0);
    breeze.setSpeed(4);
    flag.setWind(breeze);
}

// --- a stroke

void StrokeFilm::begin(std::size_t stroke) {
    present = stroke;
    time = -looksFirst;
    way.clear();
    line->clear();
    onStroke(int(stroke));
}

void StrokeFilm::update() {
    if (strokes.empty() || !scenery->picture()) return;
    time += world().time.delta;
    const ShotReplayDataModel* stroke = strokes[present].get();
    const float length = stroke->getLastSnapshot()->time;
    if (time > length + looksAfter) begin((present + 1) % strokes.size()), stroke = strokes[present].get();
    const Vec3 place = stroke->getPositionAtTime(std::clamp(time, 0.0f, length));
    ball->setPosition(place);
    if (time > 0 && time < length) {
        way.push_back(place);
        if (way.size() > mostPoints) way.erase(way.begin());
        line->setPoints(way);
    }
    follow(place, std::clamp(time / std::max(length, 0.1f), 0.0f, 1.0f));
}

// The eye stands behind the ball when it is hit, and behind the place where it comes to rest at the end.
void StrokeFilm::follow(const Vec3& ballPlace, float share) {
    constexpr float room = 8;  // feet above the ground
    const auto& stroke = *strokes[present];
    const Vec3 from = stroke.getFirstSnapshot()->position, to = stroke.getLastSnapshot()->position;
    const Vec3 flat = projectOnPlane(to - from, up);
    const float far = glm::length(flat);
    const Vec3 ahead = normalized(flat);
    const float nearness = std::clamp(far / 300, 0.15f, 1.0f);  // a putt is seen from close by
    const Vec3 first = from - ahead * (30 * nearness) + up * (13 * nearness),
               last = to - ahead * std::min(90 * nearness, 0.7f * far + 8) + up * (34 * nearness);
    const float moved = glm::smoothstep(0.1f, 0.8f, share);
    Vec3 at = lerp(first, last, moved) + up * (0.08f * far * sine(moved * pi));
    at.y = std::max(at.y, scenery->picture()->heights().at({at.x, at.z}) + room * nearness);
    const Vec3 look = lerp(ballPlace, to, 0.5f * (1 - share));  // at first also at where it goes
    eye->node().setPosition(at);
    eye->node().setRotation(lookRotation(look - at));
}

}
