#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// Who a player is, at a glance: picture, name, club, trophies and league division. The head of every page about one:
//     Components/UserProfilePlayerInfoWidget playerInfo  size=fill,fit
class UserProfilePlayerInfoWidget : public Component {
public:
    // Without a club its line is left out, and without a division (0) its sign. What the division is called, its caller
    // knows: divisions of all leagues.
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
