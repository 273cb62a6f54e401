/*
 * Answers the client's calls about course mastery and carries progress from played holes to
 * rewards. A hole is counted into the player's progress on its course; claiming a finished
 * challenge gives points and may complete a tier, whose reward is then claimed by a second call.
 * Reading goes through progressOn, while changes go through masteryOf, which also puts the data in
 * the answer's sideband. The totals are worked out afresh from all courses by addUp, so it has to
 * run after progress has changed through a claim.
 */
#include "features/equipment/server/GearPage.h"
#include "features/equipment/server/MasteryCount.h"
#include "features/equipment/service/CourseMasteryCommands.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

using CourseProgress = CourseMasteryProgress;
using Courses = Map<std::string, CourseMasteryInfo>;

// A tier is only complete after those below it.
void rewardTiers(const CourseMasteryInfo& course, CourseProgress& progress) {
    auto isIn = [&](CourseMasteryTier tier) {
        return std::ranges::any_of(course.challengeList,
                                   [tier](auto& challenge) { return challenge.requirements.contains(tier); });
    };
    // Relies on masteryTiers running from low to high: the first tier with something unclaimed
    // ends the walk, and the higher ones wait.
    for (CourseMasteryTier tier : masteryTiers) {
        // A tier that no challenge has is passed over instead of blocking the rest. One already
        // reached is passed over too, so its reward is not queued again.
        if (!isIn(tier) || (progress.highestTierCompleted && *progress.highestTierCompleted >= tier)) continue;
        if (!course.isClaimed(tier, progress)) return;
        progress.highestTierCompleted = tier;
        progress.pendingTierRewards.push_back(tier);
    }
    // Reached only when no tier ended the walk. A course with silver claimed but gold open returns
    // before this.
    progress.courseComplete = true;
}

const CourseProgress& progressOn(const std::string& courseId, const ServerCall& call) {
    // Stands in for a player without mastery data, so that reading creates nothing. It is static
    // because the returned reference may point into it.
    static const CourseMasteryUserData none;
    const auto& mastery = call.player.get<User>().courseMastery;
    return (mastery ? *mastery : none).progressOn(courseId);
}

// To change it; the client hears of that.
std::shared_ptr<CourseMasteryUserData> masteryOf(ServerCall& call) {
    auto& mastery = call.player.change<User>().courseMastery;
    // The reference above leads into the User, so the new record is stored there at the first
    // change.
    if (!mastery) mastery = std::make_shared<CourseMasteryUserData>();
    // The sideband shares this very object, so what the caller changes afterwards is in it as
    // well.
    return call.sideband().courseMastery = mastery;
}

class CourseMasteryPage : public ServerPage {
public:
    explicit CourseMasteryPage(GameServer& server)
        : server(server), courses(readContent<Courses>(server, "mastery/challenges.json")) {
        server.on<GetCourseMasteryInfoCommand>([this](ServerCall&, const Empty&) {
            GetCourseMasteryInfoCommand::Result result{.courseInfo = courses};
            if (result.courseInfo.empty())
                result.exception = ServiceException{"nothing says what there is to master", "NO_CHALLENGES", ""};
            return result;
        });
        server.on<ClaimCourseMasteryChallengePointsCommand>([this](ServerCall& call, const auto& params) {
            return ClaimCourseMasteryChallengePointsCommand::Result{
                claim(call, params.course, params.challengeId, params.tierCompleted)};
        });
        server.on<ClaimCourseMasteryTierCompletionRewardCommand>([this](ServerCall& call, const auto& params) {
            return ClaimCourseMasteryTierCompletionRewardCommand::Result{claimTier(call, params.course, params.tier)};
        });
        server.on<CompleteCourseMasteryTierChallengesDebugCommand>([this](ServerCall& call, const auto& target) {
            if (isTester(call)) completeAll(call, target.targetTier, target.autoComplete);
            return Empty();
        });
        server.on<CompleteCourseMasteryPinTierDebugCommand>([this](ServerCall& call, const auto& target) {
            if (!isTester(call)) return Empty();
            // masteryPinTier is read anew for each tier, because completeAll claims and every
            // successful claim runs addUp. Once the target is reached, the remaining tiers are
            // left alone.
            for (CourseMasteryTier tier : masteryTiers)
                if (masteryOf(call)->masteryPinTier < target.targetTier) completeAll(call, tier, true);
            return Empty();
        });
        server.on<GetCourseMasteryTierCompletionDebugCommand>([](ServerCall&, const auto& params) {
            return GetCourseMasteryTierCompletionDebugCommand::Result{rewardOf(params.tier)};
        });
        server.hear<HolePlayed>([this](ServerCall& call, const HolePlayed& hole) { count(call, hole); });
        server.hear<ThingsWon>([](ServerCall& call, const ThingsWon& won) {
            // Without this check, winnings without mastery pins would still create a record and
            // send it to the client.
            if (won.things.masteryPins > 0) giveMasteryPins(call, won.things.masteryPins);
        });
        server.hear<SummaryAsked>([this](ServerCall&, const SummaryAsked& asked) {
            // A resident has no stored mastery here; it is made up for the request. A player
            // without data gets the summary of an empty record.
            const auto mastery =
                asked.player ? asked.player->get<User>().courseMastery : masteryOfResident(*asked.resident);
            asked.summary.userCourseMasterySummary = summary(mastery ? *mastery : CourseMasteryUserData());
        });
    }

private:
    void count(ServerCall& call, const HolePlayed& hole) {
        const CourseMasteryInfo* course = courses.get(hole.on.course);
        if (!course) return;
        // The first hole on a course creates its progress entry.
        countHole(masteryOf(call)->courseProgress[course->course], *course, hole);
    }

