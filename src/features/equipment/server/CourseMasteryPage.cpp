#include "features/equipment/server/GearPage.h"
#include "features/equipment/service/CourseMasteryCommands.h"
#include "features/progression/Deeds.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Rewards.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

using CourseProgress = CourseMasteryProgress;
using CourseChallenge = CourseMasteryInfo::Challenge;
using Courses = Map<std::string, CourseMasteryInfo>;

constexpr CourseMasteryTier masteryTiers[] = {CourseMasteryTier::BRONZE, CourseMasteryTier::SILVER,
                                              CourseMasteryTier::GOLD, CourseMasteryTier::MASTERED};

// --- what a hole adds

void countScore(CourseProgress& progress, const HolePlayed& hole) {
    ++progress.holesPlayed;
    if (hole.isGreenInRegulation) ++progress.gir;
    if (hole.isFailed) progress.activeStreaks.clear();
    if (!hole.isHoled) return;
    if (hole.strokes == 1) ++progress.ace;
    const int score = hole.score();
    ++progress.scoreCounts[score];
    // The streak at or below a score is the sum of all streaks up to that score. So a hole ends the streaks of better
    // scores, and takes over how long they were.
    const int better = progress.getStreakAtOrBelow(score);
    progress.activeStreaks.eraseIf([score](auto& streak) { return streak.first <= score; });
    progress.activeStreaks[score] = better + 1;
}

void countWays(CourseProgress& progress, const HolePlayed& hole) {
    for (const ShotPlayed& shot : hole.shots) {
        if (shot.kind == ShotPlayed::Kind::Putt)
            progress.feetPutt += shot.yards * GolfPhysicsUtils::YARDS_TO_FEET;
        else
            progress.yardsHit += shot.yards;
        if (shot.kind == ShotPlayed::Kind::Drive) progress.yardsDriven += shot.yards;
    }
}

// What a shot is worth to a mission, and how far it went in the unit in which the mission measures.
struct Gain {
    float amount = 0, distance = 0;
};
Gain gainOf(CourseMasteryMissionType mission, const ShotPlayed& shot) {
    using enum CourseMasteryMissionType;
    const float yards = shot.yards, feet = yards * GolfPhysicsUtils::YARDS_TO_FEET;
    const bool isDrive = shot.kind == ShotPlayed::Kind::Drive, isPutt = shot.kind == ShotPlayed::Kind::Putt;
    auto once = [](bool isOne, float distance) { return Gain{isOne ? 1.0f : 0.0f, distance}; };
    switch (mission) {
        case LONG_DRIVE: return once(isDrive && shot.isForTheRecord, yards);
        case LONG_PUTT: return once(isPutt && shot.isHoled, feet);
        case CHIP: return once(!isPutt && shot.isHoled, yards);
        case DUNK: return once(shot.isDunked, yards);
        case YARDS_DRIVEN: return {isDrive ? yards : 0, yards};
        case YARDS_HIT: return {isPutt ? 0 : yards, yards};
        case FEET_PUTT: return {isPutt ? feet : 0, feet};
        default: return {};
    }
}

// Challenges with a parameter are counted for each tier by itself.
void countChallenge(CourseProgress& progress, const CourseChallenge& challenge, const HolePlayed& hole) {
    if (!challenge.parameterType) return;
    const bool isWind = challenge.parameterType == CourseMasteryParameterType::MIN_WIND;
    for (auto& [tier, least] : challenge.parameters) {
        float gained = 0;
        for (const ShotPlayed& shot : hole.shots) {
            const Gain gain = gainOf(challenge.missionType, shot);
            if ((isWind ? shot.wind : gain.distance) >= float(least)) gained += gain.amount;
        }
        if (gained > 0) progress.challengeProgress[challenge.id][tier] += int(std::lround(gained));
    }
}

