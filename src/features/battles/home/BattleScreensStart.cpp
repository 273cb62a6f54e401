#include "app/FeatureStart.h"
#include "assets/BlueprintPaths.h"
#include "features/battles/home/BattleMenu.h"
#include "features/battles/results/BattleRewardsProcessor.h"

namespace Game {

const Feature battleScreens("battles in the menus", [](FeatureStart& game) {
    game.links.addScreen("battles", BlueprintPaths::BattleHomeScreen, QSchoolUnlock::Battles);
    game.steps.beforeTheMenu.push_back({"battle rewards", [] { return BattleRewardsProcessor::processRewards(); }});
    addBattlesTo(game.menu);
});

}
