/*
 * Holds the plain data of promo codes. A configuration joins optional channel and redemption rules
 * with a list of reward tiers, the user data keeps a history of claims, and a redeem result
 * carries the items and tiers. The types here check no rule and change no count: they carry values
 * and describe their members by name.
 */
#pragma once
#include "models/Rewards.h"

// Codes that players type in for a reward.
namespace Game {

struct ChannelConfig {
    std::vector<std::string> platforms;
    static void describe(auto& f) { f("platforms", &ChannelConfig::platforms); }
};
struct RedemptionRules {
    // Empty means that no number is given, which differs from a limit of 0. Test for a value
    // before comparing.
    std::optional<int> maxUses;
    std::optional<Period> maxAccountAge, cooldownTime;
    static void describe(auto& f) {
        f("maxUses", &RedemptionRules::maxUses), f("maxAccountAge", &RedemptionRules::maxAccountAge),
            f("cooldownTime", &RedemptionRules::cooldownTime);
    }
};
struct RewardTier {
    std::optional<int> numAvailable;
    static void describe(auto& f) { f("numAvailable", &RewardTier::numAvailable); }
};
struct PromoCodeConfig {
    std::string id, categoryId;
    std::optional<ChannelConfig> channelConfig;
    std::optional<RedemptionRules> redemptionRules;
    std::vector<RewardTier> rewardTiers;
    static void describe(auto& f) {
        using P = PromoCodeConfig;
        f("id", &P::id), f("categoryId", &P::categoryId), f("channelConfig", &P::channelConfig),
            f("redemptionRules", &P::redemptionRules), f("rewardTiers", &P::rewardTiers);
    }
};
struct PromoCodeEntry {
    std::string codeId;
    Instant lastClaimed{};
    int totalClaims = 0;
    static void describe(auto& f) {
        f("codeId", &PromoCodeEntry::codeId), f("lastClaimed", &PromoCodeEntry::lastClaimed),
            f("totalClaims", &PromoCodeEntry::totalClaims);
    }
};
struct PromoCodeUserData {
    // Each entry carries its own codeId, so it can still be identified when it is handled apart
    // from its key in this map.
    Map<std::string, PromoCodeEntry> claimHistory;
    static void describe(auto& f) { f("claimHistory", &PromoCodeUserData::claimHistory); }
};
struct PromoCodeRedeemResult {
    enum class ResultCode { NONE };
    std::vector<RewardedItem> rewardedItems;
    // 0 is the default as well as the index of a first tier, so it does not by itself show that a
    // tier was reached.
    int rewardTierIndex = 0;
    std::vector<RewardTier> rewardTiers;
    ResultCode resultCode{};
    std::string locId;
    static void describe(auto& f) {
        using P = PromoCodeRedeemResult;
        f("rewardedItems", &P::rewardedItems), f("rewardTierIndex", &P::rewardTierIndex),
            f("rewardTiers", &P::rewardTiers), f("resultCode", &P::resultCode), f("locId", &P::locId);
    }
};

}
