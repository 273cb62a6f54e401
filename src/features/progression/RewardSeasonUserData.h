#pragma once
#include "models/GameDataVocabulary.h"

// Seasons: a track of ranks, which are stages on the wire. Season points lead from one to the next, and each pays
// something to all and something to who has the pass. The ranks above `vaultIndex` are the vault.
namespace Game {

// What a season has. It comes as a push; RewardSeasonServiceApi links the player's state to it.
struct RewardSeasonConfig {
    struct Stage {
        int stage = 0;           // its number, which is its place in the list, from 0
        int pointsRequired = 0;  // from the one before
        std::string standardRewardId, premiumRewardId;
        static void describe(Fields<Stage>& f);
    };
    struct MetaData {
        std::string name;  // as localizedText takes it
        std::string headerImageUrl, logoImageUrl, buttonImageUrl, headerLogoImageUrl, storeImageUrl,
            storeBundleImageUrl;
        std::string storeButtonColor1, storeButtonColor2;  // "#RRGGBB"
        bool reverseOrderBundleInStore = false;            // the dearer offer first
        static void describe(Fields<MetaData>& f);
    };
    std::string id;
    Instant startTime{};
    Period length;
    std::string passPriceStoreItemId, passPriceBonusStoreItemId;  // the latter brings some ranks as well
    std::vector<Stage> stages;
    int vaultIndex = -1;     // below 0 without a vault
    int pcPerPointRate = 0;  // gems for each point that is missing, when a rank is bought
    MetaData metadata;

    Instant expirationTime() const;
    const Stage* getStage(int stage) const;  // or none
    int pointsBefore(int index) const;       // of all ranks that stand before this place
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
            static void describe(Fields<Stage>& f);
        };
        std::string seasonId;
        std::vector<Stage> stages;
        bool boughtSeasonPass = false;

        std::shared_ptr<const RewardSeasonConfig>
            config;  // holds the whole push that it is a part of; none: not linked

        const Stage* getStage(int stage) const;
        const RewardSeasonConfig::Stage* getStageConfig(int stage) const;
        const Stage* getCurrentStage() const;  // the first that is locked, or none
        int getCurrentStageIndex() const;      // -1 when none is locked
        bool isVaultAndRewardSeasonComplete() const { return !getCurrentStage(); }
        bool isRewardSeasonComplete() const;  // all but the vault
        int getNumberOfStagesUntilCompletion() const;
        bool hasUnclaimedStandardRewards() const;
        bool hasUnclaimedPremiumRewards() const;  // whether he has the pass or not
        int rewardsToClaim() const;               // by this player
        static void describe(Fields<Entry>& f);
    };
    int points = 0;  // towards the current rank
    std::optional<Entry> activeEntry;
    std::vector<Entry> completedEntries;

    const Entry* getEntry(const std::string& seasonId) const;
    int getTotalSeasonPoints() const;  // of all seasons that are linked
    static void describe(Fields<RewardSeasonUserData>& f);
};

}
