/*
 * Fills two displays of a player from data that the caller hands over: a picture with trophies and
 * ball, and a page head with name, club and division. Pictures go through ProfilePicController,
 * which does its own loading, while texts are set at once. Parts that do not apply are switched
 * off at their node, so a display can be filled again for another player.
 */
#include "features/social/PlayerAtAGlance.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "features/leaderboards/DivisionPicture.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<UserPicAndTrophy> userPicAndTrophyClass("UserPicAndTrophy");
static const ComponentClass<UserProfilePlayerInfoWidget> userProfilePlayerInfoClass("UserProfilePlayerInfoWidget");

static constexpr int longestHeadName = 14;

void UserPicAndTrophy::describe(Fields<UserPicAndTrophy>& f) {
    f("userProfilePic", &UserPicAndTrophy::userProfilePic);
    f("trophyContainer", &UserPicAndTrophy::trophyContainer);
    f("trophiesText", &UserPicAndTrophy::trophiesText);
    f("ballContainer", &UserPicAndTrophy::ballContainer);
    f("ballImage", &UserPicAndTrophy::ballImage);
}

void UserPicAndTrophy::setTrophyCount(int count, const SocialUserInfo& info) {
    trophies = count;
    // The player's own id is asked for only when the info is a celebrity's. The count is kept even
    // when it is hidden, so trophyAmount still returns it.
    const bool isShown = !info.celebrity || getService<UserServiceApi>().getUserId() == info.userId;
    trophyContainer->node().setActive(isShown);
    trophiesText->setText(isShown ? toText(std::int64_t(count), NumberFormat::Thousands) : "");
}

void UserPicAndTrophy::setBall(const std::string& ballId, Picture picture) {
    ballContainer->node().setActive(!ballId.empty());
    // Under IfOnDevice, a ball whose assets are not on the device starts no load.
    if (ballId.empty() || (picture == Picture::IfOnDevice && !GolfUIUtil::hasBallAssets(ballId))) return;
    GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, ballImage.get()).ifPossible();
}

void UserProfilePlayerInfoWidget::describe(Fields<UserProfilePlayerInfoWidget>& f) {
    using W = UserProfilePlayerInfoWidget;
    f("profilePic", &W::profilePic), f("username", &W::username), f("clubName", &W::clubName);
    f.optional("trophies", &W::trophies), f.optional("division", &W::division);
    f.optional("divisionIcon", &W::divisionIcon), f.optional("divisionImage", &W::divisionImage);
}

void UserProfilePlayerInfoWidget::SetData(const SocialUserInfo& socialUserInfo, const UserSummary& userSummary,
                                          const std::string& club, const std::string& divisionName, int divisionId) {
    profilePic->setUserAndImage(socialUserInfo).ifPossible();
    username->setText(NameUtil::trimToLength(socialUserInfo.name, longestHeadName));
    clubName->setText(club);
    clubName->node().setActive(!club.empty());
    if (trophies) trophies->setText(toText(userSummary.totalTrophies(), NumberFormat::Thousands));
    if (division) division->setText(divisionName);
    // Either sign may be missing from the blueprint, so each is tested by itself. Division 0
    // switches both off; division 3 switches on those that exist and draws it.
    for (auto* picture : {divisionIcon.get(), divisionImage.get()}) {
        if (!picture) continue;
        picture->node().setActive(divisionId > 0);
        if (divisionId > 0) showDivision(*picture, divisionId);
    }
}

}
