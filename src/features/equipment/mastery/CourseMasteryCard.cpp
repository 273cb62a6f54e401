/*
 * Fills the card of one course with two lists: the challenges to claim, tier by tier, and the
 * player's figures. open() takes a copy of the course and builds both lists anew; follow() keeps
 * the rows and refreshes only the tier rewards, the flag and the header. The row models are shared
 * by rows, challengeTierClaimRows and the scroll list, so a change to a model reaches the screen
 * through its onDataUpdated. In the other direction a paid claim calls onClaimed, which moves the
 * flag on.
 */
#include "features/equipment/mastery/CourseMasteryCard.h"

#include "account/UserServiceApi.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "ui/theme/GameColors.h"
#include "ui/views/UIScreen.h"

namespace Game {

namespace {

const ComponentClass<CourseMasteryCard> courseMasteryCardClass("CourseMasteryCard");

// The rows' templates in the blueprint.
constexpr const char *tierHead = "TierHead", *challengeRow = "ChallengeRow", *statHead = "StatHead",
                     *statRow = "StatRow";

Color getRowColorByTier(CourseMasteryTier tier) {
    if (tier == CourseMasteryTier::BRONZE) return GameColors::courseMissionBronze;
    return tier == CourseMasteryTier::SILVER ? GameColors::courseMissionSilver : GameColors::courseMissionGold;
}

}

void CourseMasteryCard::describe(Fields<CourseMasteryCard>& f) {
    using C = CourseMasteryCard;
    f("courseMasteryCardHeader", &C::courseMasteryCardHeader), f("cardTabs", &C::cardTabs);
    f("courseCardChallengeList", &C::courseCardChallengeList), f("courseCardStatsList", &C::courseCardStatsList);
    f.event("onCardChallenges", &C::onCardChallenges), f.event("onCardStats", &C::onCardStats);
    f.method("onCardTab", &C::onCardTab);
}

void CourseMasteryCard::open(const CourseMasteryInfo& opened, const CourseMasteryRowDataModel& row) {
    // Has to come first: progress(), the header and both lists all read the stored course.
    course = opened;
    cardTabs->select(0);
    onCardTab(0);
    updateCardHeader(row, CourseMasteryCardHeaderController::Progress::AtOnce);
    setupCardMissionsList();
    setupCardStatsList();
}

// Challenge rows keep the progress they were built with; only the reward rows are counted again.
// The bar of the header grows from the progress it showed last.
void CourseMasteryCard::follow(const CourseMasteryRowDataModel& row) {
    updateCardMissionsList();
    updateCardHeader(row, CourseMasteryCardHeaderController::Progress::Grows);
}

void CourseMasteryCard::onCardTab(int tab) { tab == 0 ? onCardChallenges() : onCardStats(); }

const CourseMasteryProgress& CourseMasteryCard::progress() const {
    return player().courseMastery->progressOn(course.course);
}

void CourseMasteryCard::updateCardHeader(const CourseMasteryRowDataModel& row,
                                         CourseMasteryCardHeaderController::Progress how) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The course must be in courseConfig, because the entry is dereferenced directly.
    const CourseConfigItem& config = **gameData->courseConfig.get(course.course);
    int par = 0;
    // The par of the course is the sum over its holes: four of par 3, ten of par 4 and four of par
    // 5 make 72.
    for (auto& hole : config.holeInfos) par += hole.par;
    courseMasteryCardHeader->updateHeader(row, int(config.holeInfos.size()), par, shortDate(config.dateAdded), how);
}

// --- the challenges

