#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// Those whom a battle features, one after the other. Not there without any.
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
    int request = 0;  // an answer for the one before comes too late
    Tween cycle;
    Ref<ProfilePicController> profilePic;
    Ref<Label> vipNameField;  // may be missing
    Ref<CanvasGroup> canvasGroup;
};

}
