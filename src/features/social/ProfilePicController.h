#pragma once
#include "assets/WebImage.h"
#include "models/UserSummary.h"

namespace Game {

class ClubPicController;

// The picture of whoever plays, on an Avatar: the player's own, or that of a computer golfer. It may be given another
// user at any time; what was asked for the one before comes too late then.
//     Avatar opponent  size=112,112
//       + ProfilePicController
class ProfilePicController : public Component {
public:
    Ref<WebImage> profilePicImage;        // the Avatar's picture, unless another is named
    Ref<WebImage> frameImage, iconImage;  // around it, and the sign of a celebrity; both may be missing
    Ref<ClubPicController> clubAvatar;    // the badge of his club, likewise: Components/MemberPicture has one

    // Resolve when the picture is shown; rejected when there is none to show.
    Promise<> setUserAndImage(const SocialUserInfo& socialUserInfo);
    Promise<> setUserAndImage(const std::string& uid, const std::string& imageUrl);  // one of them may be empty
    // With this frame and its sign, whatever the user has won himself.
    Promise<> setUserAndImageOverrideFrameAndIcon(const SocialUserInfo& socialUserInfo,
                                                  const std::string& overrideFrameId);
    // Rejected when it shows this user already, in the club that he is in.
    Promise<> setUserAndImageIfNecessary(const SocialUserInfo& socialUserInfo);
    Promise<> setFTUEBotUser();
    Promise<> setImageUrl(const std::string& imageUrl) { return profilePicImage->setImageUrl(imageUrl); }
    void reset();
    void setShowClubAvatar(bool show) { showClubAvatar = show; }
    static std::string clubOf(const SocialUserInfo& info);  // empty without one. The player's own changes at once
    WebImage* getProfilePicWebImage() const { return profilePicImage.get(); }

    void created() override;
    static void describe(Fields<ProfilePicController>& f);

private:
    Promise<> setPicture(const std::string& imageUrl);
    void checkForFrameAndIconUpdate(const SocialUserInfo& socialUserInfo);
    void checkForGuildLogoUpdate(const std::string& newGuildId);
    void showFrame(const std::string& name, bool hasIcon);  // without a name there is none
    void showDefaultPicture();
    std::string userId, guildId;  // shown now
    bool showClubAvatar = true;
};

}
