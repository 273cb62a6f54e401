#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ScrollModels.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// One course in the list of all, and how far a player has mastered it.
class CourseMasteryRowDataModel : public LazyGeneralItemModel {
public:
    using LazyGeneralItemModel::LazyGeneralItemModel;
    std::string courseId, courseName, courseImageUrl;
    std::string courseDivision;         // the tier that the player has reached on it
    int progress = 0, maxProgress = 0;  // this player's in points, anybody else's in challenges
    bool isLocalUser = true;            // only the player's own courses open
    int claimableItems = 0;
    std::function<void()> onCourseCardBtn;
};

class CourseMasteryRow : public LazyItemOf<CourseMasteryRowDataModel> {
public:
    void onCardBtn();
    static void describe(Fields<CourseMasteryRow>& f);

private:
    void show(CourseMasteryRowDataModel& course) override;
    std::function<void()> open;

    Ref<Label> courseNameText, courseDivisionText, growlText;
    Ref<ProgressBarController> courseProgressBar;
    Ref<WebImage> courseImage;
    Ref<Button> mainButton;
    Ref<Node> growl;
};

// A figure of what was played on a course.
class CourseMasteryCardStatRowDataModel : public LazyGeneralItemModel {
public:
    CourseMasteryCardStatRowDataModel(std::string templateName, std::string label, std::string stat = {})
        : LazyGeneralItemModel(std::move(templateName)), label(std::move(label)), stat(std::move(stat)) {}
    std::string label, stat;  // the heads of sections have no figure
};

class CourseMasteryCardStatRow : public LazyItemOf<CourseMasteryCardStatRowDataModel> {
public:
    static void describe(Fields<CourseMasteryCardStatRow>& f);

private:
    void show(CourseMasteryCardStatRowDataModel& row) override;
    Ref<Label> rowLabel, rowStat;  // each may be missing
};

// The head of the list of all courses: the player, the player's mastery pin, and how much of everything is done.
class CourseMasteryHeaderController : public Component {
public:
    struct Overview {
        CourseMasteryTier masteryPinTier{};
        int percentageCompleted = 0;
        struct Share {
            int done = 0, all = 0;
            std::string text() const;  // "1,200 / 3,600"
        } challenges, points, courses, tiers;
    };
    void updateHeader(const UserSummary* userSummary, const SocialUserInfo* socialUserInfo, const Overview& overview);
    static void describe(Fields<CourseMasteryHeaderController>& f);

private:
    Ref<ProfilePicController> profilePic;
    Ref<Label> profileName, trophyText, pointsText, coursesText, tiersText, challengesText, masteryTierText;
    Ref<WebImage> masteryPinImage, divisionIcon;
    Ref<RadialProgressBar> masteryProgressBar;
};

// The head of the challenges of one course.
class CourseMasteryCardHeaderController : public Component {
public:
    enum class Progress { AtOnce, Grows };
    void updateHeader(const CourseMasteryRowDataModel& row, int holes, int par, const std::string& date, Progress how);
    ProgressBarController* getProgressBar() const { return courseProgressBar.get(); }
    static void describe(Fields<CourseMasteryCardHeaderController>& f);

private:
    int lastProgress = 0;
    Ref<WebImage> courseImage;
    Ref<Label> courseNameText, courseHoles, coursePar, courseDate;
    Ref<ProgressBarController> courseProgressBar;
};

}
