#include "presentation/course/HoleScenery.h"

#include "engine/async/Background.h"
#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/picture/Noise.h"
#include "engine/world/World.h"
#include "physics/course/Hole.h"
#include "physics/ground/CurrentHole.h"

namespace Game {

using namespace engine;

static const ComponentClass<HoleScenery> holeScenery("HoleScenery");

void HoleScenery::created() {
    if (!hole.empty()) show(hole);
}

void HoleScenery::show(const std::string& path) {
    hole = path;
    shown.reset();
    isBroken = false;
    stopAllRoutines();
    if (world().part<Graphics>().hasDevice()) startRoutine(bring(path));
}

Routine HoleScenery::bring(std::string path) {
    auto& scenery = world().part<Scenery>();
    const auto& content = world().part<Content>();
    const int points = scenery.quality == PictureQuality::low ? 512 : 1024;
    auto make = [&content, path, points] {
        noiseTile();  // so that no frame waits for it
        return std::make_shared<HolePicture>(std::make_shared<const HoleScene>(HoleScene::load(content, path, points)));
    };
    std::shared_ptr<HolePicture> picture;
    try {
        picture = co_await inBackground(world(), make);
    } catch (const std::exception& error) {
        logError(path + " can't be shown: " + error.what());
        isBroken = true;
        co_return;
    }
    co_await picture->show(scenery);
    shown = picture;
    onShown(*shown);
}

// The cup stands where the pin does, which moves between rounds.
void HoleScenery::lateUpdate() {
    if (!shown) return;
    const auto* hole = node().get<Hole>();
    if (const Node* pin = hole ? hole->CurrentPin() : nullptr) shown->marks.cup = pin->position();
}

GroundMarks* groundMarks() {
    const auto* hole = dynamic_cast<Hole*>(World::current().part<CurrentHole>().hole.get());
    const auto* scenery = hole ? hole->node().get<HoleScenery>() : nullptr;
    return scenery && scenery->picture() ? &scenery->picture()->marks : nullptr;
}
}
