#pragma once
#include "engine/text/PlainText.h"
#include "models/CourseConfig.h"
#include "models/Equipment.h"
#include "models/GameDataRecords.h"
#include "models/Pins.h"

namespace Game {

struct Challenge;

struct MysteryBagConfig {
    BagType bagType{};
    std::optional<Period> durationToOpen;
    int speedupStartingCost = 0;  // price for opening it at once, at the start of the wait
    static void describe(Fields<MysteryBagConfig>& f);
};

// A bag that a tournament gives to its players instead of their own.
struct ClubBagItem {
    struct ClubItem {
        ClubName clubId;
        ClubType clubType{};
        int level = 0;
        static void describe(auto& f) {
            f("clubId", &ClubItem::clubId), f("clubType", &ClubItem::clubType), f("level", &ClubItem::level);
        }
    };
    std::string id;
    BallName ballId;
    std::vector<ClubItem> clubItems;
    static void describe(auto& f) {
        f("id", &ClubBagItem::id), f("ballId", &ClubBagItem::ballId), f("clubItems", &ClubBagItem::clubItems);
    }
};

// A ready-made picture for clubs or players. Its number is the last part of its id.
struct StockLogo {
    std::string logoId, baseUrl;
    int logoIndex = 0;
    void afterRead();

protected:
    std::string urlWith(std::string_view prefix) const;
};
struct StockClubLogo : StockLogo {
    std::string getLogoUrl() const { return urlWith("STOCK_LOGO_"); }
    static void describe(auto& f) { f("logoId", &StockClubLogo::logoId), f("baseUrl", &StockClubLogo::baseUrl); }
};
struct StockUserLogo : StockLogo {
    std::string getLogoUrl() const { return urlWith("STOCK_USER_"); }
    static void describe(auto& f) { f("logoId", &StockUserLogo::logoId), f("baseUrl", &StockUserLogo::baseUrl); }
};

// The server's document with all static configuration. It is never changed after it was read.
struct GlobalGameData {
    struct AnalyticsClientConfig {
        bool mixpanelDisabled = false, adjustDisabled = false, appsFlyerDisabled = false,
             googleAnalyticsDisabled = false;
        int mixpanelFlushIntervalSeconds = 0, upgradeClubAdjustThreshold = 0, luckyShotUpdateAdjustThreshold = 0;
        static void describe(Fields<AnalyticsClientConfig>& f);
    };
    struct FriendConfig {
        int maxFriends = 0, maxFriendRequests = 0, numTrophiesUntilReferrerReward = 0, inviteRewardLimit = 0;
        BagType friendInviteRewardBagType{};
        static void describe(Fields<FriendConfig>& f);
    };
    struct ReplayConfig {
        int maxReplayUserActions = 0;
        static void describe(auto& f) { f("maxReplayUserActions", &ReplayConfig::maxReplayUserActions); }
    };
    struct PlacementData {
        std::string placement;
        std::int64_t cooldownTimeInSeconds = 0;
        static void describe(auto& f) {
            f("placement", &PlacementData::placement),
                f("cooldownTimeInSeconds", &PlacementData::cooldownTimeInSeconds);
        }
    };
    struct BotInfo {
        std::string userId, key;
        static void describe(auto& f) { f("userId", &BotInfo::userId), f("key", &BotInfo::key); }
    };
    using ClubLevels = std::vector<std::shared_ptr<ClubProgressionItem>>;

