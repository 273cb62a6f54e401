#pragma once
#include "models/Rewards.h"

// Codes that players type in for a reward.
namespace Game {

struct ChannelConfig {
    std::vector<std::string> platforms;
    static void describe(Fields<ChannelConfig>& f);
};
struct RedemptionRules {
    std::optional<int> maxUses;
    std::optional<Period> maxAccountAge, cooldownTime;
    static void describe(Fields<RedemptionRules>& f);
};
struct RewardTier {
    std::optional<int> numAvailable;
    static void describe(Fields<RewardTier>& f);
};
struct PromoCodeConfig {
    std::string id, categoryId;
    std::optional<ChannelConfig> channelConfig;
    std::optional<RedemptionRules> redemptionRules;
    std::vector<RewardTier> rewardTiers;
    static void describe(Fields<PromoCodeConfig>& f);
};
struct PromoCodeEntry {
    std::string codeId;
    Instant lastClaimed{};
    int totalClaims = 0;
    static void describe(Fields<PromoCodeEntry>& f);
};
struct PromoCodeUserData {
    Map<std::string, PromoCodeEntry> claimHistory;
    static void describe(Fields<PromoCodeUserData>& f);
};
struct PromoCodeRedeemResult {
    enum class ResultCode { NONE };
    std::vector<RewardedItem> rewardedItems;
    int rewardTierIndex = 0;
    std::vector<RewardTier> rewardTiers;
    ResultCode resultCode{};
    std::string locId;
    static void describe(Fields<PromoCodeRedeemResult>& f);
};

}
