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

// Shows a player at a glance: picture, name, club, trophies and league division. It heads every page about a player:
//     Components/UserProfilePlayerInfoWidget playerInfo  size=fill,fit
class UserProfilePlayerInfoWidget : public Component {
public:
    // The club's line is left out without a club, and the division's sign without a division (0). The caller gives the
    // division's name, because divisions come from all leagues.
    void SetData(const SocialUserInfo& socialUserInfo, const UserSummary& userSummary, const std::string& club,
                 const std::string& divisionName, int divisionId);
    void UpdateProfilePic(const std::string& imageUrl) { profilePic->setImageUrl(imageUrl).ifPossible(); }

    static void describe(Fields<UserProfilePlayerInfoWidget>& f);

private:
    Ref<ProfilePicController> profilePic;
    Ref<Label> username, clubName;
    Ref<Label> trophies, division;              // these and the next two may be missing
    Ref<WebImage> divisionIcon, divisionImage;  // the division's sign, small and large
};

}