    // Returns the points. There are none when nothing can be claimed, and then nothing changes.
    int claim(ServerCall& call, const std::string& courseId, const std::string& challengeId, CourseMasteryTier tier) {
        const CourseMasteryInfo* course = courses.get(courseId);
        // Checked through progressOn, so a claim that fails creates no record and sends nothing.
        if (!course || !progressOn(courseId, call).isPending(challengeId, tier)) return 0;
        const auto mastery = masteryOf(call);
        CourseProgress& progress = mastery->courseProgress[courseId];
        // The order counts: the claim is taken off the list first, rewardTiers then judges the
        // tiers, and addUp reads the highestTierCompleted and courseComplete that rewardTiers has
        // set.
        std::erase(progress.pendingClaims, CourseProgress::PendingClaim{challengeId, tier});
        rewardTiers(*course, progress);
        addUp(*mastery);
        const auto challenge = std::ranges::find(course->challengeList, challengeId, &CourseMasteryInfo::Challenge::id);
        return challenge == course->challengeList.end() ? 0 : challenge->coursePoints.valueOr(tier);
    }

    RewardedItem claimTier(ServerCall& call, const std::string& courseId, CourseMasteryTier tier) {
        if (!std::ranges::count(progressOn(courseId, call).pendingTierRewards, tier)) return {};
        // Taken off before the reward is given, so a second call for the same tier finds nothing
        // and gets an empty item.
        std::erase(masteryOf(call)->courseProgress[courseId].pendingTierRewards, tier);
        return giveReward(call, rewardOf(tier));
    }

    static RewardItem rewardOf(CourseMasteryTier tier) {
        constexpr int pinsOfNineHoles = 3;  // what a tournament's round of nine holes costs
        RewardItem bag;
        // The cast needs BagType to have its values in the same order as the tiers.
        bag.pinPackIds = {"pins." + std::string(enumText(BagType(int(tier))))};  // bronze, silver, gold
        // With the lowest tier at 0 this gives 3, 6 and 9 pins.
        bag.masteryPins = pinsOfNineHoles * (int(tier) + 1);
        return bag;
    }

    // --- for test tools. For everybody else they do nothing: a refusal would restart the player's game.

    // Completes each challenge up to that tier, on all courses.
    void completeAll(ServerCall& call, CourseMasteryTier upTo, bool isClaimed) {
        const auto mastery = masteryOf(call);
        for (auto& [id, course] : courses) {
            CourseProgress& progress = mastery->courseProgress[id];
            for (auto& challenge : course.challengeList)
                for (auto& [tier, required] : challenge.requirements) {
                    // Skipping what is already complete avoids a second claim for it.
                    // completedChallenges keeps one tier for each challenge, so the last one
                    // written stays, while every tier added here gets its own pending claim.
                    if (tier > upTo || progress.hasCompleted(challenge.id, tier)) continue;
                    progress.completedChallenges[challenge.id] = tier;
                    progress.pendingClaims.push_back({challenge.id, tier});
                }
            if (!isClaimed) continue;
            // Walks a copy, because claim erases from pendingClaims and would upset a loop over
            // the list itself.
            for (auto& pending : std::vector(progress.pendingClaims))
                claim(call, id, pending.challengeId, pending.completedTier);
        }
    }

