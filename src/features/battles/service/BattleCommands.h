/*
 * Declares the commands about battles with their parameters and results, and the messages that the
 * server sends unasked. Each struct of data lists its members in a `describe` function, which
 * pairs a name with a pointer to the member; generic code can walk through them that way without
 * knowing the type. Commands that need just a battle id share BattleCommand, and results that can
 * be refused share BattleAnswer.
 */
#pragma once
#include "features/battles/BattleServiceApi.h"

// What client and server say to each other about battles. A result's `exception` is a refusal that the player can
// cause; nothing has changed then.
namespace Game {

// Commands derived from this take over `Params` and add their own `Result`. One that needs more
// than the id has to declare its own `Params`, as JoinBattleCommand does.
struct BattleCommand : ClientCommand {
    struct Params {
        std::string battleId;
        // A member that is not listed here is unknown to whatever goes through the fields, so a
        // new one needs its entry too.
        static void describe(auto& f) { f("battleId", &Params::battleId); }
    };
};
// No exception means that the command was carried out.
struct BattleAnswer {
    std::optional<ServiceException> exception;
    static void describe(auto& f) { f("exception", &BattleAnswer::exception); }
};

struct JoinBattleCommand : ClientCommand {
    struct Params {
        std::string battleId;
        DivisionType division{};
        CurrencyType currencyType{};  // that the fee is paid in
        bool usingMasteryPin = false;
        // Optional, so that "not said" stays apart from a price of 0; a reader must check that it
        // is there before comparing.
        std::optional<float> expectedPrice;  // that the player has seen, 0 for a free entry; older clients don't say
        static void describe(auto& f) {
            f("battleId", &Params::battleId), f("division", &Params::division);
            f("currencyType", &Params::currencyType), f("usingMasteryPin", &Params::usingMasteryPin);
            f("expectedPrice", &Params::expectedPrice);
        }
    };
    using Result = BattleAnswer;
};
struct CancelBattleCommand : BattleCommand {
    using Result = BattleAnswer;
    static constexpr bool goesAtOnce = true;
};

struct GetBattleInfoCommand : BattleCommand {
    // Marks a command that asks for something. Those that leave `kind` out, such as joining and
    // cancelling, have the one from ClientCommand.
    static constexpr Kind kind = Question;
    struct Result {
        // This result has no `exception`, and the pointer can be null, so a reader has to check
        // it.
        std::shared_ptr<BattleInfo> battleInfo;
        static void describe(auto& f) { f("battleInfo", &Result::battleInfo); }
    };
};
struct GetBattleRewardsCommand : BattleCommand {
    static constexpr Kind kind = Question;
    struct Result {
        std::shared_ptr<BattleConfig> battleConfig;  // with the rewards of its divisions
        static void describe(auto& f) { f("battleConfig", &Result::battleConfig); }
    };
};
// Not marked as a Question, unlike GetBattleRewardsCommand, which just reads the rewards.
struct GenerateBattleRewardGrantCommand : BattleCommand {
    struct Result {
        std::shared_ptr<BattleRewardGrant> rewardToClaim;  // none when nothing was won
        static void describe(auto& f) { f("rewardToClaim", &Result::rewardToClaim); }
    };
};

struct GetBattleLeaderboardCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        LeaderboardSpan leaderboardSpan{};
        static void describe(auto& f) { f("leaderboardSpan", &Params::leaderboardSpan); }
    };
    struct Result : BattleAnswer {
        std::vector<BattleLeaderboardEntry> topPlayers, userLocalPlayers;
        // Names the type of `f` instead of using `auto`: in a template, the call of `inherit`
        // would need the `template` keyword.
        static void describe(Fields<Result>& f) {
            // Brings in the `exception` of the base. Without it a refusal would be missing from
            // the described fields, though the struct has it.
            f.inherit<BattleAnswer>();
            f("topPlayers", &Result::topPlayers), f("userLocalPlayers", &Result::userLocalPlayers);
        }
    };
};
// Unlike the leaderboard above, this one is for a single stage of a single battle.
struct GetBattleGuildLeaderboardCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string battleId;
        int stageIndex = 0;
        std::string guildId;  // the player's own
        static void describe(auto& f) {
            f("battleId", &Params::battleId), f("stageIndex", &Params::stageIndex), f("guildId", &Params::guildId);
        }
    };
    struct Result : BattleAnswer {
        std::vector<BattleGuildLeaderboardEntry> topEntries, localEntries;
        static void describe(Fields<Result>& f) {
            f.inherit<BattleAnswer>();
            f("topEntries", &Result::topEntries), f("localEntries", &Result::localEntries);
        }
    };
};
struct GetBattleWallOfFameCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result : BattleAnswer {
        std::vector<BattleWallOfFameEntry> entries;
        static void describe(Fields<Result>& f) {
            f.inherit<BattleAnswer>();
            f("entries", &Result::entries);
        }
    };
};

// --- what the server tells on BattleTopic, beside the events of matches

struct BattleScheduleUpdatedMessage : ApplicationMessage {
    std::vector<std::shared_ptr<BattleInfo>> scheduledBattles;  // all; the config is left out if the client has it
    static void describe(Fields<BattleScheduleUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("scheduledBattles", &BattleScheduleUpdatedMessage::scheduledBattles);
    }
};
// Has no data of its own; that it arrives is the news. `describe` still passes on the fields of
// the base.
struct BattleProcessingCompletedMessage : ApplicationMessage {  // the player's document has what was won
    static void describe(Fields<BattleProcessingCompletedMessage>& f) { f.inherit<ApplicationMessage>(); }
};
// Carries the new number itself and not a difference, so a lost or repeated message does no
// lasting harm.
struct BattlePlayerCountUpdatedMessage : ApplicationMessage {
    std::string battleId;
    int playerCount = 0;
    static void describe(Fields<BattlePlayerCountUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("battleId", &BattlePlayerCountUpdatedMessage::battleId);
        f("playerCount", &BattlePlayerCountUpdatedMessage::playerCount);
    }
};
struct BattleCancelledMessage : ApplicationMessage {
    std::string battleId;
    static void describe(Fields<BattleCancelledMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("battleId", &BattleCancelledMessage::battleId);
    }
};
// `playerCount` above goes with a whole battle, while `divisionPlayerCount` here is for one
// division, so the two can differ.
struct BattleUpdateLobbyMessage : ApplicationMessage {
    std::string battleId;
    std::vector<BattleLobbyLeader> leadersCoins, leadersFinalRounds;
    Map<std::string, int> topBalls;
    int divisionPlayerCount = 0;
    static void describe(Fields<BattleUpdateLobbyMessage>& f) {
        using M = BattleUpdateLobbyMessage;
        // The base comes first, as in the other messages; the entries after it are those of this
        // struct alone.
        f.inherit<ApplicationMessage>();
        f("battleId", &M::battleId), f("leadersCoins", &M::leadersCoins);
        f("leadersFinalRounds", &M::leadersFinalRounds), f("topBalls", &M::topBalls);
        f("divisionPlayerCount", &M::divisionPlayerCount);
    }
};

}
