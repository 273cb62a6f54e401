#include "features/equipment/mastery/CourseMasteryScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "core/text/ShortDate.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryPinInfoLoadData.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/social/SocialUserServiceApi.h"
#include "play/ui/CourseLogo.h"
#include "ui/localization/LocManager.h"
#include "ui/theme/GameColors.h"
#include "ui/theme/UISounds.h"
#include "ui/views/LockedWhile.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<CourseMasteryScreenController> courseMasteryScreenClass("CourseMasteryScreenController");

// An example: somebody who has played Heron Lake for some weeks.
const ViewExample courseMasteryExample(courseMasteryScreen, [] {
    using enum CourseMasteryTier;
    CourseMasteryProgress heron{.yardsHit = 18400, .yardsDriven = 9200, .feetPutt = 1220, .gir = 31, .holesPlayed = 52};
    heron.scoreCounts = {{-1, 11}, {0, 24}, {1, 14}, {2, 3}};
    heron.activeStreaks = {{-1, 1}, {0, 2}};
    heron.completedChallenges = {{"walk", SILVER},   {"pars", BRONZE},   {"birdies", BRONZE},
                                 {"steady", BRONZE}, {"drives", BRONZE}, {"greens", BRONZE}};
    heron.pendingClaims = {{"walk", SILVER}, {"greens", BRONZE}};
    CourseMasteryUserData mastery{.percentageCompleted = 6, .masteryPinCount = 3};
    mastery.courseProgress["heron"] = heron;
    player().courseMastery = std::make_shared<CourseMasteryUserData>(mastery);
    return ViewData(CourseMasteryLoadData());
});

// MASTERED has no challenges of its own: it means all three of these.
constexpr CourseMasteryTier TIERS[] = {CourseMasteryTier::BRONZE, CourseMasteryTier::SILVER, CourseMasteryTier::GOLD};

// The rows' templates in the blueprint.
constexpr const char *courseRow = "CourseRow", *tierHead = "TierHead", *challengeRow = "ChallengeRow",
                     *statHead = "StatHead", *statRow = "StatRow";

Color getRowColorByTier(CourseMasteryTier tier) {
    return tier == CourseMasteryTier::BRONZE   ? GameColors::courseMissionBronze
           : tier == CourseMasteryTier::SILVER ? GameColors::courseMissionSilver
                                               : GameColors::courseMissionGold;
}

int challengeTiersOf(const CourseMasteryInfo& course) {
    int count = 0;
    for (auto& challenge : course.challengeList) count += int(challenge.coursePoints.size());
    return count;
}

void tellOfMastery(const std::string& what) {
    AnalyticsUtils::post("enter-menu", {{"MENU", "MASTERY"}, {"WHAT", what}});
}

std::string rounded(float number) { return toText(std::int64_t(std::ceil(number)), NumberFormat::Thousands); }

}

void CourseMasteryScreenController::describe(Fields<CourseMasteryScreenController>& f) {
    f.inherit<UIScreen>();
    using S = CourseMasteryScreenController;
    f("courseMasteryHeader", &S::courseMasteryHeader), f("courseMasteryCardHeader", &S::courseMasteryCardHeader);
    f("cardTabs", &S::cardTabs), f("courseList", &S::courseList),
        f("courseCardChallengeList", &S::courseCardChallengeList);
    f("courseCardStatsList", &S::courseCardStatsList);
    f.event("onCardList", &S::onCardList), f.event("onCardView", &S::onCardView);
    f.event("onCardChallenges", &S::onCardChallenges);
    f.event("onCardStats", &S::onCardStats);
    f.event("onNoCourses", &S::onNoCourses), f.event("onHasCourses", &S::onHasCourses);
    f.event("onCoursesUnknown", &S::onCoursesUnknown);
    f.method("onCourseFilterDropdown", &S::onCourseFilterDropdown);
    f.method("onCardTab", &S::onCardTab);
    f.method("onMasteryPinBtn", &S::onMasteryPinBtn);
    f.method("onBack", &S::onBack);
    f.method("tryAgain", &S::tryAgain);
}

