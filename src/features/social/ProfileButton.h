#pragma once
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Opens a golfer's profile when their picture is tapped. Each ProfilePicController has such a button. A blueprint names
// it where the whole row around the picture opens the profile, or where the picture only shows somebody:
//     QorButton  onClick=profilePic.openProfile
//       Avatar profilePic
//         + ProfilePicController
//         + ProfileButton  takesTaps=false
class ProfileButton : public Component {
public:
    bool allowOpenProfile = true;  // false while a profile that it opened is still open
    bool takesTaps = true;         // false where the row around it takes them
    bool onMainMenu = false;       // players can change their name there
    std::string userId;            // whom the picture shows now

    void openProfile();
    void created() override;
    static void describe(Fields<ProfileButton>& f);
};

}
