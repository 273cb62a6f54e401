#pragma once
#include "app/InAppLinks.h"
#include "app/StartupManager.h"
#include "debug/DebugButtons.h"
#include "menu/MenuEntries.h"
#include "ui/views/FlowManager.h"

namespace Game {

// What features add to the start of the game, for the time when the player is signed in. The flow manager runs one step
// after the other.
struct BootSteps {
    using GameMode = std::optional<FlowManager::GameModeLaunchData>;
    struct Step {
        std::string name;  // for the log, when it fails
        std::function<Promise<>()> run;
        // If true, a NonFatalException means that the player is on the way to another place: then no further step runs,
        // and no menu opens.
        bool maySendElsewhere = false;
    };

    // Each function checks whether the player has left a match that is still running, and gives the mode to play it in.
    std::vector<std::function<Promise<GameMode>()>> activeMatches;
    // Gives the first match, for a player who has only done the tutorial.
    std::function<Promise<FlowManager::GameModeLaunchData>()> firstMatch;
    std::vector<Step> beforeTheMenu;                   // those that may lead the player elsewhere come last
    std::vector<std::function<void()>> behindTheMenu;  // notifications during the game
};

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
    // For a service that needs more than to be created, or whose class is hidden in its source.
    template <class T>
    void addService(std::function<std::shared_ptr<T>()> make) {
        managers.addService<T>(std::move(make));
    }
};

// A feature joins the game with one of these, in a file of its own that needs no line elsewhere:
// features/clubs/service/ClubsStart.cpp.
//
//     const Feature clubsFeature("clubs", [](FeatureStart& game) {
//         game.addService<GuildServiceApi, GuildService>();
//         game.links.add("clubs", {"clubs", [](const InAppLinks::Parts&) { return openClubs(); }});
//         ...
//     });
//
// The function only names the parts and must not ask for a service: services are made after all features have run
// theirs. While a service or manager begins, it may ask for any other one, whichever feature that belongs to
// (core/services/ServiceLocator.h). Features run in the order of their names. This only decides the order of entries with
// the same rank.
class Feature {
public:
    Feature(std::string itsName, void (*start)(FeatureStart&)) : name(std::move(itsName)), start(start) {
        features().insert(std::ranges::upper_bound(features(), name, {}, &Feature::name), *this);
    }
    static const std::vector<Feature>& all() { return features(); }

    std::string name;
    void (*start)(FeatureStart&);

private:
    static std::vector<Feature>& features() {
        static std::vector<Feature> features;
        return features;
    }
};

}
