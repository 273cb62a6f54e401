#pragma once
#include "app/BootSteps.h"
#include "app/InAppLinks.h"
#include "app/StartupManager.h"
#include "debug/DebugButtons.h"
#include "menu/MenuEntries.h"

namespace Game {

// What a feature brings when the game starts, and again after each soft restart.
struct FeatureStart {
    StartupManager& managers;
    InAppLinks& links;
    BootSteps& steps;
    MenuEntries& menu;
    DebugButtons& testers;

    template <class T>
    void addManager() {
        managers.addManager<T>();
    }
    template <class T, class Service>
    void addService() {
        managers.addService<T, Service>();
    }
};

// A feature joins the game with one of these, in a file of its own that needs no line elsewhere:
// features/clubs/service/ClubsStart.cpp.
//
//     const Feature clubsFeature("clubs", [](FeatureStart& game) {
//         game.addService<ClubServiceApi, ClubService>();
//         game.addManager<ClubManager>();
//         game.links.addScreen("clubs", BlueprintPaths::ClubsScreen);
//         game.steps.beforeTheMenu.push_back(
//             {"club rewards", [] { return getService<ClubServiceApi>().claimRewards(); }});
//         game.menu.widgets.push_back(
//             {.place = MenuEntries::Place::Buttons, .rank = 20, .blueprint = "Components/ClubsButton"});
//     });
//
// It says what there is, and asks for no service: those are made when all features have spoken. A service or manager
// may ask for any other one while it begins, whichever feature that is of (core/services/Announced.h).
// Features speak in the order of their names. That decides between entries of the same rank, and nothing else.
class Feature {
public:
    Feature(std::string name, void (*start)(FeatureStart&));
    static const std::vector<Feature>& all();

    std::string name;
    void (*start)(FeatureStart&);
};
}
