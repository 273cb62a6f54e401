/*
 * Shows how far one player has mastered each course, as a list from which a card opens for a
 * single course. beginLoad settles whose courses are meant and starts the requests; loadCourses
 * fills courseMasteryInfos and the list, and afterLoad fills the header. Own progress is read
 * afresh from player().courseMastery, somebody else's from the summary in shown, and isLocalUser
 * chooses between the two. viewingCourseCard tells whether a card or the list is in view:
 * openCourse sets it, onBack clears it. Rows can be built only once globalGameData is set.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryWindows.h"
#include "features/equipment/mastery/CourseMasteryCard.h"
#include "features/social/SocialUserServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "play/ui/CourseLogo.h"
#include "ui/localization/LocManager.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

// WHAT is "MASTERY" when the screen opens and "COURSE " with the id when a card does, as in
// "COURSE heron".
void tellOfMastery(const std::string& what) {
    AnalyticsUtils::post("enter-menu", {{"MENU", "MASTERY"}, {"WHAT", what}});
}

// How far a player has mastered each course: a list of all. The player's own open, each with its card.
class CourseMasteryScreenController : public UIScreen {
public:
    using LoadData = CourseMasteryLoadData;
    // The dropdown's index is cast straight to this type, so its options must stand in the same
    // order: 0 is All, 1 Mastered, 2 NotMastered.
    enum class CourseFilter { All, Mastered, NotMastered };

    void onCourseFilterDropdown(int newVal) {
        currentCourseFilter = CourseFilter(newVal);
        // With no courses loaded the choice is only remembered. Filling the list now would raise
        // onNoCourses, even where loading had failed and onCoursesUnknown is what holds.
        if (!courseMasteryInfos.empty()) populateCoursesList();
    }

    void onMasteryPinBtn() {
        // The tier and percentage come from the overview that the header last showed, so the
        // window agrees with it. The number of pins is known for the player alone and keeps its
        // default for anybody else.
        CourseMasteryPinInfoLoadData pin{.masteryPinTier = overview.masteryPinTier,
                                         .percentageCompleted = overview.percentageCompleted};
        if (isLocalUser) pin.masteryPinCount = player().courseMastery->masteryPinCount;
        openWindow(courseMasteryPinInfoModal, pin);
    }

    // From a course to the list, from there away.
    void onBack() {
        if (!viewingCourseCard) return dismiss();
        viewingCourseCard = nullptr;
        // handleUpdate renews the open card but not the list, so the rows are built again here to
        // show what was gained or claimed on the card.
        populateCoursesList();
        onCardList();
        UISounds::playSfx("sfx_UI_CrsCup_EventResultScoreOn");
    }

    Promise<> onBackButton() override {
        onBack();
        return Promise<>::resolved();
    }

    // To load the courses.
    void tryAgain() {
        (void)lockedWhile("CLAIM_MASTERY_LOCK", loadCourses()).then(this, [this] { updateOverviewHeader(); });
    }

    // The order matters: userId and isLocalUser must be settled, and globalGameData fetched,
    // before loadCourses, because its answer builds rows from all three.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* whom = data.as<CourseMasteryLoadData>();
        if (!whom) return loadPromise.reject(NonFatalException("Nobody said whose courses to show"));
        shown = *whom;
        const std::string& own = player().id;
        // No id means the player's own courses, so a caller can open the screen with empty load
        // data.
        if (shown.userId.empty()) shown.userId = own;
        isLocalUser = shown.userId == own;
        globalGameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        // The event serves only as a signal, and one without data is ignored. The figures
        // themselves are read from player().courseMastery.
        hear<CourseMasteryUserDataUpdatedEvent>(this, [this](const CourseMasteryUserDataUpdatedEvent& event) {
            if (event.courseMasteryUserData) handleUpdate();
        });
        LocManager::instance()->onLocalizationUpdated.subscribe(this, [this] { showTexts(); });
        addLoadDependency(loadCourses());
        onCardList();
        UISounds::playSfx("sfx_UI_CrsCup_EventResultScoreOn");
        // A caller that already has the summary or the social info passes it along and saves the
        // request. What is fetched is stored in shown, where updateOverviewHeader looks for it.
        if (!shown.userSummary)
            addLoadDependency(getService<UserServiceApi>()
                                  .getUserSummary(shown.userId)
                                  .then(this, [this](const UserSummary& summary) { shown.userSummary = summary; }));
        if (!shown.socialUserInfo)
            addLoadDependency(getService<SocialUserServiceApi>()
                                  .getSocialUserInfo(shown.userId)
                                  .then(this, [this](const SocialUserInfo& info) { shown.socialUserInfo = info; }));
        tellOfMastery("MASTERY");
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    // The header waits until here because it needs the user summary and social info besides the
    // courses. finishedLoading then lets showTexts and handleUpdate through, which would otherwise
    // draw from half of the data.
    void afterLoad() override {
        UIScreen::afterLoad();
        finishedLoading = true;
        updateOverviewHeader();
        // This is the flag that hasMasteryNews reads, so the visit takes away the part of the
        // badge that stands for a first visit; claimable items keep it lit.
        noteVisit(&GlobalSettings::hasViewedCourseMastery);
    }

    static void describe(Fields<CourseMasteryScreenController>& f) {
        f.inherit<UIScreen>();
        using S = CourseMasteryScreenController;
        f("courseMasteryHeader", &S::courseMasteryHeader), f("card", &S::card), f("courseList", &S::courseList);
        f.event("onCardList", &S::onCardList), f.event("onCardView", &S::onCardView);
        f.event("onNoCourses", &S::onNoCourses), f.event("onHasCourses", &S::onHasCourses);
        f.event("onCoursesUnknown", &S::onCoursesUnknown);
        f.method("onCourseFilterDropdown", &S::onCourseFilterDropdown);
        f.method("onMasteryPinBtn", &S::onMasteryPinBtn);
        f.method("onBack", &S::onBack);
        f.method("tryAgain", &S::tryAgain);
    }

private:
    // The screen opens in any case; without the courses it says so.
    Promise<> loadCourses() {
        // The failure is caught here, so the promise given to addLoadDependency still resolves and
        // the screen can open. courseMasteryInfos then keeps what it held before.
        return getService<CourseMasteryServiceApi>()
            .getCourseMasteryInfo()
            .then(this,
                  [this](const Map<std::string, CourseMasteryInfo>& courses) {
                      courseMasteryInfos = courses;
                      populateCoursesList();
                  })
            .catchError(this, [this](const Failure&) { onCoursesUnknown(); });
    }

    // Rebuilds whatever holds translated text: the rows with their names and tiers, the header,
    // and the open card, which gets a new row through openCourse.
    void showTexts() {
        if (!finishedLoading || courseMasteryInfos.empty()) return;
        populateCoursesList();
        updateOverviewHeader();
        if (viewingCourseCard) openCourse(viewingCourseCard->courseId);
    }

    // Somebody else's figures don't depend on the player's own mastery, so the event changes
    // nothing for them. The open card's row is updated in place before the card is told to follow
    // it.
    void handleUpdate() {
        if (!isLocalUser || !finishedLoading || courseMasteryInfos.empty()) return;
        updateOverviewHeader();
        if (!viewingCourseCard) return;
        updateCourseCardProgress(*viewingCourseCard);
        card->follow(*viewingCourseCard);
    }

    // Empty for anybody else.
    const CourseMasteryProgress& progressOn(const std::string& courseId) const {
        // It is static because a reference into it is returned and must outlive the call.
        static const CourseMasteryUserData unknown;
        return (isLocalUser ? *player().courseMastery : unknown).progressOn(courseId);
    }

    // Without a summary, or for a course that it doesn't list, the count is 0.
    int challengesDoneByOther(const std::string& courseId) const {
        const auto& summary = shown.courseMasterySummary;
        return summary ? summary->challengesCompleted.valueOr(courseId) : 0;
    }

    // For somebody else only a count is known, so it is held against the course's total, which
    // claimsOf gives even for empty progress. Of 30 tiers, 30 done is mastered and 29 is not.
    bool isMastered(const CourseMasteryInfo& course) const {
        return isLocalUser ? progressOn(course.course).courseComplete
                           : challengesDoneByOther(course.course) >= course.claimsOf({}).allTiers;
    }

    bool passesFilter(const CourseMasteryInfo& course) const {
        // Under NotMastered the right side is false, so a course passes exactly when isMastered is
        // false too.
        return currentCourseFilter == CourseFilter::All ||
               isMastered(course) == (currentCourseFilter == CourseFilter::Mastered);
    }

    // Starts from zero each time, so repeated calls don't add up. The loop counts every loaded
    // course whatever the filter; a bool adds 1 or 0 to the done counts.
    void updateOverviewHeader() {
        overview = {};
        for (auto& [id, course] : courseMasteryInfos) {
            const auto claims = course.claimsOf(progressOn(id));
            overview.challenges.done += claims.tiers, overview.challenges.all += claims.allTiers;
            overview.points.done += claims.points, overview.points.all += claims.allPoints;
            overview.courses.done += isMastered(course), ++overview.courses.all;
            for (CourseMasteryTier tier : challengeTiers)
                overview.tiers.done += course.isClaimed(tier, progressOn(id)), ++overview.tiers.all;
        }
        if (isLocalUser) {
            const auto& own = *player().courseMastery;
            overview.masteryPinTier = own.masteryPinTier, overview.percentageCompleted = own.percentageCompleted;
        } else if (const auto& summary = shown.courseMasterySummary) {
            // For somebody else the loop ran on empty progress, so its totals hold but what is
            // done must come from the summary. Challenges are summed over the courses; points,
            // courses and tiers replace the loop's figures.
            for (auto& [id, count] : summary->challengesCompleted) overview.challenges.done += count;
            overview.points.done = summary->totalPoints, overview.courses.done = summary->coursesCompleted;
            overview.tiers.done = summary->tiersCompleted;
            overview.masteryPinTier = summary->masteryPinTier,
            overview.percentageCompleted = summary->percentageCompleted;
        }
        courseMasteryHeader->updateHeader(shown.userSummary ? &*shown.userSummary : nullptr,
                                          shown.socialUserInfo ? &*shown.socialUserInfo : nullptr, overview);
    }

    void populateCoursesList() {
        std::vector<std::shared_ptr<CourseMasteryRowDataModel>> rows;
        // A course that the game data doesn't know is left out, since rowOf reads its
        // configuration without checking that it is there.
        for (auto& [id, course] : courseMasteryInfos)
            if (globalGameData->courseConfig.contains(id) && passesFilter(course)) rows.push_back(rowOf(id));
        // Sorted by the name shown, not the id; courses of equal name keep the order of the map.
        std::ranges::stable_sort(rows, {}, [](auto& row) -> const std::string& { return row->courseName; });
        rows.empty() ? onNoCourses() : onHasCourses();
        courseList->data.ResetItems(std::vector<QorGeneralData::Model>(rows.begin(), rows.end()));
    }

    // Makes a new row at each call, so the row of an open card is separate from the one in the
    // list. The course must be in both courseConfig and courseMasteryInfos.
    std::shared_ptr<CourseMasteryRowDataModel> rowOf(const std::string& courseId) {
        const CourseConfigItem& config = **globalGameData->courseConfig.get(courseId);
        const auto row = std::make_shared<CourseMasteryRowDataModel>("CourseRow");
        row->courseId = courseId, row->courseName = config.getName();
        row->courseImageUrl = config.asset.empty() ? "" : courseLogoUrl(config.asset);
        row->isLocalUser = isLocalUser;
        row->claimableItems = progressOn(courseId).getClaimableItems();
        // The row holds a Ref and tests it, so a tap does nothing once the screen is gone. The id
        // is captured by value and doesn't depend on the row.
        row->onCourseCardBtn = [self = Ref<CourseMasteryScreenController>(*this), courseId] {
            if (self) self->openCourse(courseId);
        };
        // Comes after courseId is set, because the progress is looked up by it.
        updateCourseCardProgress(*row);
        return row;
    }

    // The player's own progress counts points, since the card shows what each challenge pays. Of others only the number
    // of challenges is known.
    void updateCourseCardProgress(CourseMasteryRowDataModel& row) const {
        const auto claims = courseMasteryInfos.get(row.courseId)->claimsOf(progressOn(row.courseId));
        row.progress = isLocalUser ? claims.points : challengesDoneByOther(row.courseId);
        row.maxProgress = isLocalUser ? claims.allPoints : claims.allTiers;
        // The cast comes before the division, since whole numbers would give 0 for anything
        // unfinished: 1200 of 3600 points gives about 33.3. A course with nothing to gain counts
        // as 0 and isn't divided by.
        const float share = row.maxProgress > 0 ? float(row.progress) / float(row.maxProgress) * 100 : 0;
        row.courseDivision = CourseMasteryServiceApi::getLocalizedMasteryPinLevel(
            getService<CourseMasteryServiceApi>().getMasteryTierByPercentComplete(share));
    }

    // Takes the id by value on purpose: showTexts passes the one inside viewingCourseCard, and the
    // next line replaces that row while the id is still needed.
    void openCourse(std::string courseId) {
        viewingCourseCard = rowOf(courseId);
        onCardView();
        card->open(*courseMasteryInfos.get(courseId), *viewingCourseCard);
        tellOfMastery("COURSE " + courseId);
    }

    Map<std::string, CourseMasteryInfo> courseMasteryInfos;  // by the course's id
    // Begins as a copy of the load data; beginLoad fills in an empty userId, and the requests add
    // the summaries that were not passed along.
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
const ComponentClass<CourseMasteryScreenController> courseMasteryScreenClass("CourseMasteryScreenController");

// An example: somebody who has played Heron Lake for some weeks.
const ViewExample courseMasteryExample(courseMasteryScreen, [] {
    using enum CourseMasteryTier;
    CourseMasteryProgress heron{.yardsHit = 18400, .yardsDriven = 9200, .feetPutt = 1220, .gir = 31, .holesPlayed = 52};
    // The counts add up to holesPlayed: 11 + 24 + 14 + 3 = 52. Keep them in step when changing the
    // example.
    heron.scoreCounts = {{-1, 11}, {0, 24}, {1, 14}, {2, 3}};
    heron.activeStreaks = {{-1, 1}, {0, 2}};
    heron.completedChallenges = {{"walk", SILVER},   {"pars", BRONZE},   {"birdies", BRONZE},
                                 {"steady", BRONZE}, {"drives", BRONZE}, {"greens", BRONZE}};
    // Each entry repeats a tier from completedChallenges, so the example has challenges that are
    // done but still wait to be claimed.
    heron.pendingClaims = {{"walk", SILVER}, {"greens", BRONZE}};
    CourseMasteryUserData mastery{.percentageCompleted = 6, .masteryPinCount = 3};
    mastery.courseProgress["heron"] = heron;
    player().courseMastery = std::make_shared<CourseMasteryUserData>(mastery);
    // The load data names nobody, so beginLoad falls back to the player, whose mastery was set
    // just above.
    return ViewData(CourseMasteryLoadData());
});

}

}
