/*
 * Defines what the progression services exchange with the server: commands for missions, the
 * season and lessons, and the pushes that bring new configurations. A command carries its
 * arguments in Params and, where the answer holds data, a Result. Each push pairs a topic, which a
 * service subscribes to, with a message type. The describe functions tie field names to members,
 * so a new field has to be added there as well.
 */
#pragma once
#include "features/progression/AchievementUserData.h"
#include "features/progression/RewardSeasonUserData.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// --- missions

struct ClaimAchievementRewardCommand : ClientCommand {
    struct Params {
        std::string achievementId;  // of the group
        // Position in the group, counted from 0: the service links items to their configuration by
        // the same index.
        int itemIndex = 0;
        static void describe(auto& f) {
            f("achievementId", &Params::achievementId), f("itemIndex", &Params::itemIndex);
        }
    };
    struct Result {
        AchievementReward achievementReward;
        static void describe(auto& f) { f("achievementReward", &Result::achievementReward); }
    };
};
// Has no Result of its own. The service's handler takes an Empty, so the answer itself is the only
// news of success.
struct SkipAchievementItemCommand : ClientCommand {
    struct Params {
        std::string achievementId;
        int itemIndex = 0;
        std::optional<CurrencyPrice> expectedPrice;  // that the player has seen; older clients don't say
        static void describe(auto& f) {
            f("achievementId", &Params::achievementId), f("itemIndex", &Params::itemIndex);
            f("expectedPrice", &Params::expectedPrice);
        }
    };
};

struct AchievementTopic {
    static constexpr std::string_view id = "achievement";
};
// The base's fields are described first, then the configurations. AchievementService copies them
// into a new shared object, so links into an earlier push stay valid.
struct AchievementDataUpdatedMessage : ApplicationMessage {
    AchievementData updatedAchievementData;
    static void describe(Fields<AchievementDataUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("updatedAchievementData", &AchievementDataUpdatedMessage::updatedAchievementData);
    }
};

// --- the season

struct ClaimRewardSeasonRewardCommand : ClientCommand {
    struct Params {
        std::string seasonId;
        int stage = 0;
        // One stage can hold two rewards, and each is claimed by its own command.
        bool standard = true;  // false: the reward of the pass
        static void describe(auto& f) {
            f("seasonId", &Params::seasonId), f("stage", &Params::stage), f("standard", &Params::standard);
        }
    };
    struct Result {
        RewardedItem rewardedItem;
        static void describe(auto& f) { f("rewardedItem", &Result::rewardedItem); }
    };
};
// Unlike the skipping of a mission, this always carries a price, since the field is not optional.
// It too declares no Result.
struct PurchaseRewardSeasonStageUnlockCommand : ClientCommand {
    struct Params {
        std::string seasonId;
        int stage = 0;
        CurrencyPrice expectedPrice;  // the price that the player has seen
        static void describe(auto& f) {
            f("seasonId", &Params::seasonId), f("stage", &Params::stage), f("expectedPrice", &Params::expectedPrice);
        }
    };
};

struct RewardSeasonTopic {
    static constexpr std::string_view id = "rewardseason";
};
// Arrives on RewardSeasonTopic and replaces the season service's data as a whole, not field by
// field.
struct RewardSeasonDataUpdatedMessage : ApplicationMessage {
    RewardSeasonData updatedRewardSeasonData;
    static void describe(Fields<RewardSeasonDataUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("updatedRewardSeasonData", &RewardSeasonDataUpdatedMessage::updatedRewardSeasonData);
    }
};

// --- lessons

struct UpdateStageResponseData {
    std::optional<RewardedItem> rewardedItem;
    std::string stage;
    static void describe(auto& f) {
        f("rewardedItem", &UpdateStageResponseData::rewardedItem);
        f("stage", &UpdateStageResponseData::stage);
    }
};
// Used by FtueService for both of its updates, with or without interest in the reward.
struct UpdateStageCommand : ClientCommand {
    struct Params {
        std::string stage;
        static void describe(auto& f) { f("stage", &Params::stage); }
    };
    struct Result {
        // A null pointer means that the stage was not recorded. An empty rewardedItem inside a
        // response means only that there was no reward.
        std::shared_ptr<UpdateStageResponseData> response;
        static void describe(auto& f) { f("response", &Result::response); }
    };
};

}
