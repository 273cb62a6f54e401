/*
 * Writes mastery data into its views: rows of courses, rows of figures, the header over all
 * courses and the header of a single one. Data goes one way, from a model or counted figures
 * through show() or updateHeader() into labels, pictures and bars. The way back is a press on a
 * course row, which runs the action taken from its model. The header of a single course also
 * remembers its last progress between calls, because the growth of its bar starts there.
 */
#include "features/equipment/mastery/CourseMasteryRows.h"

#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryWindows.h"
#include "features/leaderboards/DivisionPicture.h"

namespace Game {

namespace {
const ComponentClass<CourseMasteryRow> courseMasteryRowClass("CourseMasteryRow");
const ComponentClass<CourseMasteryCardStatRow> courseMasteryCardStatRowClass("CourseMasteryCardStatRow");
}

void CourseMasteryRow::describe(Fields<CourseMasteryRow>& f) {
    f("courseNameText", &CourseMasteryRow::courseNameText);
    f("courseDivisionText", &CourseMasteryRow::courseDivisionText);
    f("courseProgressBar", &CourseMasteryRow::courseProgressBar);
    f("courseImage", &CourseMasteryRow::courseImage);
    f("mainButton", &CourseMasteryRow::mainButton);
    f("growl", &CourseMasteryRow::growl);
    f("growlText", &CourseMasteryRow::growlText);
    f.method("onCardBtn", &CourseMasteryRow::onCardBtn);
}

void CourseMasteryRow::show(CourseMasteryRowDataModel& course) {
    // Replaced on every show(), or a view given another course would still open the one before.
    open = course.onCourseCardBtn;
    courseNameText->setText(course.courseName);
    courseDivisionText->setText(course.courseDivision);
    courseProgressBar->setFillAmountInstant(float(course.progress), float(course.maxProgress), !course.isLocalUser);
    courseImage->setImageUrl(course.courseImageUrl).ifPossible();
    // With nothing to claim the badge is off; the 0 written below is then not seen.
    growl->setActive(course.claimableItems > 0);
    growlText->setText(toText(course.claimableItems, NumberFormat::Thousands));
    // Only the player's own courses react to a press; those of others are just shown.
    mainButton->setInteractable(course.isLocalUser);
}

void CourseMasteryRow::onCardBtn() {
    // A model may come without an action, and calling an empty std::function would throw.
    if (open) open();
}

void CourseMasteryCardStatRow::describe(Fields<CourseMasteryCardStatRow>& f) {
    f.optional("rowLabel", &CourseMasteryCardStatRow::rowLabel);
    f.optional("rowStat", &CourseMasteryCardStatRow::rowStat);
}

void CourseMasteryCardStatRow::show(CourseMasteryCardStatRowDataModel& row) {
    // Both labels are optional in the blueprint, so each is tested by itself: a head gives a label
    // and an empty figure.
    if (rowLabel) rowLabel->setText(row.label);
    if (rowStat) rowStat->setText(row.stat);
}

namespace {
const ComponentClass<CourseMasteryHeaderController> courseMasteryHeaderClass("CourseMasteryHeaderController");
const ComponentClass<CourseMasteryCardHeaderController> courseMasteryCardHeaderClass(
    "CourseMasteryCardHeaderController");
constexpr int longestName = 14;  // letters
}

void CourseMasteryHeaderController::describe(Fields<CourseMasteryHeaderController>& f) {
    using H = CourseMasteryHeaderController;
    // Labels and player pictures may be left out of a blueprint. The pin and its ring may not, as
    // updateHeader() dereferences both without a test.
    f.optional("profilePic", &H::profilePic), f.optional("profileName", &H::profileName);
    f.optional("divisionIcon", &H::divisionIcon);
    f.optional("trophyText", &H::trophyText), f.optional("pointsText", &H::pointsText);
    f.optional("coursesText", &H::coursesText), f.optional("tiersText", &H::tiersText);
    f.optional("challengesText", &H::challengesText), f.optional("masteryTierText", &H::masteryTierText);
    f("masteryPinImage", &H::masteryPinImage), f("masteryProgressBar", &H::masteryProgressBar);
}

std::string CourseMasteryHeaderController::Overview::Share::text() const {
    return toText(done, NumberFormat::Thousands) + " / " + toText(all, NumberFormat::Thousands);
}

void CourseMasteryHeaderController::updateHeader(const UserSummary* userSummary, const SocialUserInfo* socialUserInfo,
                                                 const Overview& overview) {
    // Tests for a missing label in one place, so that the calls below need no test of their own.
    auto write = [](const Ref<Label>& label, const std::string& text) {
        if (label) label->setText(text);
    };
    // Either pointer may be null. Its part of the header then keeps what it showed before, while
    // the figures of the overview are written all the same.
    if (socialUserInfo) {
        write(profileName, NameUtil::trimToLength(socialUserInfo->name, longestName));
        if (profilePic) profilePic->setUserAndImage(*socialUserInfo).ifPossible();
    }
    if (userSummary) write(trophyText, toText(userSummary->totalTrophies(), NumberFormat::Thousands));
    // Needs its own test, since write() only handles labels and the icon is dereferenced here.
    if (userSummary && divisionIcon) showDivision(*divisionIcon, userSummary->division);
    showMasteryRing(*masteryPinImage, *masteryProgressBar, overview.masteryPinTier, overview.percentageCompleted);
    write(masteryTierText, CourseMasteryServiceApi::getLocalizedMasteryPinLevel(overview.masteryPinTier));
    write(challengesText, overview.challenges.text());
    write(pointsText, overview.points.text());
    write(coursesText, overview.courses.text());
    write(tiersText, overview.tiers.text());
}

void CourseMasteryCardHeaderController::describe(Fields<CourseMasteryCardHeaderController>& f) {
    using H = CourseMasteryCardHeaderController;
    f("courseImage", &H::courseImage), f("courseNameText", &H::courseNameText);
    f("courseProgressBar", &H::courseProgressBar), f("courseHoles", &H::courseHoles);
    f("coursePar", &H::coursePar), f("courseDate", &H::courseDate);
}

void CourseMasteryCardHeaderController::updateHeader(const CourseMasteryRowDataModel& row, int holes, int par,
                                                     const std::string& date, Progress how) {
    courseNameText->setText(row.courseName);
    courseImage->setImageUrl(row.courseImageUrl).ifPossible();
    // AtOnce starts from 0 without movement, as the last progress may belong to another course.
    // Grows goes on from the last progress: from 40 to 55 of 100 the bar starts at 40 and not
    // empty.
    const bool isAtOnce = how == Progress::AtOnce;
    (void)courseProgressBar->setFillAmount(float(row.progress), float(row.maxProgress),
                                           isAtOnce ? 0 : float(lastProgress), isAtOnce);
    // Stored only after the bar was given the old value; the other way round the growth would
    // start at its own end.
    lastProgress = row.progress;
    // The figure is put into the translated sentence under the name value, so each language
    // decides where it stands.
    auto tell = [](const char* key, const std::string& value) { return translate("pins", key, {{"value", value}}); };
    courseHoles->setText(tell("mastery.course-holes", std::to_string(holes)));
    coursePar->setText(tell("mastery.course-par", std::to_string(par)));
    courseDate->setText(tell("mastery.course-since", date));
}

}
