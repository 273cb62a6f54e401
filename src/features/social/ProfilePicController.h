#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "models/UserSummary.h"

namespace Game {

class ClubPicController;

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
    void turnTo(const std::string& uid);
    Promise<> setPicture(const std::string& imageUrl);
    void checkForFrameAndIconUpdate(const SocialUserInfo& socialUserInfo);
    void checkForGuildLogoUpdate(const std::string& newGuildId);
    void showFrame(const std::string& name, bool hasIcon);  // an empty name: no frame
    void showDefaultPicture();
    std::string userId, guildId;  // shown now
    bool showClubAvatar = true;
};

// Finds out who this is, and then shows the picture and the name together, as a list's row does. An answer that comes
// when the picture has gone on to somebody else is ignored. An empty id leaves both empty.
void showPlayer(ProfilePicController& picture, const Ref<Label>& name, const std::string& userId, int longestName = 0);

}
