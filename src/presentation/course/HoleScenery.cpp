/*
 * Loads a hole's picture off the main thread and keeps it for as long as the component lives. Both
 * forms of show() lead to bring(), which builds the picture in the background, has it set up with
 * the scenery and only then publishes it through `shown` and onShown. The free functions reach
 * that picture through the hole being played, so they have to cope with none being there.
 */
#include "presentation/course/HoleScenery.h"

#include "engine/async/Background.h"
#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/picture/Noise.h"
#include "engine/world/World.h"
#include "physics/course/Hole.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/ground/Cup.h"
#include "presentation/course/HoleLines.h"

namespace Game {

static const ComponentClass<HoleScenery> holeScenery("HoleScenery");

void HoleScenery::created() {
    if (!hole.empty()) show(hole);
}

void HoleScenery::show(const std::string& path) {
    show(path,
         [&content = world().part<Content>(), path](int points) { return HoleScene::load(content, path, points); });
}

void HoleScenery::show(const std::string& name, Source source) {
    hole = name;
    shown.reset();
    isBroken = false;
    // An earlier load still under way must not finish after this one and put its hole back.
    stopAllRoutines();
    if (world().part<Graphics>().hasDevice()) startRoutine(bring(name, std::move(source)));
}

Routine HoleScenery::bring(std::string name, Source source) {
    auto& scenery = world().part<Scenery>();
    const int points = scenery.quality == PictureQuality::low ? 512 : 1024;
    // Read before the work leaves this thread; the closure carries its own copies. Without a Hole
    // on the node the empty surroundings override nothing.
    const auto own = node().get<Hole>() ? world().part<SceneSurroundings>() : SceneSurroundings();
    auto make = [source, points, own] {
        noiseTile();  // so that no frame waits for it
        HoleScene scene = source(points);
        // What the hole's blueprint says counts over its file.
        if (own.fog) scene.day.fog = own.fog;
        if (!own.skyBox.empty()) scene.day.sky = own.skyBox;
        return std::make_shared<HolePicture>(std::make_shared<const HoleScene>(std::move(scene)));
    };
    std::shared_ptr<HolePicture> picture;
    // A failure in either step leaves `shown` empty, as show() has already cleared it.
    try {
        picture = co_await inBackground(world(), make);
        co_await picture->show(scenery);
    } catch (const std::exception& error) {
        logError(name + " can't be shown: " + error.what());
        isBroken = true;
        co_return;
    }
    shown = picture;
    if (node().get<Hole>()) Node::create("Lines", &node()).add<HoleLines>();
    onShown(*shown);
}

// The cup stands where the pin does, which moves between rounds.
void HoleScenery::lateUpdate() {
    if (!shown) return;
    const auto* hole = node().get<Hole>();
    if (const Node* pin = hole ? hole->CurrentPin() : nullptr) shown->marks.cup = pin->position();
}

static HolePicture* currentPicture() {
    const auto* hole = dynamic_cast<Hole*>(World::current().part<CurrentHole>().hole.get());
    const auto* scenery = hole ? hole->node().get<HoleScenery>() : nullptr;
    return scenery ? scenery->picture() : nullptr;
}

GroundMarks* groundMarks() {
    HolePicture* picture = currentPicture();
    return picture ? &picture->marks : nullptr;
}

float drawnAbove(const Vec3& felt) {
    constexpr float most = 1.5f;  // feet: beyond, it is no ground but a bridge
    const HolePicture* picture = currentPicture();
    if (!picture || picture->isFelt()) return 0;
    const float above = picture->heights().at({felt.x, felt.z}) - felt.y;
    if (std::abs(above) > most) return 0;
    const auto& cup = picture->marks.cup;
    // Counted in cup radii: up to 1.2 the answer is 0, from 4 on it is the whole difference. With
    // the ground drawn 0.4 above and 2.6 radii away, smoothstep gives 0.5 and the result is 0.2.
    // Without a cup, 10 stands for far away.
    const float away = cup ? glm::length(Vec2(felt.x - cup->x, felt.z - cup->z)) / Cup::radius : 10;
    return above * glm::smoothstep(1.2f, 4.0f, away);
}

}
