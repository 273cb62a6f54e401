/*
 * Writes the model of a course into its row, and a label with its figure into a row of the stats
 * list. Each show() sets the texts again, so a view can be given another model.
 */
#include "features/equipment/mastery/CourseMasteryRow.h"

#include "core/text/NumberExtensions.h"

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
    // Taken anew each time, so that a press runs the action of the course now shown. It may be
    // empty, and then a press does nothing.
    open = course.onCourseCardBtn;
    courseNameText->setText(course.courseName);
    courseDivisionText->setText(course.courseDivision);
    courseProgressBar->setFillAmountInstant(float(course.progress), float(course.maxProgress), !course.isLocalUser);
    courseImage->setImageUrl(course.courseImageUrl).ifPossible();
    // The badge is hidden when nothing can be claimed, though its text is still written.
    growl->setActive(course.claimableItems > 0);
    growlText->setText(toText(course.claimableItems, NumberFormat::Thousands));
    // Courses of other players can be seen but not pressed.
    mainButton->setInteractable(course.isLocalUser);
}

void CourseMasteryRow::onCardBtn() {
    if (open) open();
}

void CourseMasteryCardStatRow::describe(Fields<CourseMasteryCardStatRow>& f) {
    f.optional("rowLabel", &CourseMasteryCardStatRow::rowLabel);
    f.optional("rowStat", &CourseMasteryCardStatRow::rowStat);
}

void CourseMasteryCardStatRow::show(CourseMasteryCardStatRowDataModel& row) {
    // Either label may be missing from the blueprint; a head, for one, has no figure to show.
    if (rowLabel) rowLabel->setText(row.label);
    if (rowStat) rowStat->setText(row.stat);
}

}