void complete(CourseProgress& progress, const CourseMasteryInfo& course, const CourseChallenge& challenge) {
    for (CourseMasteryTier tier : masteryTiers) {
        const int* required = challenge.requirements.get(tier);
        if (!required || progress.hasCompleted(challenge.id, tier)) continue;
        if (course.getProgress(challenge.id, progress, tier) < float(*required)) return;
        progress.completedChallenges[challenge.id] = tier;
        progress.pendingClaims.push_back({challenge.id, tier});
    }
}

// --- what has been claimed

int pointsOf(const CourseChallenge& challenge, CourseMasteryTier tier) {
    const int* points = challenge.coursePoints.get(tier);
    return points ? *points : 0;
}

bool isAllClaimed(const CourseMasteryInfo& course, const CourseProgress& progress, CourseMasteryTier tier) {
    bool isAnyRequired = false;
    for (auto& challenge : course.challengeList) {
        if (!challenge.requirements.contains(tier)) continue;
        if (!progress.hasClaimed(challenge.id, tier)) return false;
        isAnyRequired = true;
    }
    return isAnyRequired;
}

// A tier is only complete after those below it.
void rewardTiers(const CourseMasteryInfo& course, CourseProgress& progress) {
    auto isIn = [&](CourseMasteryTier tier) {
        return std::ranges::any_of(course.challengeList,
                                   [tier](auto& challenge) { return challenge.requirements.contains(tier); });
    };
    for (CourseMasteryTier tier : masteryTiers) {
        if (!isIn(tier) || (progress.highestTierCompleted && *progress.highestTierCompleted >= tier)) continue;
        if (!isAllClaimed(course, progress, tier)) return;
        progress.highestTierCompleted = tier;
        progress.pendingTierRewards.push_back(tier);
    }
    progress.courseComplete = true;
}

struct Points {
    int claimed = 0, all = 0, challenges = 0;  // challenges: claimed tiers of them
};
Points pointsOn(const CourseMasteryInfo& course, const CourseProgress* progress) {
    Points sum;
    for (auto& challenge : course.challengeList)
        for (auto& [tier, points] : challenge.coursePoints) {
            sum.all += points;
            if (!progress || !progress->hasClaimed(challenge.id, tier)) continue;
            sum.claimed += points;
            ++sum.challenges;
        }
    return sum;
}

std::shared_ptr<CourseMasteryUserData> masteryOf(ServerCall& call) {
    auto& mastery = call.player.change<User>().courseMastery;
    if (!mastery) mastery = std::make_shared<CourseMasteryUserData>();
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
            for (CourseMasteryTier tier : masteryTiers)
                if (masteryOf(call)->masteryPinTier < target.targetTier) completeAll(call, tier, true);
            return Empty();
        });
        server.on<GetCourseMasteryTierCompletionDebugCommand>([](ServerCall&, const auto& params) {
            return GetCourseMasteryTierCompletionDebugCommand::Result{rewardOf(params.tier)};
        });
        server.hear<HolePlayed>([this](ServerCall& call, const HolePlayed& hole) { count(call, hole); });
        server.hear<ThingsWon>([](ServerCall& call, const ThingsWon& won) {
            if (won.things.masteryPins > 0) giveMasteryPins(call, won.things.masteryPins);
        });
        server.hear<SummaryAsked>([this](ServerCall&, const SummaryAsked& asked) {
            const auto mastery =
                asked.player ? asked.player->get<User>().courseMastery : masteryOfResident(*asked.resident);
            asked.summary.userCourseMasterySummary = summary(mastery ? *mastery : CourseMasteryUserData());
        });
    }

