/*
 * Messages by which a client asks about course mastery and claims its rewards, with commands for
 * test tools at the end. A command's nested Params travel to the server and its Result comes back.
 * Each describe pairs a field's name with its member, so a new field needs a declaration and an
 * entry there.
 */
#pragma once
#include "features/equipment/CourseMasteryInfo.h"
#include "net/commands/ClientCommand.h"

// The answer to a claim also brings the player's new progress.
namespace Game {

struct GetCourseMasteryInfoCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        Map<std::string, CourseMasteryInfo> courseInfo;  // by the course's id
        // Set when the question failed. The client then has to ignore courseInfo and treat the
        // answer as an error.
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("courseInfo", &Result::courseInfo), f("exception", &Result::exception); }
    };
};

struct ClaimCourseMasteryChallengePointsCommand : ClientCommand {
    struct Params {
        std::string course, challengeId;
        // The braces give the tier a value even when the sender sets none, as an enum would
        // otherwise start undefined.
        CourseMasteryTier tierCompleted{};
        static void describe(auto& f) {
            f("course", &Params::course), f("challengeId", &Params::challengeId);
            f("tierCompleted", &Params::tierCompleted);
        }
    };
    struct Result {
        int pointsEarned = 0;  // 0 when there is nothing to claim, or no more
        static void describe(auto& f) { f("pointsEarned", &Result::pointsEarned); }
    };
};

struct ClaimCourseMasteryTierCompletionRewardCommand : ClientCommand {
    struct Params {
        std::string course;
        CourseMasteryTier tier{};
        static void describe(auto& f) { f("course", &Params::course), f("tier", &Params::tier); }
    };
    struct Result {
        RewardedItem reward;  // empty likewise
        static void describe(auto& f) { f("reward", &Result::reward); }
    };
};

// --- for test tools

struct CourseMasteryDebugTarget {
    CourseMasteryTier targetTier{};
    bool autoComplete = false;  // also claims what it completes
    static void describe(auto& f) {
        f("targetTier", &CourseMasteryDebugTarget::targetTier);
        f("autoComplete", &CourseMasteryDebugTarget::autoComplete);
    }
};
// Shares its parameters with the command after it, so a field added to CourseMasteryDebugTarget
// reaches both.
struct CompleteCourseMasteryPinTierDebugCommand : ClientCommand {
    using Params = CourseMasteryDebugTarget;
};
struct CompleteCourseMasteryTierChallengesDebugCommand : ClientCommand {
    using Params = CourseMasteryDebugTarget;
};
// Takes the same course and tier as the real claim but is a Question, and answers with a
// RewardItem instead of the RewardedItem that a claim brings.
struct GetCourseMasteryTierCompletionDebugCommand : ClientCommand {
    static constexpr Kind kind = Question;
    using Params = ClaimCourseMasteryTierCompletionRewardCommand::Params;
    struct Result {
        RewardItem reward;
        static void describe(auto& f) { f("reward", &Result::reward); }
    };
};

}