    std::string shaHash;
    Map<std::string, RewardItem> rewards;
    Map<std::string, FrameItem> frameItems;
    Map<std::string, StockClubLogo> stockClubLogos;
    Map<std::string, StockUserLogo> stockUserLogos;
    Map<std::string, std::string> settings;
    std::shared_ptr<PhysicsTuningData> physicsTuningsData;
    Map<BagType, MysteryBagConfig> mysteryBagConfig;
    Map<std::string, MysteryBagDistribution> mysteryBagDistribution;
    Map<std::string, ClubLevels> clubProgressionConfig, luckyShotClubProgressionConfig, miniGolfClubProgressionConfig;
    Map<std::string, std::shared_ptr<BallProgressionItem>> ballProgressionConfig, luckyShotBallProgressionConfig,
        miniGolfBallProgressionConfig;
    Map<std::string, std::shared_ptr<PinProgressionItem>> pinProgressionConfig;
    Map<int, std::shared_ptr<H2HConfigItem>> h2hConfig;
    Map<std::string, std::shared_ptr<CourseConfigItem>> courseConfig;
    std::vector<LeagueDivisionDefn> leagueDivisions;
    std::optional<AnalyticsClientConfig> analyticsClientConfig;
    std::vector<std::string> realMoneyStoreItemIds;
    std::vector<LuckyShotRewardItem> luckyShotRewards;
    std::vector<MiniGamesRewardItem> miniGamesRewards;
    Map<std::string, ClubBagItem> clubBags;
    std::optional<FriendConfig> friendConfig;
    std::optional<ReplayConfig> replayConfig;
    Map<std::string, std::set<std::string>> achievementActionLocReplacementData;
    Map<CourseMasteryTier, CourseMasteryPin> courseMasteryPins;
    std::vector<PlacementData> wtoePlacements;
    Map<std::string, ProgressiveRewardTrack> progressiveRewardTracks;
    Map<std::string, std::shared_ptr<Challenge>> challenges;
    Map<std::string, std::vector<QSchoolItem>> qSchoolGroups;

    const LeagueDivisionDefn& getLeagueDivision(DivisionType divisionType) const;  // throws std::out_of_range
    const PlacementData* getProgressiveRewardsPlacement() const;

    // Settings are stored as texts, which the calling code converts. Required settings throw std::out_of_range if they
    // are missing.
    std::optional<std::string> getSetting(const std::string& key) const;
    int pinsEarnedRequired() const;
    int minNumberOfH2HWinsRequiredToShowRateUsModal() const;
    const std::vector<VIPCategorySort>& vipCategorySort() const;  // empty if the setting is missing
    const std::vector<AntiSpamParams>& chatAntiSpamSettings() const;
    const std::vector<std::string>& inGameChatEmojis() const;

    void afterRead();
    static void describe(Fields<GlobalGameData>& f);

private:
    const std::string& requiredSetting(const std::string& key) const;
    mutable std::optional<std::vector<VIPCategorySort>> vipCategorySortRead;
    mutable std::optional<std::vector<AntiSpamParams>> chatAntiSpamRead;
    mutable std::optional<std::vector<std::string>> emojisRead;
};

// One of the settings as a number: `usual` if there is none. What is no number counts as the usual one too, unless
// `unreadable` says otherwise.
template <class Number>
Number numberSetting(const GlobalGameData& gameData, const std::string& key, Number usual,
                     std::type_identity_t<std::optional<Number>> unreadable = {}) {
    const auto text = gameData.getSetting(key);
    return text ? engine::readNumber<Number>(*text).value_or(unreadable.value_or(usual)) : usual;
}
// For clients, whose game data may not have come yet.
template <class Number>
Number numberSetting(const std::shared_ptr<const GlobalGameData>& gameData, const std::string& key, Number usual,
                     std::type_identity_t<std::optional<Number>> unreadable = {}) {
    return gameData ? numberSetting(*gameData, key, usual, unreadable) : usual;
}

// The tour on which matches of this configuration are played. None if the game data lacks it, for example because the
// tour was taken out since the match began.
std::shared_ptr<const H2HConfigItem> tourOfMatch(const GlobalGameData& gameData, const std::string& matchConfigId);

// The course whose holes are in this folder of the content, such as "heron". None if no course is known for it.
std::shared_ptr<const CourseConfigItem> courseOfAsset(const GlobalGameData& gameData, const std::string& asset);

// Gives the courses their names in the player's language. A course that has no such text keeps the server's name.
void nameCourses(const GlobalGameData& gameData);

}
