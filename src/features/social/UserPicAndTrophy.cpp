/*
 * Fills in the trophies and the ball beside a player's picture. The two setters work independently
 * of each other, and each hides its own container when there is nothing to show.
 */
#include "features/social/UserPicAndTrophy.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<UserPicAndTrophy> userPicAndTrophyClass("UserPicAndTrophy");

void UserPicAndTrophy::describe(Fields<UserPicAndTrophy>& f) {
    f("userProfilePic", &UserPicAndTrophy::userProfilePic);
    f("trophyContainer", &UserPicAndTrophy::trophyContainer);
    f("trophiesText", &UserPicAndTrophy::trophiesText);
    f("ballContainer", &UserPicAndTrophy::ballContainer);
    f("ballImage", &UserPicAndTrophy::ballImage);
}

void UserPicAndTrophy::setTrophyCount(int count, const SocialUserInfo& info) {
    // Kept even when the number is hidden, so `trophyAmount` gives it for celebrities too.
    trophies = count;
    const bool isShown = !info.celebrity || getService<UserServiceApi>().getUserId() == info.userId;
    trophyContainer->node().setActive(isShown);
    trophiesText->setText(isShown ? toText(std::int64_t(count), NumberFormat::Thousands) : "");
}

void UserPicAndTrophy::setBall(const std::string& ballId, Picture picture) {
    ballContainer->node().setActive(!ballId.empty());
    // The container is on by now for any ball id. With `IfOnDevice`, a ball whose assets are not
    // here gets no load, and the image stays as it was.
    if (ballId.empty() || (picture == Picture::IfOnDevice && !GolfUIUtil::hasBallAssets(ballId))) return;
    GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, ballImage.get()).ifPossible();
}

}