// For each tier: its head, the challenges that are not claimed yet, and the reward for all of them until it is claimed.
void CourseMasteryCard::setupCardMissionsList() {
    // Both are emptied together: a row left in the map would make addNewRewards() pass over its
    // tier, although the list no longer shows it.
    rows.clear(), challengeTierClaimRows.clear();
    for (CourseMasteryTier tier : challengeTiers) {
        rows.push_back(newRow(tierHead, tier, CourseMasteryServiceApi::getLocalizedMasteryPinLevel(tier)));
        for (auto& challenge : course.challengeList)
            if (challenge.coursePoints.contains(tier) && !progress().hasClaimed(challenge.id, tier))
                rows.push_back(rowOf(challenge, tier));
        // Either condition is enough: a reward that is still pending keeps its row even when
        // isClaimed() already says yes for the tier.
        if (!course.isClaimed(tier, progress()) || std::ranges::count(progress().pendingTierRewards, tier))
            rows.push_back(challengeTierClaimRows[tier] = rewardRowOf(tier));
    }
    markNextClaim();
    courseCardChallengeList->data.ResetItems(std::vector<QorGeneralData::Model>(rows.begin(), rows.end()));
}

CourseMasteryCard::Row CourseMasteryCard::newRow(const char* templateName, CourseMasteryTier tier, std::string label) {
    const auto row = std::make_shared<CourseMasteryMissionRowDataModel>(templateName);
    row->label = std::move(label), row->tier = tier, row->courseId = course.course;
    row->rowBgColor = getRowColorByTier(tier);
    row->courseProgressBar = courseMasteryCardHeader->getProgressBar();
    // The card must stand below a UIScreen, since the result is used at once. Its node is the one
    // in which the claimed points fly.
    row->hud = node().findAbove<UIScreen>()->node();
    // A claim under way holds the row model, which may thus outlive the card; the card is tested
    // before it is called.
    row->onClaimed = [self = Ref<CourseMasteryCard>(*this)] {
        if (self) self->markNextClaim();
    };
    return row;
}

CourseMasteryCard::Row CourseMasteryCard::rowOf(const CourseMasteryInfo::Challenge& challenge, CourseMasteryTier tier) {
    const Row row = newRow(challengeRow, tier, challenge.getLocalizedDescription(tier));
    row->challengeId = challenge.id;
    row->progress = course.getProgress(challenge.id, progress(), tier);
    row->maxProgress = float(challenge.requirements.valueOr(tier));
    // The tier is known to be there: setupCardMissionsList() asks coursePoints.contains(tier)
    // before it calls this.
    row->coursePointsReward = *challenge.coursePoints.get(tier);
    row->claimable = progress().isPending(challenge.id, tier);
    return row;
}

CourseMasteryCard::Row CourseMasteryCard::rewardRowOf(CourseMasteryTier tier) {
    const std::string tierName = CourseMasteryServiceApi::getLocalizedMasteryPinLevel(tier);
    const Row row = newRow(challengeRow, tier, translate("mastery", "challenge.reward", {{"tier", tierName}}));
    row->isRewardRow = true;
    // Gives the new row its progress, its maximum and its claimable mark before anyone shows it.
    countClaimed(*row);
    return row;
}

// Only what the player has claimed counts: what is done and not claimed is still to come. The reward may have to wait
// for those of lower tiers.
void CourseMasteryCard::countClaimed(CourseMasteryMissionRowDataModel& rewardRow) const {
    // With five challenges in the tier, three claimed and a fourth only done, the row shows 3 of
    // 5.
    int claimed = 0, all = 0;
    for (auto& challenge : course.challengeList) {
        if (!challenge.coursePoints.contains(rewardRow.tier)) continue;
        ++all;
        claimed += progress().hasClaimed(challenge.id, rewardRow.tier);
    }
    rewardRow.progress = float(claimed), rewardRow.maxProgress = float(all);
    // Taken from the pending rewards and not from the count, so a full bar alone does not make the
    // reward claimable.
    rewardRow.claimable = std::ranges::count(progress().pendingTierRewards, rewardRow.tier) > 0;
}

