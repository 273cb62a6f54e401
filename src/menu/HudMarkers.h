#pragma once
#include "engine/world/Component.h"

// Markers by which a screen says which parts of the menu bar it wants. A screen without markers has the whole bar.
namespace Game {

using namespace engine;

class HudProfileShouldShow : public Component {
public:
    bool displayHud = true;                // the bar itself
    bool displayUserProfileInHud = false;  // the player's name and picture on it
    static void describe(auto& f) {
        f.optional("displayHud", &HudProfileShouldShow::displayHud);
        f.optional("displayUserProfileInHud", &HudProfileShouldShow::displayUserProfileInHud);
    }
};

class NavigationShouldShow : public Component {
public:
    bool showNavigation = false;  // the places along the lower edge
    static void describe(auto& f) { f.optional("showNavigation", &NavigationShouldShow::showNavigation); }
};

}
