#pragma once
#include "assets/WebImage.h"
#include "models/UserSummary.h"

namespace Game {

class ClubPicController;

// Shows a golfer's picture on an Avatar: that of the player, of another player or of a computer golfer. It can be given
// another user at any time; an answer that comes late for the one before is ignored.
//     Avatar opponent  size=112,112
//       + ProfilePicController
class ProfilePicController : public Component {
public:
    Ref<WebImage> profilePicImage;        // the Avatar's picture, unless another is named
    Ref<WebImage> frameImage, iconImage;  // around it, and a celebrity's sign; both may be missing
    Ref<ClubPicController> clubAvatar;    // the club's badge; may be missing. Components/MemberPicture has one

    // These resolve when the picture is shown, and are rejected when there is none to show.
    Promise<> setUserAndImage(const SocialUserInfo& socialUserInfo);
    Promise<> setUserAndImage(const std::string& uid, const std::string& imageUrl);  // one of them may be empty
    // Shows this frame and its sign in place of those that the user has won.
    Promise<> setUserAndImageOverrideFrameAndIcon(const SocialUserInfo& socialUserInfo,
                                                  const std::string& overrideFrameId);
    // Rejected when it already shows this user in the same club.
    Promise<> setUserAndImageIfNecessary(const SocialUserInfo& socialUserInfo);
    Promise<> setFTUEBotUser();
    Promise<> setImageUrl(const std::string& imageUrl) { return profilePicImage->setImageUrl(imageUrl); }
    void reset();
    void setShowClubAvatar(bool show) { showClubAvatar = show; }
    static std::string clubOf(const SocialUserInfo& info);  // empty without one; for the player always the latest
    WebImage* getProfilePicWebImage() const { return profilePicImage.get(); }

    void created() override;
    static void describe(Fields<ProfilePicController>& f);

private:
    Promise<> setPicture(const std::string& imageUrl);
    void checkForFrameAndIconUpdate(const SocialUserInfo& socialUserInfo);
    void checkForGuildLogoUpdate(const std::string& newGuildId);
    void showFrame(const std::string& name, bool hasIcon);  // an empty name: no frame
    void showDefaultPicture();
    std::string userId, guildId;  // shown now
    bool showClubAvatar = true;
};

}
