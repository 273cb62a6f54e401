/*
 * Defines what client and server exchange about the two small games: commands with their
 * parameters and results in one direction, topics with their messages in the other. The describe
 * functions pair the fields with names, so a new field has to be added there as well.
 */
#pragma once
#include "features/minigames/MiniGamesServiceApi.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct MiniGameShotResult {
    // Empty for a miss, for a shot that was not accepted and for a ring without a reward row
    // alike, so it does not tell these apart.
    std::optional<RewardedItem> rewardedItem;
    static void describe(auto& f) { f("rewardedItem", &MiniGameShotResult::rewardedItem); }
};

struct TakeLuckyShotCommand : ClientCommand {
    struct Params {
        std::optional<int> targetIndexAchieved;  // the ring around the ball; none outside all of them
        // The server pages work out the ring from this replay and do not read the index above.
        ReplayShotData replayShotData;
        static void describe(auto& f) {
            f("targetIndexAchieved", &Params::targetIndexAchieved);
            f("replayShotData", &Params::replayShotData);
        }
    };
    using Result = MiniGameShotResult;
    static constexpr bool isPersistent = true;
};

struct TakeMiniGameShotCommand : ClientCommand {
    struct Params : TakeLuckyShotCommand::Params {
        MiniGames gameId{};
        // Not read by the server pages, which settle the kind from the shots the player has left.
        MiniGameShotType shotType{};
        static void describe(Fields<Params>& f) {
            // Brings in the two fields of the lucky shot parameters, which would otherwise go
            // undescribed.
            f.inherit<TakeLuckyShotCommand::Params>();
            f("gameId", &Params::gameId);
            f("shotType", &Params::shotType);
        }
    };
    using Result = MiniGameShotResult;
    static constexpr bool isPersistent = true;
};

struct SetLuckyShotSessionStateCommand : ClientCommand {
    struct Params {
        // On false the server also checks whether a new event is waiting.
        bool isInActiveSession = false;
        static void describe(auto& f) { f("isInActiveSession", &Params::isInActiveSession); }
    };
};
struct SetMiniGolfSessionStateCommand : ClientCommand {
    using Params = SetLuckyShotSessionStateCommand::Params;
};

struct LuckyShotTopic {
    static constexpr std::string_view id = "luckyshot";
};
struct LuckyShotDataUpdatedMessage : ApplicationMessage {
    LuckyShotData updatedLuckyShotData;
    static void describe(Fields<LuckyShotDataUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("updatedLuckyShotData", &LuckyShotDataUpdatedMessage::updatedLuckyShotData);
    }
};

struct MiniGamesTopic {
    static constexpr std::string_view id = "minigames";
};
struct MiniGamesDataUpdatedMessage : ApplicationMessage {
    MiniGamesData updatedMiniGamesData;
    static void describe(Fields<MiniGamesDataUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("updatedMiniGamesData", &MiniGamesDataUpdatedMessage::updatedMiniGamesData);
    }
};

}
