#pragma once
#include "models/CourseConfig.h"
#include "models/GameDataVocabulary.h"
#include "models/Rewards.h"

namespace Game {

// A tournament: the times of its stages, and for each division its holes, costs and rewards. All times are by the
// server's clock.
struct TournamentConfigItem {
    static constexpr int activeStage = -1;  // stands for the number of the current stage

    struct BaseStageConfig {
        Instant startTime{}, endTime{};
        static void describe(auto& f) {
            f("startTime", &BaseStageConfig::startTime), f("endTime", &BaseStageConfig::endTime);
        }
    };
    struct MetaData {
        bool ignoreToaster = false, featured = false, displayWhenIneligible = false;
        std::string rewardTableTournamentId;
        static void describe(auto& f) {
            f("ignoreToaster", &MetaData::ignoreToaster), f("featured", &MetaData::featured);
            f("rewardTableTournamentId", &MetaData::rewardTableTournamentId),
                f("displayWhenIneligible", &MetaData::displayWhenIneligible);
        }
    };
    using TiebreakerPoints = Game::TiebreakerPoints;
    struct HoleInfo {
        CourseName course;
        int hole = 0;
        PinType pinType{};
        std::shared_ptr<CourseConfigItem> configItem;  // set when the tournament arrives
        int par = 0;
        static void describe(auto& f) {
            f("course", &HoleInfo::course), f("hole", &HoleInfo::hole), f("pinType", &HoleInfo::pinType);
        }
    };
    struct DivisionStageConfig {
        int cutLine = 0, windMin = 0, windMax = 0;
        std::optional<int> practiceWindVaryMin, practiceWindVaryMax, practiceWindVaryAngleMin, practiceWindVaryAngleMax;
        float windAngleJitter = 0, windSpeedJitter = 0;
        std::vector<HoleInfo> holeInfo;
        std::optional<CurrencyPrice> rebuyPrice;

        int numHoles() const { return int(holeInfo.size()); }
        int getParOfHoles(int currentHoleIndex) const;  // only of the holes that have been played
        static void describe(Fields<DivisionStageConfig>& f);
    };
    struct RewardTierConfig {
        int minTier = 0, virtualRewardPercentAdjust = 0;
        std::vector<int> ballRewardPercentAdjusts;
        int guildPointsPercentAdjust = 0;
        static void describe(Fields<RewardTierConfig>& f);
    };
    struct DivisionConfig : IDivisionConfig {  // to keep a reference to one, see DivisionOf.h
        DivisionType divisionType{};
        int maxParticipants = 0, needleSpeed = 0, maxReplays = 0, guildPointsPercentAdjust = 0;
        TeeType teeType{};
        std::optional<CurrencyPrice> sponsorshipCost, cost, unqualifiedCost, replayCost;
        std::optional<BagRewardPreview> rewardPreview;
        std::vector<RewardTierConfig> rewardTiers;
        std::optional<int> maxDivisionsOver, maxDivisionsUnder;
        std::optional<Empty> metadata;
        std::vector<DivisionStageConfig> stages;              // one for each stage of the tournament
        std::optional<BagRewardPreview> scaledRewardPreview;  // for this player; set by the tournament service

        DivisionType getDivisionType() const override { return divisionType; }
        const std::optional<CurrencyPrice>& getEntryCost(bool unqualified) const {
            return unqualified ? unqualifiedCost : cost;
        }
        const RewardTierConfig* getRewardForCohortTier(int cohortTier) const;
        bool hasVCReward() const;
        static void describe(Fields<DivisionConfig>& f);
    };
    // A condition for entering the tournament. The server checks it.
    struct EntryRequirement {
        virtual ~EntryRequirement() = default;
        static void describe(auto&) {}
    };
    struct UserListRule : EntryRequirement {};
    struct CrestalPassRule : EntryRequirement {
        std::vector<std::string> rewardSeasonIds;  // the pass of any of them is enough; empty: no condition
        static void describe(auto& f) { f("rewardSeasonIds", &CrestalPassRule::rewardSeasonIds); }
    };
    struct TournamentFinishesRule : EntryRequirement {
        int quantity = 0, maxFinalRank = 0;
        Instant startTime{}, endTime{};
        std::vector<std::string> tournamentIds;
        static void describe(Fields<TournamentFinishesRule>& f);
    };
    struct CrestalCupFinishesRule : EntryRequirement {
        int quantity = 0, maxFinalRank = 0;
        std::vector<std::string> crestalCupIds;
        static void describe(Fields<CrestalCupFinishesRule>& f);
    };
    struct RealMoneyPurchaseRule : EntryRequirement {};
    struct PromoCodeRule : EntryRequirement {};

    std::string name, displayName, rules, imageUrl, rewardTableHash;
    BagName clubBagId;
    std::optional<Period> _openPeriod, _closePeriod;
    Duration openDuration{}, closeDuration{};  // how long before and after it is shown
    bool zcPointsEnabled = false, guildPointsEnabled = false, practicePinsEnabled = false, resetStageScores = false,
         accumulateTiebreaker = false, scoreless = false;
    std::vector<DivisionConfig> divisions;
    std::optional<TiebreakerPoints> tiebreakerPoints;
    std::vector<BaseStageConfig> stages;
    std::optional<MetaData> metadata;
    std::vector<std::shared_ptr<EntryRequirement>> entryRequirements;
    std::set<std::string> featuredUserIds, spectatorUserIds;

    const std::string& getName() const { return name; }
    std::string localizedRules() const;
    Instant getStartTime() const;  // the current time if there are no stages
    Instant getEndTime() const;
    Instant getStageStartTime(int stageChecking = activeStage) const;
    Instant getStageEndTime(int stageChecking = activeStage) const;
    int getActiveStageIndex() const;  // between two stages: the earlier one
    const BaseStageConfig* getActiveStageBaseConfig() const;
    bool hasStarted() const;
    bool hasEnded() const;
    bool hasStageStarted(int stage) const;
    bool hasStageEnded(int stage) const;
    bool isPlayable() const;
    bool isAccessible() const;
    bool isMultiStage() const { return stages.size() > 1; }
    bool featured() const { return metadata && metadata->featured; }
    bool ignoreToaster() const { return metadata && metadata->ignoreToaster; }
    std::optional<CurrencyPrice> getUnqualifiedCost(DivisionType divisionType) const;
    std::optional<CurrencyPrice> getAnyUnqualifiedCost() const;
    bool hasRewardsDefined() const;
    static std::string getPinTypeName(PinType pinType);

    void afterRead();
    static void describe(Fields<TournamentConfigItem>& f);
};

std::string getTournamentBadgeUrl(const std::string& tournamentImageUrl);  // address of the icon beside the picture

}
