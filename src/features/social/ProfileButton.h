#pragma once
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// A tap on the picture of a golfer opens his profile. Each ProfilePicController has one; a blueprint names it where a
// whole row leads there, or where the picture only shows somebody:
//     QorButton  onClick=profilePic.openProfile
//       Avatar profilePic
//         + ProfilePicController
//         + ProfileButton  takesTaps=false
class ProfileButton : public Component {
public:
    bool allowOpenProfile = true;  // false while one is open that was opened here
    bool takesTaps = true;         // false where the row around it does
    bool onMainMenu = false;       // there the player may change his name
    std::string userId;            // whom the picture shows now

    void openProfile();
    void created() override;
    static void describe(Fields<ProfileButton>& f);
};

}
