#include "app/FeatureStart.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/service/AchievementService.h"
#include "features/progression/service/FtueService.h"
#include "features/progression/service/RewardSeasonService.h"

namespace Game {

const Feature progressionFeature("progression", [](FeatureStart& game) {
    game.addService<FtueServiceApi, FtueService>();
    game.addService<AchievementServiceApi, AchievementService>();
    game.addService<RewardSeasonServiceApi, RewardSeasonService>();
    game.addManager<GolfFTUEManager>();
});
}
