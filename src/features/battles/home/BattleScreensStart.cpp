/*
 * Ties the battles to the game's start: a link to their home, a rewards step before the menu, and
 * what they add to the menu.
 */
#include "app/FeatureStart.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleMenu.h"
#include "features/battles/results/BattleRewardsProcessor.h"

namespace Game {

const Feature battleScreens("battles in the menus", [](FeatureStart& game) {
    game.links.addScreen("battles", battleHomeScreen, QSchoolUnlock::Battles);
    game.steps.beforeTheMenu.push_back({"battle rewards", [] { return BattleRewardsProcessor::processRewards(); }});
    addBattlesTo(game.menu);
});

}
