#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// Shows a player: picture, trophies and ball.
class UserPicAndTrophy : public Component {
public:
    enum class Picture { IfOnDevice, AlsoFromTheWeb };

    Promise<> setUserDetails(const SocialUserInfo& info) { return userProfilePic->setUserAndImage(info); }
    // The trophies of celebrities are shown to nobody but themselves.
    void setTrophyCount(int trophies, const SocialUserInfo& info);
    void setBall(const std::string& ballId, Picture picture = Picture::IfOnDevice);  // empty: none is shown
    int trophyAmount() const { return trophies; }

    static void describe(Fields<UserPicAndTrophy>& f);

protected:
    Ref<ProfilePicController> userProfilePic;
    Ref<Element> trophyContainer, ballContainer;
    Ref<Label> trophiesText;
    Ref<WebImage> ballImage;
    int trophies = 0;
};

}
