#pragma once
#include "core/Failures.h"
#include "features/matches/MatchActions.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/TournamentUserData.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about challenges. A result with an `exception` means that the server has
// refused what the player wanted, and has changed nothing.
namespace Game {

struct ChallengeCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string challengeId;
        static void describe(auto& f) { f("challengeId", &Params::challengeId); }
    };
};

struct PlayChallengeCommand : ClientCommand {
    struct Params {
        std::string challengeId;
        std::optional<CurrencyType> currencyType;  // of the fee; none when there is nothing to pay
        static void describe(auto& f) {
            f("challengeId", &Params::challengeId), f("currencyType", &Params::currencyType);
        }
    };
    struct Result {
        std::shared_ptr<MatchInfo> matchInfo;
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("matchInfo", &Result::matchInfo), f("exception", &Result::exception); }
    };
};

struct GetChallengeStatsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        Map<std::string, ChallengeStats> challengeStats;
        std::optional<ServiceException> exception;
        static void describe(auto& f) {
            f("challengeStats", &Result::challengeStats), f("exception", &Result::exception);
        }
    };
};

struct GetChallengeLeaderboardCommand : ChallengeCommand {
    struct Result {
        std::vector<ChallengeLeaderboardEntry> entries;
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("entries", &Result::entries), f("exception", &Result::exception); }
    };
};

struct GetPlayerChallengeLeaderboardEntryCommand : ChallengeCommand {
    struct Result {
        ChallengeLeaderboardEntry leaderboardEntry;
        std::optional<ServiceException> exception;
        static void describe(auto& f) {
            f("leaderboardEntry", &Result::leaderboardEntry), f("exception", &Result::exception);
        }
    };
};

struct GetChallengeHoleShotTakenActionsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string challengeId;
        int holeIndex = 0, shotIndex = 0;
        static void describe(auto& f) {
            f("challengeId", &Params::challengeId), f("holeIndex", &Params::holeIndex);
            f("shotIndex", &Params::shotIndex);
        }
    };
    struct Result {
        Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>> shotData;  // by user
        static void describe(auto& f) { f("shotData", &Result::shotData); }
    };
};

// For testers: acts as if the player had finished a round of the challenge. For everybody else it changes nothing.
struct CompleteChallengeDebugCommand : ClientCommand {
    struct Params {
        std::string challengeId;
        int score = 0;  // against par
        static void describe(auto& f) { f("challengeId", &Params::challengeId), f("score", &Params::score); }
    };
};

struct ChallengeTopic {
    static constexpr std::string_view id = "challenge";
};
struct UnlockedChallengesUpdatedMessage : ApplicationMessage {
    std::set<std::string> unlockedChallengeIds;  // all of them
    static void describe(Fields<UnlockedChallengesUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("unlockedChallengeIds", &UnlockedChallengesUpdatedMessage::unlockedChallengeIds);
    }
};

}
