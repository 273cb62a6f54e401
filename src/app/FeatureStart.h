#pragma once
#include "app/BootSteps.h"
#include "app/InAppLinks.h"
#include "app/StartupManager.h"
#include "core/services/ServiceLocator.h"
#include "menu/MenuEntries.h"

namespace Game {

// What a feature brings when the game starts, and again after each soft restart. It has one function for that, called
// like its folder, in features/clubs/service/ClubsStart.cpp, and a line in FeatureList.h:
//
//     void FeatureStart::clubs() {
//         services.registerService<ClubServiceApi>(std::make_shared<ClubService>());
//         managers.addSceneBehaviour<ClubManager>();
//         links.addScreen("clubs", BlueprintPaths::ClubsScreen);
//         steps.beforeTheMenu.push_back({"club rewards", [] { return getService<ClubServiceApi>().claimRewards(); }});
//         menu.widgets.push_back({.place = MenuEntries::Place::Buttons, .rank = 20, .blueprint =
//         "Components/ClubsButton"});
//     }
//
// All managers and services of GameStartupManager.cpp are there by then, and those of the features above in the list.
struct FeatureStart {
    ServiceLocator& services;
    StartupManager& managers;
    InAppLinks& links;
    BootSteps& steps;
    MenuEntries& menu;

#define FEATURE(name) void name();
#include "app/FeatureList.h"
#undef FEATURE
};

}