    void addUp(CourseMasteryUserData& mastery) {
        int points = 0, allPoints = 0;
        // Starts from zero each time, so repeated calls do not add anything twice.
        mastery.totalChallenges = mastery.completedTiers = mastery.coursesMastered = 0;
        for (auto& [id, course] : courses) {
            const CourseProgress& progress = mastery.progressOn(id);
            const auto claims = course.claimsOf(progress);
            points += claims.points, allPoints += claims.allPoints;
            mastery.totalChallenges += claims.tiers;
            mastery.coursesMastered += progress.courseComplete;
            // Tiers count from 0, so a highest tier of 1 adds two completed tiers.
            if (progress.highestTierCompleted) mastery.completedTiers += int(*progress.highestTierCompleted) + 1;
        }
        // Multiplies before dividing, as these are whole numbers: 45 of 120 points give 4500 / 120
        // = 37, rounded down. Without any points to earn it is 0. The pin's tier below follows
        // from this rounded figure.
        mastery.percentageCompleted = allPoints ? points * 100 / allPoints : 0;
        mastery.masteryPinTier =
            masteryTierOf(gameDataOf(server).courseMasteryPins, float(mastery.percentageCompleted));
    }

    // The better a resident plays, the more tiers of each challenge are complete.
    std::shared_ptr<CourseMasteryUserData> masteryOfResident(const Resident& resident) {
        auto mastery = std::make_shared<CourseMasteryUserData>();
        Random chance = resident.chance("course mastery");
        for (auto& [id, course] : courses) {
            CourseProgress& progress = mastery->courseProgress[id];
            for (auto& challenge : course.challengeList) {
                // A skill of 0.8 and a chance of 1.1 give 2.7, cut to 2, so the second tier is
                // complete. A result of 0 leaves the challenge untouched, and the cap of 3 keeps
                // the index at 2 or below.
                const int tiers = int(resident.skill * 2 + chance.between(0.0f, 2.0f));
                if (tiers > 0) progress.completedChallenges[challenge.id] = masteryTiers[std::min(tiers, 3) - 1];
            }
            rewardTiers(course, progress);
        }
        addUp(*mastery);
        return mastery;
    }

    UserCourseMasterySummary summary(const CourseMasteryUserData& mastery) {
        UserCourseMasterySummary summary;
        summary.percentageCompleted = mastery.percentageCompleted;
        summary.coursesCompleted = mastery.coursesMastered;
        summary.tiersCompleted = mastery.completedTiers;
        summary.masteryPinTier = mastery.masteryPinTier;
        for (auto& [id, course] : courses) {
            const auto claims = course.claimsOf(mastery.progressOn(id));
            summary.totalPoints += claims.points;
            // A course without claimed tiers gets no entry at all.
            if (claims.tiers) summary.challengesCompleted[id] = claims.tiers;
        }
        return summary;
    }

    GameServer& server;
    const Courses courses;
};
const ServerPageClass<CourseMasteryPage> courseMasteryPage;

}

bool takeMasteryPins(ServerCall& call, int count) {
    // Costing nothing always succeeds, even for a player without a record.
    if (count <= 0) return true;
    const auto& mastery = call.player.get<User>().courseMastery;
    // Checked before masteryOf, so a refusal changes nothing: with 5 pins and a count of 6 the
    // player keeps all 5.
    if (!mastery || mastery->masteryPinCount < count) return false;
    masteryOf(call)->masteryPinCount -= count;
    return true;
}
void giveMasteryPins(ServerCall& call, int count) { masteryOf(call)->masteryPinCount += count; }

std::vector<RewardBoost> masteryPinBoosts(const ServerCall& call) {
    const auto& mastery = call.player.get<User>().courseMastery;
    // A player without mastery data counts as bronze. If the game data has no pin for the tier,
    // there are no boosts.
    const auto tier = mastery ? mastery->masteryPinTier : CourseMasteryTier::BRONZE;
    const auto* pin = gameDataOf(call.server).courseMasteryPins.get(tier);
    if (!pin) return {};
    using enum RewardBoost::RewardTypes;
    const auto percentage = RewardBoost::IncreaseType::Percentage;
    return {{pin->guildPointsBoostPercent, percentage, GuildPoints}, {pin->virtualBoostPercent, percentage, Virtual}};
}

}
