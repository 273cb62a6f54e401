/*
 * Declares the two headers of the mastery screens: one sums up all courses of a player, the other
 * shows a single course. Callers pass in figures that are already counted, and the headers put
 * them into labels, pictures and bars.
 */
#pragma once
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/mastery/CourseMasteryRow.h"
#include "features/social/ProfilePicController.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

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
    // AtOnce sets the bar without movement; Grows moves it on from the progress of the last
    // update.
    enum class Progress { AtOnce, Grows };
    void updateHeader(const CourseMasteryRowDataModel& row, int holes, int par, const std::string& date, Progress how);
    // CourseMasteryCard puts this bar into its row models, as the place where claimed points fly
    // to.
    ProgressBarController* getProgressBar() const { return courseProgressBar.get(); }
    static void describe(Fields<CourseMasteryCardHeaderController>& f);

private:
    // Left by the last updateHeader(), whichever course that was, so a change of course has to
    // begin with AtOnce.
    int lastProgress = 0;
    Ref<WebImage> courseImage;
    Ref<Label> courseNameText, courseHoles, coursePar, courseDate;
    Ref<ProgressBarController> courseProgressBar;
};

}
