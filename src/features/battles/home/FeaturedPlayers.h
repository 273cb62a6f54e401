#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// Shows the players whom a battle features, one after the other. Hidden when there are none.
//     Node featured  size=fit,fit layout=row
//       + CanvasGroup
//       + FeaturedPlayers
//       Avatar profilePic
//         + ProfilePicController
//       Label vipNameField
class FeaturedPlayers final : public Component {
public:
    void show(const std::vector<std::string>& newUserIds);
    static void describe(Fields<FeaturedPlayers>& f);

private:
    void showNext();

    std::vector<std::string> userIds;
    std::size_t next = 0;
    int request = 0;  // a late answer for the player before is dropped
    Tween cycle;
    Ref<ProfilePicController> profilePic;
    Ref<Label> vipNameField;  // may be missing
    Ref<CanvasGroup> canvasGroup;
};

}
