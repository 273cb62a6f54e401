#pragma once
#include "engine/math/Vector.h"
#include "models/CourseConfig.h"
#include "models/GameDataVocabulary.h"
#include "models/Rewards.h"

namespace Game {

enum class BattleState { PENDING, FILLING, CREATING_GROUPS, ACTIVE, PROCESSING_RESULTS, COMPLETED, CANCELLED };

// The wind of one shot.
struct MatchWindInfo {
    float speed = 0;
    int angle = 0;
    static void describe(auto& f) { f("speed", &MatchWindInfo::speed), f("angle", &MatchWindInfo::angle); }
};

// One battle event: stages of one hole each, with a time limit.
struct BattleConfig {
    struct HoleInfo {
        CourseName course;
        int hole = 0;
        std::shared_ptr<CourseConfigItem> configItem;  // set when the battle arrives
        int par = 0;
        static void describe(auto& f) { f("course", &HoleInfo::course), f("hole", &HoleInfo::hole); }
    };
    struct ShotDefn {
        Vec3 ballPos{0};
        int pinIndex = 0;
        static void describe(auto& f) { f("ballPos", &ShotDefn::ballPos), f("pinIndex", &ShotDefn::pinIndex); }
    };
    struct StageConfig {
        HoleInfo holeInfo;
        int cutLine = 0;
        std::vector<ShotDefn> shotDefns;
        std::vector<MatchWindInfo> wind;  // one for each shot
        static void describe(auto& f) {
            f("holeInfo", &StageConfig::holeInfo), f("cutLine", &StageConfig::cutLine),
                f("shotDefns", &StageConfig::shotDefns), f("wind", &StageConfig::wind);
        }
    };
    using TiebreakerPoints = Game::TiebreakerPoints;
    struct DivisionConfig : IDivisionConfig {  // to keep a reference to one, see DivisionOf.h
        DivisionType divisionType{};
        int maxParticipants = 0, windMin = 0, windMax = 0, needleSpeed = 0;
        std::optional<CurrencyPrice> sponsorshipCost, cost;
        std::vector<StageConfig> stages;
        std::optional<BagRewardPreview> rewardPreview;
        std::optional<TiebreakerPoints> tiebreakerPoints;
        std::optional<Empty> metadata;

        DivisionType getDivisionType() const override { return divisionType; }
        int numHoles() const { return int(stages.size()); }
        int getParOfHoles(int currentHoleIndex) const;  // only of the holes that have been played
        bool hasVCReward() const { return rewardPreview && rewardPreview->hasCoins(); }
        static void describe(Fields<DivisionConfig>& f);
    };
    struct StageSettings {
        int stage = 0, secondsPerRound = 0;
        BattleStageType stageType{};
        static void describe(auto& f) {
            f("stage", &StageSettings::stage), f("secondsPerRound", &StageSettings::secondsPerRound),
                f("stageType", &StageSettings::stageType);
        }
    };

    std::string name, rewardTableHash;
    Instant startTime{};
    std::optional<Period> _openPeriod, _closePeriod, _joinPeriod;
    // How long before its start it is in the list, and how long its results stay there; how long one may join.
    Duration openDuration{}, closeDuration{}, joinDuration{};
    bool zcPointsEnabled = false, guildBonusEnabled = true, accumulateScores = false, chatEnabled = false;
    std::vector<DivisionConfig> divisions;
    std::vector<StageSettings> stages;
    std::vector<std::string> featuredUserIds, spectatorUserIds;
    int topScoreCount = 0;
    float scoreMultiplier = 0;
    std::string id, chatChannelId;  // both and the state are set by the battle service
    BattleState state{};

    const std::string& getName() const { return name; }
    bool isPending() const { return state == BattleState::PENDING; }
    bool isOpenJoinable() const { return state == BattleState::FILLING; }
    bool isCohorting() const { return state == BattleState::CREATING_GROUPS; }
    bool isActive() const { return state == BattleState::ACTIVE || state == BattleState::PROCESSING_RESULTS; }
    bool isComplete() const { return state == BattleState::COMPLETED; }
    bool hasRewardsDefined() const;

    void afterRead();
    static void describe(Fields<BattleConfig>& f);
};

}