// That of a higher tier had no row while it waited for the lower ones.
void CourseMasteryCard::addNewRewards() {
    for (CourseMasteryTier tier : progress().pendingTierRewards) {
        if (challengeTierClaimRows.contains(tier)) continue;
        // Rows stand in rising order of tiers, so the first row of a higher tier marks the end of
        // this one. A silver reward goes just before the head of gold; for gold nothing is found
        // and it goes to the very end.
        const auto next = std::ranges::find_if(rows, [tier](const Row& row) { return row->tier > tier; });
        const Row row = challengeTierClaimRows[tier] = rewardRowOf(tier);
        // The list is told before rows changes, because insert() may move the vector and next
        // would no longer give the right index.
        courseCardChallengeList->data.InsertItems(int(next - rows.begin()), {row});
        rows.insert(next, row);
    }
}

void CourseMasteryCard::updateCardMissionsList() {
    addNewRewards();
    for (auto& [tier, row] : challengeTierClaimRows) {
        // The old count goes along with the update, so that the bar grows from it instead of
        // jumping.
        const float before = row->progress;
        countClaimed(*row);
        row->onDataUpdated(before);
    }
    markNextClaim();
}

// The flag stands on the first row that can be claimed.
void CourseMasteryCard::markNextClaim() {
    // Claimed rows stay in the list and stay claimable, so they have to be passed over by
    // hasBeenClaimed.
    const auto next = std::ranges::find_if(rows, [](const Row& row) { return row->claimable && !row->hasBeenClaimed; });
    for (auto& row : rows) {
        const bool isNext = next != rows.end() && row == *next;
        // Only rows whose mark changes are drawn again, at most two: the one that loses the flag
        // and the one that gets it. The empty value sets their bars without movement.
        if (std::exchange(row->isNext, isNext) != isNext) row->onDataUpdated({});
    }
}

// --- the figures

void CourseMasteryCard::setupCardStatsList() {
    const CourseMasteryProgress& counted = progress();
    std::vector<QorGeneralData::Model> figures;
    const auto addHead = [&](const char* key) {
        figures.push_back(std::make_shared<CourseMasteryCardStatRowDataModel>(statHead, translate("pins", key)));
    };
    const auto add = [&](const char* file, const char* key, auto number) {
        // Parts of a yard or foot are rounded up: 1234.2 is shown as 1,235. Whole counts stay as
        // they are.
        const std::string rounded = toText(std::int64_t(std::ceil(number)), NumberFormat::Thousands);
        figures.push_back(std::make_shared<CourseMasteryCardStatRowDataModel>(statRow, translate(file, key), rounded));
    };
    addHead("mastery.stat.title-totals");
    // The keys of scoreCounts are strokes against par: 0 is a par, -1 a birdie, -2 an eagle, -3 an
    // albatross.
    add("pins", "mastery.stat.pars", counted.scoreCounts.valueOr(0));
    add("profile", "label.birdies", counted.scoreCounts.valueOr(-1));
    add("profile", "label.eagles", counted.scoreCounts.valueOr(-2));
    add("profile", "label.albatrosses", counted.scoreCounts.valueOr(-3));
    add("pins", "mastery.stat.yardsHit", counted.yardsHit);
    add("pins", "mastery.stat.yardsDriven", counted.yardsDriven);
    add("pins", "mastery.stat.feetPutt", counted.feetPutt);
    add("pins", "mastery.stat.gir", counted.gir);
    add("pins", "mastery.stat.ace", counted.ace);
    add("pins", "mastery.stat.holesPlayed", counted.holesPlayed);
    addHead("mastery.stat.title-streaks");
    // The limits are on the same scale as above, strokes against par.
    add("pins", "mastery.stat.parStreak", counted.getStreakAtOrBelow(0));
    add("pins", "mastery.stat.birdieStreak", counted.getStreakAtOrBelow(-1));
    add("pins", "mastery.stat.eagleStreak", counted.getStreakAtOrBelow(-2));
    courseCardStatsList->data.ResetItems(std::move(figures));
}

}
