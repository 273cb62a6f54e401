#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// The player who goes to this school: name, picture, trophies, division and first day.
class QSchoolHeader : public Component {
public:
    void setData(const UserSummary& summary, const SocialUserInfo& info);
    static void describe(Fields<QSchoolHeader>& f);

private:
    Ref<ProfilePicController> profilePic;
    Ref<Label> profileName, trophyText, divisionText, qSchoolStartedText;
    Ref<WebImage> divisionIcon;
};

}
