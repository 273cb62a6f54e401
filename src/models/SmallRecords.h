/*
 * Holds small records that mostly carry data and no logic: pushed configuration, radio texts,
 * promo codes, notifications and player levels. Promo codes are split into the configuration of a
 * code, the player's history of claims and the result of redeeming one. The result holds
 * RewardedItem records, which is why the reward header is included. Limits that may be absent are
 * optional, while other members start at zero or empty.
 */
#pragma once
#include "models/Rewards.h"

namespace Game {

// An entry of the configuration that the server pushes. It may have variants for single channels.
struct DivoConfig {
    // The value members all exist at once, and those that were not sent keep their defaults. A
    // false or 0 therefore does not show whether a value was given.
    std::string key, stringVal;
    bool boolVal = false;
    float floatVal = 0;
    int intVal = 0;
    std::vector<std::string> channels;
    // A vector may hold the type that is still being defined, which a plain member could not.
    std::vector<DivoConfig> subConfigs;
    static void describe(Fields<DivoConfig>& f);
};

// The values of entries whose value is itself a JSON text.
struct RadioStationData {
    std::string radioChannel;
    float duckSfx = 0, duckLoopSfx = 0;  // volumes while the announcer is speaking
    static void describe(Fields<RadioStationData>& f);
};
struct RadioAnnouncerData {
    std::string name, imageUrl, flavorText;
    static void describe(Fields<RadioAnnouncerData>& f);
};

struct ChannelConfig {
    std::vector<std::string> platforms;
    static void describe(Fields<ChannelConfig>& f);
};
struct RedemptionRules {
    // Empty means that no limit was given, which is not the same as a limit of 0.
    std::optional<int> maxUses;
    std::optional<Period> maxAccountAge, cooldownTime;
    static void describe(Fields<RedemptionRules>& f);
};
struct RewardTier {
    // Empty if no number was given, as opposed to 0 for none left.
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
    // Each entry also repeats its code in codeId, so it can be used apart from the map.
    Map<std::string, PromoCodeEntry> claimHistory;
    static void describe(Fields<PromoCodeUserData>& f);
};
struct PromoCodeRedeemResult {
    // NONE is the sole value, so a default result and a read one look alike.
    enum class ResultCode { NONE };
    std::vector<RewardedItem> rewardedItems;
    int rewardTierIndex = 0;
    std::vector<RewardTier> rewardTiers;
    ResultCode resultCode{};
    std::string locId;
    static void describe(Fields<PromoCodeRedeemResult>& f);
};

// The order gives the numbers: MAX_TYPES is 19, the number of kinds before it, as long as new
// kinds are put in front of it. UNKNOWN comes after it with 20, so a table of MAX_TYPES entries
// has no place for it.
enum class NotificationType {
    PRE_GAME_NOTIFICATION,
    REWARDS_AVAILABLE,
    PREGAME_LINEUP_NOTIFICATION,
    TRAINING_AVAILABLE,
    FREE_PACK_AVAILABLE,
    LEAGUE_FILLED,
    SEASON_ENDS_IN_X,
    FULL_TICKET_COUNT,
    COME_BACK,
    DEFAULT,
    PIN_CHEST_AVAILABLE,
    MB_AVAILABLE,
    TOURNAMENT_COMPLETE,
    TOURNAMENT_STAGE_COMPLETE,
    TOURNAMENT_STAGE_NO_SUBMIT,
    LEAGUE_ENDING_SOON,
    BATTLE_STARTING_SOON,
    LUCKY_SHOT_AVAILABLE,
    CONTEXTUAL_OFFER,
    MAX_TYPES,
    UNKNOWN,
};
struct GameNotification {
    std::string body;
    // Defaults to the first enumerator, PRE_GAME_NOTIFICATION, and not to DEFAULT or UNKNOWN.
    NotificationType type{};
    Map<std::string, std::vector<Json>> meta;
    Instant scheduledTime{}, whenEarly{}, whenLate{};
    static void describe(Fields<GameNotification>& f);
};
struct UserNotificationData {
    std::vector<GameNotification> fullList;
    std::vector<NotificationType> userDisabledNotifications;
    std::vector<Instant> notificationsDelivered;
    // These are not optional, so a time that was never set holds the default Instant.
    Instant lastNotificationClicked{}, lastUserEdit{};
    std::int64_t maxNotificationsIn24Hours = 0;
    static void describe(Fields<UserNotificationData>& f);
};

struct UserLevel {
    int level = 0, xpRequired = 0;
    std::string rewardId;
    static void describe(Fields<UserLevel>& f);
};

}