// --- coming and going

void CourseMasteryScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                              const ViewData& restoreState) {
    const auto* whom = data.as<CourseMasteryLoadData>();
    if (!whom) return loadPromise.reject(NonFatalException("Nobody said whose courses to show"));
    player = *whom;
    auto& users = getService<UserServiceApi>();
    const std::string own = users.getUserId().value_or("");
    if (player.userId.empty()) player.userId = own;
    isLocalUser = player.userId == own;
    globalGameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    hear<CourseMasteryUserDataUpdatedEvent>(this, [this](const CourseMasteryUserDataUpdatedEvent& event) {
        if (event.courseMasteryUserData) handleUpdate();
    });
    LocManager::instance()->onLocalizationUpdated.subscribe(this, [this] { showTexts(); });
    addLoadDependency(loadCourses());
    onCardList();
    UISounds::playSfx("sfx_UI_CrsCup_EventResultScoreOn");
    if (!player.userSummary)
        addLoadDependency(users.getUserSummary(player.userId).then(this, [this](const UserSummary& summary) {
            player.userSummary = summary;
        }));
    if (!player.socialUserInfo)
        addLoadDependency(getService<SocialUserServiceApi>()
                              .getSocialUserInfo(player.userId)
                              .then(this, [this](const SocialUserInfo& info) { player.socialUserInfo = info; }));
    tellOfMastery("MASTERY");
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// The screen opens in any case; without the courses it says so.
Promise<> CourseMasteryScreenController::loadCourses() {
    return getService<CourseMasteryServiceApi>()
        .getCourseMasteryInfo()
        .then(this,
              [this](const Map<std::string, CourseMasteryInfo>& courses) {
                  courseMasteryInfos = courses;
                  populateCoursesList();
              })
        .catchError(this, [this](const Failure&) { onCoursesUnknown(); });
}

void CourseMasteryScreenController::tryAgain() {
    (void)lockedWhile("CLAIM_MASTERY_LOCK", loadCourses()).then(this, [this] { updateOverviewHeader(); });
}

void CourseMasteryScreenController::afterLoad() {
    UIScreen::afterLoad();
    finishedLoading = true;
    updateOverviewHeader();
    if (const auto& settings = Game::player().clientSettings; !std::exchange(settings->hasViewedCourseMastery, true))
        getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
}

void CourseMasteryScreenController::showTexts() {
    if (!finishedLoading || courseMasteryInfos.empty()) return;
    populateCoursesList();
    updateOverviewHeader();
    if (isCardOpen) openCourse(viewingCourseCard);
}

void CourseMasteryScreenController::handleUpdate() {
    if (!isLocalUser || !finishedLoading || courseMasteryInfos.empty()) return;
    updateOverviewHeader();
    if (!viewingCourseCard) return;
    updateCourseCardProgress(*viewingCourseCard);
    updateCardMissionsList();
    updateCardHeader(CourseMasteryCardHeaderController::Progress::Grows);
}

void CourseMasteryScreenController::onBack() {
    if (!isCardOpen) return dismiss();
    isCardOpen = false;
    populateCoursesList();
    onCardList();
    UISounds::playSfx("sfx_UI_CrsCup_EventResultScoreOn");
}

void CourseMasteryScreenController::onMasteryPinBtn() {
    CourseMasteryPinInfoLoadData pin{.masteryPinTier = overview.masteryPinTier,
                                     .percentageCompleted = overview.percentageCompleted};
    if (isLocalUser) pin.masteryPinCount = Game::player().courseMastery->masteryPinCount;
    openWindow(courseMasteryPinInfoModal, pin);
}

// --- what the player has done

const CourseMasteryProgress* CourseMasteryScreenController::progressOn(const std::string& courseId) const {
    return isLocalUser ? Game::player().courseMastery->courseProgress.get(courseId) : nullptr;
}

bool CourseMasteryScreenController::isMastered(const CourseMasteryInfo& course) const {
    if (isLocalUser) {
        const auto* progress = progressOn(course.course);
        return progress && progress->courseComplete;
    }
    const int* done =
        player.courseMasterySummary ? player.courseMasterySummary->challengesCompleted.get(course.course) : nullptr;
    return done && *done >= challengeTiersOf(course);
}

bool CourseMasteryScreenController::passesFilter(const CourseMasteryInfo& course) const {
    return currentCourseFilter == CourseFilter::All ||
           isMastered(course) == (currentCourseFilter == CourseFilter::Mastered);
}

void CourseMasteryScreenController::updateOverviewHeader() {
    const auto& service = getService<CourseMasteryServiceApi>();
    overview = {};
    for (auto& [id, course] : courseMasteryInfos) {
        ++overview.courses.all;
        overview.tiers.all += int(std::size(TIERS));
        const auto challenges = service.getCourseMissionCompletion(course);
        const auto points = service.getCoursePointsCompletion(course);
        overview.challenges.all += challenges.second, overview.points.all += points.second;
        if (!isLocalUser) continue;
        overview.challenges.done += challenges.first, overview.points.done += points.first;
        overview.courses.done += isMastered(course);
        for (CourseMasteryTier tier : TIERS) overview.tiers.done += service.getTierCompleteForCourse(course, tier);
    }
    if (isLocalUser) {
        const auto& own = *Game::player().courseMastery;
        overview.masteryPinTier = own.masteryPinTier, overview.percentageCompleted = own.percentageCompleted;
    }
    if (const auto& summary = player.courseMasterySummary; !isLocalUser && summary) {
        for (auto& [id, count] : summary->challengesCompleted) overview.challenges.done += count;
        overview.points.done = summary->totalPoints, overview.courses.done = summary->coursesCompleted;
        overview.tiers.done = summary->tiersCompleted;
        overview.masteryPinTier = summary->masteryPinTier, overview.percentageCompleted = summary->percentageCompleted;
    }
    courseMasteryHeader->updateHeader(player.userSummary ? &*player.userSummary : nullptr,
                                      player.socialUserInfo ? &*player.socialUserInfo : nullptr, overview);
}

// --- the list of courses

void CourseMasteryScreenController::onCourseFilterDropdown(int newVal) {
    currentCourseFilter = CourseFilter(newVal);
    if (!courseMasteryInfos.empty()) populateCoursesList();
}

void CourseMasteryScreenController::populateCoursesList() {
    std::vector<QorGeneralData::Model> rows;
    for (auto& [id, course] : courseMasteryInfos) {
        const auto* config = globalGameData ? globalGameData->courseConfig.get(id) : nullptr;
        if (!config || !*config || !passesFilter(course)) continue;
        const auto row = std::make_shared<CourseMasteryRowDataModel>(courseRow);
        row->courseId = id, row->courseName = (*config)->getName();
        row->courseImageUrl = (*config)->asset.empty() ? "" : courseLogoUrl((*config)->asset);
        row->isLocalUser = isLocalUser;
        if (const auto* progress = progressOn(id)) row->claimableItems = progress->getClaimableItems();
        row->onCourseCardBtn = [self = Ref<CourseMasteryScreenController>(*this),
                                weak = std::weak_ptr<CourseMasteryRowDataModel>(row)] {
            if (const auto course = weak.lock(); self && course) self->openCourse(course);
        };
        updateCourseCardProgress(*row);
        rows.push_back(row);
    }
    std::ranges::stable_sort(rows, {}, [](const QorGeneralData::Model& row) {
        return std::string_view(static_cast<const CourseMasteryRowDataModel&>(*row).courseName);
    });
    rows.empty() ? onNoCourses() : onHasCourses();
    courseList->data.ResetItems(std::move(rows));
}

// The player's own progress counts points, since the card shows what each challenge pays. Of others only the number of
// challenges is known.
void CourseMasteryScreenController::updateCourseCardProgress(CourseMasteryRowDataModel& row) const {
    const CourseMasteryInfo& course = *courseMasteryInfos.get(row.courseId);
    const auto& service = getService<CourseMasteryServiceApi>();
    if (isLocalUser) {
        const auto points = service.getCoursePointsCompletion(course);
        row.progress = points.first, row.maxProgress = points.second;
    } else {
        const int* done =
            player.courseMasterySummary ? player.courseMasterySummary->challengesCompleted.get(row.courseId) : nullptr;
        row.progress = done ? *done : 0, row.maxProgress = challengeTiersOf(course);
    }
    const float share = row.maxProgress > 0 ? float(row.progress) / float(row.maxProgress) * 100 : 0;
    row.courseDivision =
        CourseMasteryServiceApi::getLocalizedMasteryPinLevel(service.getMasteryTierByPercentComplete(share));
}

// --- the card of one course

void CourseMasteryScreenController::openCourse(std::shared_ptr<CourseMasteryRowDataModel> course) {
    isCardOpen = true;
    viewingCourseCard = std::move(course);
    onCardView();
    cardTabs->select(0);
    onCardTab(0);
    updateCardHeader(CourseMasteryCardHeaderController::Progress::AtOnce);
    tellOfMastery("COURSE " + viewingCourseCard->courseId);
    setupCardMissionsList();
    setupCardStatsList();
}

void CourseMasteryScreenController::onCardTab(int tab) { tab == 0 ? onCardChallenges() : onCardStats(); }

void CourseMasteryScreenController::updateCardHeader(CourseMasteryCardHeaderController::Progress how) {
    const CourseConfigItem& config = **globalGameData->courseConfig.get(viewingCourseCard->courseId);
    int par = 0;
    for (auto& hole : config.holeInfos) par += hole.par;
    courseMasteryCardHeader->updateHeader(*viewingCourseCard, int(config.holeInfos.size()), par,
                                          shortDate(config.dateAdded), how);
}

CourseMasteryScreenController::TierCount CourseMasteryScreenController::countClaimed(const CourseMasteryInfo& course,
                                                                                     CourseMasteryTier tier) const {
    const auto* progress = progressOn(course.course);
    TierCount count;
    for (auto& challenge : course.challengeList) {
        if (!challenge.coursePoints.contains(tier)) continue;
        ++count.total;
        count.done += progress && progress->hasClaimed(challenge.id, tier);
    }
    return count;
}

// For each tier: its head, the challenges that are not claimed yet, and the reward for all of them until it is claimed.
void CourseMasteryScreenController::setupCardMissionsList() {
    const std::string& id = viewingCourseCard->courseId;
    const CourseMasteryInfo& course = *courseMasteryInfos.get(id);
    const auto* progress = progressOn(id);
    challengeTierClaimRows.clear(), claimRows.clear();
    std::vector<QorGeneralData::Model> rows;
    auto add = [&](const char* templateName, CourseMasteryTier tier, std::string label) {
        const auto row = std::make_shared<CourseMasteryMissionRowDataModel>(templateName);
        row->label = std::move(label), row->tier = tier, row->courseId = id;
        row->rowBgColor = getRowColorByTier(tier);
        row->courseProgressBar = courseMasteryCardHeader->getProgressBar(), row->hud = node();
        row->onClaimed = [self = Ref<CourseMasteryScreenController>(*this)] {
            if (self) self->markNextClaim();
        };
        rows.push_back(row);
        return row;
    };
    for (CourseMasteryTier tier : TIERS) {
        const std::string tierName = CourseMasteryServiceApi::getLocalizedMasteryPinLevel(tier);
        add(tierHead, tier, tierName);
        for (auto& challenge : course.challengeList) {
            if (!challenge.coursePoints.contains(tier) || (progress && progress->hasClaimed(challenge.id, tier)))
                continue;
            const int* required = challenge.requirements.get(tier);
            const auto row = add(challengeRow, tier, challenge.getLocalizedDescription(tier));
            row->challengeId = challenge.id;
            row->progress = progress ? course.getProgress(challenge.id, *progress, tier) : 0;
            row->maxProgress = float(required ? *required : 0);
            row->coursePointsReward = *challenge.coursePoints.get(tier);
            row->claimable = progress && progress->isPending(challenge.id, tier);
            claimRows.push_back(row);
        }
        const auto [done, total] = countClaimed(course, tier);
        if (progress && done >= total && !std::ranges::count(progress->pendingTierRewards, tier)) continue;
        const auto row = add(challengeRow, tier, translate("mastery", "challenge.reward", {{"tier", tierName}}));
        row->progress = float(done), row->maxProgress = float(total);
        row->claimable = done == total, row->isRewardRow = true;
        challengeTierClaimRows[tier] = row;
        claimRows.push_back(row);
    }
    markNextClaim();
    courseCardChallengeList->data.ResetItems(std::move(rows));
}

void CourseMasteryScreenController::updateCardMissionsList() {
    const CourseMasteryInfo& course = *courseMasteryInfos.get(viewingCourseCard->courseId);
    if (!progressOn(course.course)) return;
    for (auto& [tier, row] : challengeTierClaimRows) {
        const auto [done, total] = countClaimed(course, tier);
        const float oldProgress = std::exchange(row->progress, float(done));
        row->maxProgress = float(total), row->claimable = done == total;
        row->onDataUpdated(oldProgress);
    }
    markNextClaim();
}

// The flag stands on the first row that can be claimed.
void CourseMasteryScreenController::markNextClaim() {
    bool isFound = false;
    for (auto& row : claimRows) {
        const bool isNext = !isFound && row->claimable && !row->hasBeenClaimed;
        isFound |= isNext;
        if (std::exchange(row->isNext, isNext) != isNext) row->onDataUpdated({});
    }
}

void CourseMasteryScreenController::setupCardStatsList() {
    const auto* found = progressOn(viewingCourseCard->courseId);
    const CourseMasteryProgress progress = found ? *found : CourseMasteryProgress();
    std::vector<QorGeneralData::Model> rows;
    auto add = [&](const char* templateName, const char* file, const char* key, std::string stat = {}) {
        rows.push_back(std::make_shared<CourseMasteryCardStatRowDataModel>(templateName, translate(file, key), stat));
    };
    auto holesAt = [&](int score) {
        const int* count = progress.scoreCounts.get(score);
        return rounded(float(count ? *count : 0));
    };
    add(statHead, "pins", "mastery.stat.title-totals");
    add(statRow, "pins", "mastery.stat.pars", holesAt(0));
    add(statRow, "profile", "label.birdies", holesAt(-1));
    add(statRow, "profile", "label.eagles", holesAt(-2));
    add(statRow, "profile", "label.albatrosses", holesAt(-3));
    add(statRow, "pins", "mastery.stat.yardsHit", rounded(progress.yardsHit));
    add(statRow, "pins", "mastery.stat.yardsDriven", rounded(progress.yardsDriven));
    add(statRow, "pins", "mastery.stat.feetPutt", rounded(progress.feetPutt));
    add(statRow, "pins", "mastery.stat.gir", rounded(float(progress.gir)));
    add(statRow, "pins", "mastery.stat.ace", rounded(float(progress.ace)));
    add(statRow, "pins", "mastery.stat.holesPlayed", rounded(float(progress.holesPlayed)));
    add(statHead, "pins", "mastery.stat.title-streaks");
    add(statRow, "pins", "mastery.stat.parStreak", rounded(float(progress.getStreakAtOrBelow(0))));
    add(statRow, "pins", "mastery.stat.birdieStreak", rounded(float(progress.getStreakAtOrBelow(-1))));
    add(statRow, "pins", "mastery.stat.eagleStreak", rounded(float(progress.getStreakAtOrBelow(-2))));
    courseCardStatsList->data.ResetItems(std::move(rows));
}

}
