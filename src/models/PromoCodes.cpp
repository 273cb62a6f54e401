/*
 * Pairs the members of each promo code record with the names they have in its described form.
 * Nested records, such as the rules within a configuration, have describe functions of their own.
 * The names are separate strings, so renaming a member in C++ must leave them as they are.
 */
#include "models/PromoCodes.h"

#include "engine/describe/Fields.h"

namespace Game {

void ChannelConfig::describe(Fields<ChannelConfig>& f) { f("platforms", &ChannelConfig::platforms); }
void RedemptionRules::describe(Fields<RedemptionRules>& f) {
    // One count and two periods. All three are optional, so a rule can be absent, which is not the
    // same as zero.
    f("maxUses", &RedemptionRules::maxUses), f("maxAccountAge", &RedemptionRules::maxAccountAge),
        f("cooldownTime", &RedemptionRules::cooldownTime);
}
void RewardTier::describe(Fields<RewardTier>& f) { f("numAvailable", &RewardTier::numAvailable); }
void PromoCodeConfig::describe(Fields<PromoCodeConfig>& f) {
    using P = PromoCodeConfig;
    f("id", &P::id), f("categoryId", &P::categoryId), f("channelConfig", &P::channelConfig),
        f("redemptionRules", &P::redemptionRules);
    f("rewardTiers", &P::rewardTiers);
}
void PromoCodeEntry::describe(Fields<PromoCodeEntry>& f) {
    f("codeId", &PromoCodeEntry::codeId), f("lastClaimed", &PromoCodeEntry::lastClaimed),
        f("totalClaims", &PromoCodeEntry::totalClaims);
}
void PromoCodeUserData::describe(Fields<PromoCodeUserData>& f) { f("claimHistory", &PromoCodeUserData::claimHistory); }
void PromoCodeRedeemResult::describe(Fields<PromoCodeRedeemResult>& f) {
    using P = PromoCodeRedeemResult;
    f("rewardedItems", &P::rewardedItems), f("rewardTierIndex", &P::rewardTierIndex), f("rewardTiers", &P::rewardTiers),
        f("resultCode", &P::resultCode);
    f("locId", &P::locId);
}

}
