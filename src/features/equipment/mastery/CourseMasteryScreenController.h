#pragma once
#include "features/equipment/CourseMasteryLoadData.h"
#include "features/equipment/mastery/CourseMasteryCard.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/UIScreen.h"

namespace Game {

// How far a player has mastered each course: a list of all. The player's own open, each with its card.
class CourseMasteryScreenController : public UIScreen {
public:
    using LoadData = CourseMasteryLoadData;
    enum class CourseFilter { All, Mastered, NotMastered };

    void onCourseFilterDropdown(int newVal);
    void onMasteryPinBtn();
    void onBack();    // from a course to the list, from there away
    void tryAgain();  // to load the courses

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<CourseMasteryScreenController>& f);

private:
    Promise<> loadCourses();
    void showTexts();
    void handleUpdate();
    const CourseMasteryProgress& progressOn(const std::string& courseId) const;  // empty for anybody else
    int challengesDoneByOther(const std::string& courseId) const;
    bool isMastered(const CourseMasteryInfo& course) const;
    bool passesFilter(const CourseMasteryInfo& course) const;

    void updateOverviewHeader();
    void populateCoursesList();
    std::shared_ptr<CourseMasteryRowDataModel> rowOf(const std::string& courseId);
    void updateCourseCardProgress(CourseMasteryRowDataModel& row) const;
    void openCourse(std::string courseId);

    Map<std::string, CourseMasteryInfo> courseMasteryInfos;  // by the course's id
    CourseMasteryLoadData shown;
    GameData globalGameData;
    bool isLocalUser = true, finishedLoading = false;
    CourseFilter currentCourseFilter = CourseFilter::All;
    CourseMasteryHeaderController::Overview overview;
    std::shared_ptr<CourseMasteryRowDataModel> viewingCourseCard;  // of the course that is open, or none

    Event<> onCardList, onCardView;
    Event<> onNoCourses, onHasCourses, onCoursesUnknown;
    Ref<CourseMasteryHeaderController> courseMasteryHeader;
    Ref<CourseMasteryCard> card;
    Ref<QorGeneralScrollAdapter> courseList;
};

}
