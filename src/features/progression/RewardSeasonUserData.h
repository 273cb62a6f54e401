#pragma once
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"

// Seasons: a track of ranks, which the protocol calls stages. Season points lead from one rank to the next. Each rank
// has a reward for everybody and one for players with the pass. The ranks above `vaultIndex` are the vault.
namespace Game {

enum class SeasonReward { Standard, Premium };  // for everybody; for players with the pass
inline constexpr SeasonReward seasonRewards[] = {SeasonReward::Standard, SeasonReward::Premium};

// The configuration of a season. The server pushes it, and RewardSeasonServiceApi links the player's state to it.
struct RewardSeasonConfig {
    struct Stage {
        int stage = 0;           // its number and its place in the list, from 0
        int pointsRequired = 0;  // counted from the rank before
        RewardName standardRewardId, premiumRewardId;
        Json metadata;  // only carried
        const RewardName& rewardId(SeasonReward which) const {
            return which == SeasonReward::Standard ? standardRewardId : premiumRewardId;
        }
        static void describe(Fields<Stage>& f);
    };
    struct MetaData {
        std::string name;  // as localizedText takes it
        std::string headerImageUrl, logoImageUrl, buttonImageUrl, headerLogoImageUrl;
        std::string storeImageUrl, storeBundleImageUrl;
        std::string storeButtonColor1, storeButtonColor2;  // "#RRGGBB"
        bool reverseOrderBundleInStore = false;            // the more expensive offer first
        static void describe(Fields<MetaData>& f);
    };
    std::string id;
    Instant startTime{};
    Period length;
    std::string passPriceStoreItemId, passPriceBonusStoreItemId;  // the second also brings some ranks
    std::vector<Stage> stages;
    int vaultIndex = -1;     // below 0 without a vault
    int pcPerPointRate = 0;  // price in gems of each missing point, when a rank is bought
    MetaData metadata;

    Instant expirationTime() const;
    const Stage* getStage(int stage) const;  // or none
    int pointsBefore(int index) const;       // for all ranks before this place
    static void describe(Fields<RewardSeasonConfig>& f);
};

struct RewardSeasonData {
    std::optional<RewardSeasonConfig> prevConfig, currentConfig;
    std::optional<Instant> nextSeasonStartTime;
    float pinPerkMult = 1, openBagPerkMult = 1;  // of the pass
    std::string preSeasonHeaderImageUrl;         // shown between seasons
    static void describe(Fields<RewardSeasonData>& f);
};

struct RewardSeasonUserData {
    struct Entry {
        struct Stage {
            bool unlocked = false, collectedStandardReward = false, collectedPremiumReward = false;
            int stage = 0;
            bool isCollected(SeasonReward which) const {
                return which == SeasonReward::Standard ? collectedStandardReward : collectedPremiumReward;
            }
            bool canClaim(SeasonReward which, bool hasPass) const {
                return unlocked && !isCollected(which) && (hasPass || which == SeasonReward::Standard);
            }
            static void describe(Fields<Stage>& f);
        };
        std::string seasonId;
        std::vector<Stage> stages;
        bool boughtSeasonPass = false;

        // Keeps the whole push that it belongs to. None if it is not linked.
        std::shared_ptr<const RewardSeasonConfig> config;

        const Stage* getStage(int stage) const;
        Stage* getStage(int stage);
        const RewardSeasonConfig::Stage* getStageConfig(int stage) const;
        const Stage* getCurrentStage() const;  // the first locked one, or none
        int getCurrentStageIndex() const;      // -1 if none is locked
        bool isVaultAndRewardSeasonComplete() const { return !getCurrentStage(); }
        bool isRewardSeasonComplete() const;  // apart from the vault
        int getNumberOfStagesUntilCompletion() const;
        bool hasUnclaimedStandardRewards() const;
        bool hasUnclaimedPremiumRewards() const;  // even if the player does not have the pass
        int rewardsToClaim() const;               // that this player can claim
        static void describe(Fields<Entry>& f);
    };
    int points = 0;  // towards the current rank
    std::optional<Entry> activeEntry;
    std::vector<Entry> completedEntries;

    const Entry* getEntry(const std::string& seasonId) const;
    Entry* getEntry(const std::string& seasonId);
    int getTotalSeasonPoints() const;  // in all linked seasons
    static void describe(Fields<RewardSeasonUserData>& f);
};

}
