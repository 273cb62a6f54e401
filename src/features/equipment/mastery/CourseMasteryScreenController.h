#pragma once
#include "features/equipment/CourseMasteryInfo.h"
#include "features/equipment/CourseMasteryLoadData.h"
#include "features/equipment/mastery/CourseMasteryHeaders.h"
#include "features/equipment/mastery/CourseMasteryMissionRow.h"
#include "models/GameDataServiceApi.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/views/UIScreen.h"

namespace Game {

// How far a player has mastered each course: a list of all, and behind each of the player's own courses a card with its
// challenges, what they pay, and the player's figures there.
class CourseMasteryScreenController : public UIScreen {
public:
    using LoadData = CourseMasteryLoadData;
    enum class CourseFilter { All, Mastered, NotMastered };

    void onCourseFilterDropdown(int newVal);
    void onCardTab(int tab);  // challenges or figures
    void onMasteryPinBtn();
    void onBack();    // from a course to the list, from there away
    void tryAgain();  // to load the courses

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<CourseMasteryScreenController>& f);

private:
    // Counts only what the player has claimed: what is done and not claimed is still to come.
    struct TierCount {
        int done = 0, total = 0;
    };
    Promise<> loadCourses();
    void showTexts();
    void handleUpdate();
    const CourseMasteryProgress* progressOn(const std::string& courseId) const;  // the player's own, or none
    bool isMastered(const CourseMasteryInfo& course) const;
    bool passesFilter(const CourseMasteryInfo& course) const;

    void updateOverviewHeader();
    void populateCoursesList();
    void updateCourseCardProgress(CourseMasteryRowDataModel& row) const;

    void openCourse(std::shared_ptr<CourseMasteryRowDataModel> course);
    void updateCardHeader(CourseMasteryCardHeaderController::Progress how);
    TierCount countClaimed(const CourseMasteryInfo& course, CourseMasteryTier tier) const;
    void setupCardMissionsList();
    void updateCardMissionsList();
    void markNextClaim();
    void setupCardStatsList();

    Map<std::string, CourseMasteryInfo> courseMasteryInfos;  // by the course's id
    CourseMasteryLoadData player;
    GameData globalGameData;
    bool isLocalUser = true, finishedLoading = false;
    CourseFilter currentCourseFilter = CourseFilter::All;
    CourseMasteryHeaderController::Overview overview;
    std::shared_ptr<CourseMasteryRowDataModel> viewingCourseCard;  // the course that was opened last
    bool isCardOpen = false;
    std::vector<std::shared_ptr<CourseMasteryMissionRowDataModel>> claimRows;
    Map<CourseMasteryTier, std::shared_ptr<CourseMasteryMissionRowDataModel>> challengeTierClaimRows;

    Event<> onCardList, onCardView, onCardChallenges, onCardStats;
    Event<> onNoCourses, onHasCourses, onCoursesUnknown;
    Ref<CourseMasteryHeaderController> courseMasteryHeader;
    Ref<CourseMasteryCardHeaderController> courseMasteryCardHeader;
    Ref<ToggleGroup> cardTabs;
    Ref<QorGeneralScrollAdapter> courseList, courseCardChallengeList, courseCardStatsList;
};

}
