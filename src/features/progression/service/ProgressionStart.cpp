#include "app/FeatureStart.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/service/FtueService.h"

namespace Game {

const Feature progressionFeature("progression", [](FeatureStart& game) {
    game.addService<FtueServiceApi, FtueService>();
    game.addManager<GolfFTUEManager>();
});
}
