/*
 * Fills the school's header from two sources: the social info gives name and picture, the summary
 * gives trophies, division and first day. setData writes every field anew, so it can be called
 * again for changed data.
 */
#include "features/leaderboards/qschool/QSchoolRows.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "features/leaderboards/DivisionPicture.h"

namespace Game {

static const ComponentClass<QSchoolHeader> qSchoolHeaderClass("QSchoolHeader");

static constexpr int longestName = 14;

void QSchoolHeader::describe(Fields<QSchoolHeader>& f) {
    f("profilePic", &QSchoolHeader::profilePic), f("profileName", &QSchoolHeader::profileName);
    f("trophyText", &QSchoolHeader::trophyText), f("qSchoolStartedText", &QSchoolHeader::qSchoolStartedText);
    f("divisionIcon", &QSchoolHeader::divisionIcon), f("divisionText", &QSchoolHeader::divisionText);
}

void QSchoolHeader::setData(const UserSummary& summary, const SocialUserInfo& info) {
    // Names are cut to longestName characters, so that a long one does not burst the header.
    profileName->setText(NameUtil::trimToLength(info.name, longestName));
    profilePic->setUserAndImage(info).ifPossible();
    trophyText->setText(toText(summary.totalTrophies(), NumberFormat::Thousands));
    showDivision(*divisionIcon, summary.division);
    divisionText->setText(divisionNameOf(summary.division));
    const auto joined = summary.dateJoined;
    // Without a known date the label is cleared, so no earlier text stays behind.
    qSchoolStartedText->setText(joined ? translate("qschool", "screen.start", {{"val", shortDate(*joined)}}) : "");
}

}
