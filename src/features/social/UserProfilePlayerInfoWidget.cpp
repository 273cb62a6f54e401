/*
 * Fills the head of a player's page from data that its caller has already gathered. Nothing is
 * looked up here except the pictures, and each call sets all the parts anew, so the same widget
 * can go from one player to another.
 */
#include "features/social/UserProfilePlayerInfoWidget.h"

#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "features/leaderboards/DivisionPicture.h"

namespace Game {

static const ComponentClass<UserProfilePlayerInfoWidget> userProfilePlayerInfoClass("UserProfilePlayerInfoWidget");

static constexpr int longestHeadName = 14;

void UserProfilePlayerInfoWidget::describe(Fields<UserProfilePlayerInfoWidget>& f) {
    using W = UserProfilePlayerInfoWidget;
    f("profilePic", &W::profilePic), f("username", &W::username), f("clubName", &W::clubName);
    // A layout may leave out these four, so `SetData` tests each before use. The three fields
    // above are used without a test.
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
    // Either sign may be missing. Division 0 hides those that exist and never reaches
    // `showDivision`.
    for (auto* picture : {divisionIcon.get(), divisionImage.get()}) {
        if (!picture) continue;
        picture->node().setActive(divisionId > 0);
        if (divisionId > 0) showDivision(*picture, divisionId);
    }
}

}
