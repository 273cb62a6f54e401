#pragma once
#include "engine/world/Component.h"

// What a screen wants of the menu bar. A screen without these has all of it.
namespace Game {

using namespace engine;

class HudProfileShouldShow : public Component {
public:
    bool displayHud = true;                // the bar itself
    bool displayUserProfileInHud = false;  // the player's name and picture on it
    static void describe(Fields<HudProfileShouldShow>& f) {
        f.optional("displayHud", &HudProfileShouldShow::displayHud);
        f.optional("displayUserProfileInHud", &HudProfileShouldShow::displayUserProfileInHud);
    }
};

class NavigationShouldShow : public Component {
public:
    bool showNavigation = false;  // the places along the lower edge
    static void describe(Fields<NavigationShouldShow>& f) {
        f.optional("showNavigation", &NavigationShouldShow::showNavigation);
    }
};

}
