/*
 * Ties the members of the small records to the keys under which they are read. Each describe
 * method names all members of its record, so a new member also needs a pair here. The keys are
 * separate strings: renaming a member leaves the data format alone, while changing a string breaks
 * it. Records that contain others name only the containing member, and the inner record has its
 * own describe method.
 */
#include "models/SmallRecords.h"

#include "engine/describe/Fields.h"

namespace Game {

// An entry carries a key for each type of value, side by side, and nothing here tells which of
// them was meant. The reader has to know the type that belongs to the key.
void DivoConfig::describe(Fields<DivoConfig>& f) {
    using D = DivoConfig;
    f("key", &D::key), f("boolVal", &D::boolVal), f("stringVal", &D::stringVal), f("floatVal", &D::floatVal),
        f("intVal", &D::intVal);
    // Each element of subConfigs is a DivoConfig again, so this same method describes the nested
    // entries to whatever depth they go.
    f("channels", &D::channels), f("subConfigs", &D::subConfigs);
}
void RadioStationData::describe(Fields<RadioStationData>& f) {
    f("radioChannel", &RadioStationData::radioChannel), f("duckSfx", &RadioStationData::duckSfx),
        f("duckLoopSfx", &RadioStationData::duckLoopSfx);
}
void RadioAnnouncerData::describe(Fields<RadioAnnouncerData>& f) {
    f("name", &RadioAnnouncerData::name), f("imageUrl", &RadioAnnouncerData::imageUrl),
        f("flavorText", &RadioAnnouncerData::flavorText);
}
void ChannelConfig::describe(Fields<ChannelConfig>& f) { f("platforms", &ChannelConfig::platforms); }
void RedemptionRules::describe(Fields<RedemptionRules>& f) {
    f("maxUses", &RedemptionRules::maxUses), f("maxAccountAge", &RedemptionRules::maxAccountAge),
        f("cooldownTime", &RedemptionRules::cooldownTime);
}
void RewardTier::describe(Fields<RewardTier>& f) { f("numAvailable", &RewardTier::numAvailable); }
// channelConfig and redemptionRules are optional members, unlike rewardTiers, which is simply
// empty if there are none.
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
// The three times are separate keys, and the order of the pairs has no bearing on the order of the
// times.
void GameNotification::describe(Fields<GameNotification>& f) {
    using N = GameNotification;
    f("body", &N::body), f("type", &N::type), f("meta", &N::meta), f("scheduledTime", &N::scheduledTime),
        f("whenEarly", &N::whenEarly);
    f("whenLate", &N::whenLate);
}
// fullList nests whole GameNotification records, while the disabled notifications are listed by
// type alone.
void UserNotificationData::describe(Fields<UserNotificationData>& f) {
    using N = UserNotificationData;
    f("fullList", &N::fullList), f("userDisabledNotifications", &N::userDisabledNotifications),
        f("notificationsDelivered", &N::notificationsDelivered);
    f("lastNotificationClicked", &N::lastNotificationClicked),
        f("maxNotificationsIn24Hours", &N::maxNotificationsIn24Hours);
    f("lastUserEdit", &N::lastUserEdit);
}
// A level names its reward by id and does not contain it.
void UserLevel::describe(Fields<UserLevel>& f) {
    f("level", &UserLevel::level), f("xpRequired", &UserLevel::xpRequired), f("rewardId", &UserLevel::rewardId);
}
}
