#include "app/FeatureStart.h"
#include "features/equipment/BallTemplates.h"
#include "features/equipment/service/InventoryService.h"

namespace Game {

void FeatureStart::equipment() {
    managers.addSceneBehaviour<BallTemplates>();
    services.registerService<InventoryServiceApi>(std::make_shared<InventoryService>());
}

}
