#pragma once
#include "app/BootSteps.h"
#include "app/InAppLinks.h"
#include "app/StartupManager.h"
#include "debug/DebugButtons.h"
#include "menu/MenuEntries.h"

namespace Game {

// What each feature gets when the game starts, and again after each soft restart, to add its parts to.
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
//         game.links.addScreen("clubs", clubsScreen);
//         game.steps.beforeTheMenu.push_back(
//             {"club rewards", [] { return getService<ClubServiceApi>().claimRewards(); }});
//         game.menu.widgets.push_back(
//             {.place = MenuEntries::Place::Buttons, .rank = 20, .blueprint = "Components/ClubsButton"});
//     });
//
// The function only names the parts and must not ask for a service: services are made after all features have run
// theirs. While a service or manager begins, it may ask for any other one, whichever feature that belongs to
// (core/services/ServiceLocator.h). Features run in the order of their names. This only decides the order of entries with
// the same rank.
class Feature {
public:
    Feature(std::string name, void (*start)(FeatureStart&));
    static const std::vector<Feature>& all();

    std::string name;
    void (*start)(FeatureStart&);
};
}
