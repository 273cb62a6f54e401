#include "app/FeatureStart.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/service/FtueService.h"

namespace Game {

void FeatureStart::progression() {
    services.registerService<FtueServiceApi>(std::make_shared<FtueService>());
    managers.addSceneBehaviour<GolfFTUEManager>();
}

}
