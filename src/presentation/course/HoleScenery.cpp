#include "presentation/course/HoleScenery.h"

#include "engine/async/Background.h"
#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace Game {

static const engine::ComponentClass<HoleScenery> holeScenery("HoleScenery");

void HoleScenery::created() {
    engine::World& game = world();
    if (!game.part<engine::Graphics>().hasDevice()) return;
    const auto& content = game.part<engine::Content>();
    const int points = game.part<engine::Scenery>().quality == engine::PictureQuality::low ? 512 : 1024;
    engine::inBackground(game,
                         [&content, path = hole, points] {
                             return std::make_shared<const HoleScene>(HoleScene::load(content, path, points));
                         })
        .then(this,
              [this](const std::shared_ptr<const HoleScene>& scene) {
                  shown = std::make_unique<HolePicture>(world().part<engine::Scenery>(), scene);
                  onShown(*shown);
              })
        .catchError(this, [this](const engine::Failure& failure) {
            engine::logError(hole + " can't be shown: " + failure.message());
        });
}

}
