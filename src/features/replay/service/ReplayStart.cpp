#include "app/FeatureStart.h"
#include "features/replay/film/RecordingManager.h"
#include "features/replay/service/ReplayService.h"
#include "features/replay/service/SpectatorService.h"

namespace Game {

const Feature replayFeature("replay", [](FeatureStart& game) {
    game.addManager<RecordingManager>();
    game.addService<ReplayServiceApi, ReplayService>();
    game.addService<SpectatorServiceApi, SpectatorService>();
    game.menu.widgets.push_back(
        {.place = MenuEntries::Place::Buttons, .rank = 15, .blueprint = "Components/ReplaysButton"});
});

}