private:
    void count(ServerCall& call, const HolePlayed& hole) {
        const CourseMasteryInfo* course = courses.get(hole.on.course);
        if (!course) return;
        CourseProgress& progress = masteryOf(call)->courseProgress[course->course];
        countScore(progress, hole);
        countWays(progress, hole);
        for (auto& challenge : course->challengeList) {
            countChallenge(progress, challenge, hole);
            complete(progress, *course, challenge);
        }
    }

    // Returns the points. There are none when nothing can be claimed, and then nothing changes.
    int claim(ServerCall& call, const std::string& courseId, const std::string& challengeId, CourseMasteryTier tier) {
        const CourseMasteryInfo* course = courses.get(courseId);
        const auto& before = call.player.get<User>().courseMastery;
        const CourseProgress* old = before ? before->courseProgress.get(courseId) : nullptr;
        if (!course || !old || !old->isPending(challengeId, tier)) return 0;
        const auto mastery = masteryOf(call);
        CourseProgress& progress = mastery->courseProgress[courseId];
        std::erase(progress.pendingClaims, CourseProgress::PendingClaim{challengeId, tier});
        rewardTiers(*course, progress);
        addUp(*mastery);
        const auto challenge = std::ranges::find(course->challengeList, challengeId, &CourseChallenge::id);
        return challenge == course->challengeList.end() ? 0 : pointsOf(*challenge, tier);
    }

    RewardedItem claimTier(ServerCall& call, const std::string& courseId, CourseMasteryTier tier) {
        const auto& before = call.player.get<User>().courseMastery;
        const CourseProgress* old = before ? before->courseProgress.get(courseId) : nullptr;
        if (!old || std::ranges::find(old->pendingTierRewards, tier) == old->pendingTierRewards.end()) return {};
        std::erase(masteryOf(call)->courseProgress[courseId].pendingTierRewards, tier);
        return giveReward(call, rewardOf(tier));
    }

    static RewardItem rewardOf(CourseMasteryTier tier) {
        RewardItem bag;
        bag.pinPackIds = {"pins." + std::string(enumText(BagType(int(tier))))};  // bronze, silver, gold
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
                    if (tier > upTo || progress.hasCompleted(challenge.id, tier)) continue;
                    progress.completedChallenges[challenge.id] = tier;
                    progress.pendingClaims.push_back({challenge.id, tier});
                }
            if (!isClaimed) continue;
            for (auto& pending : std::vector(progress.pendingClaims))
                claim(call, id, pending.challengeId, pending.completedTier);
        }
    }

    void addUp(CourseMasteryUserData& mastery) {
        Points points;
        mastery.completedTiers = mastery.coursesMastered = 0;
        for (auto& [id, course] : courses) {
            const CourseProgress* progress = mastery.courseProgress.get(id);
            const Points here = pointsOn(course, progress);
            points.claimed += here.claimed, points.all += here.all, points.challenges += here.challenges;
            if (!progress) continue;
            mastery.coursesMastered += progress->courseComplete;
            if (progress->highestTierCompleted) mastery.completedTiers += int(*progress->highestTierCompleted) + 1;
        }
        mastery.totalChallenges = points.challenges;
        mastery.percentageCompleted = points.all ? points.claimed * 100 / points.all : 0;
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
            const Points points = pointsOn(course, mastery.courseProgress.get(id));
            summary.totalPoints += points.claimed;
            if (points.challenges) summary.challengesCompleted[id] = points.challenges;
        }
        return summary;
    }

    GameServer& server;
    const Courses courses;
};
const ServerPageClass<CourseMasteryPage> courseMasteryPage;

}

bool takeMasteryPins(ServerCall& call, int count) {
    if (count <= 0) return true;
    const auto& mastery = call.player.get<User>().courseMastery;
    if (!mastery || mastery->masteryPinCount < count) return false;
    masteryOf(call)->masteryPinCount -= count;
    return true;
}
void giveMasteryPins(ServerCall& call, int count) { masteryOf(call)->masteryPinCount += count; }

std::vector<RewardBoost> masteryPinBoosts(const ServerCall& call) {
    const auto& mastery = call.player.get<User>().courseMastery;
    const auto tier = mastery ? mastery->masteryPinTier : CourseMasteryTier::BRONZE;
    const auto* pin = gameDataOf(call.server).courseMasteryPins.get(tier);
    if (!pin) return {};
    using enum RewardBoost::RewardTypes;
    const auto percentage = RewardBoost::IncreaseType::Percentage;
    return {{pin->guildPointsBoostPercent, percentage, GuildPoints}, {pin->virtualBoostPercent, percentage, Virtual}};
}

}
