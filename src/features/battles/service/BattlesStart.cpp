#include "app/FeatureStart.h"
#include "features/battles/service/BattleService.h"

namespace Game {

const Feature battlesFeature("battles", [](FeatureStart& game) { game.addService<BattleServiceApi, BattleService>(); });

}
