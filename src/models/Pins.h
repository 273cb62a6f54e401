#pragma once
#include "models/Rewards.h"

namespace Game {

enum class AttributeDescriptionFormat;
enum class BallAttributes;
enum class ClubAttributes;

enum class BallStatType {
    None,
    All,
    PowerMulti,
    MinWindHeight,
    WindResistance,
    BounceSideSpin,
    NeedleSpeed,
    AccuracyDriftMult,
    PuttSweetSpot,
    SwingSweetSpot,
    SwingNeedleSpeed,
    PuttNeedleSpeed,
    OverShootNeedleSpeed,
};
enum class ClubStatType {
    None,
    All,
    MinSpeed,
    MinCarry,
    MaxSpeed,
    MaxCarry,
    InitialSpeed,
    CarryDistance,
    Accuracy,
    TopSpin,
    BackSpin,
    Curl,
    BallGuide,
    NeedleSpeed
};

std::optional<ClubAttributes> attributeOf(ClubStatType stat);  // the attribute that the bag shows for it
std::optional<BallAttributes> attributeOf(BallStatType stat);

std::string spriteTagOf(RewardBoost::RewardTypes type);  // the picture of what is raised, for use within a text

// A pin that players put on their bag to get an advantage.
struct PinProgressionItem {
    struct MetaData {
        std::string name, overrideImageUrl;
        bool hidden = false;
        static void describe(auto& f) {
            f("name", &MetaData::name), f("overrideImageUrl", &MetaData::overrideImageUrl),
                f("hidden", &MetaData::hidden);
        }
    };
    std::string pinId, pinGroup;
    CardType cardType{};
    RefillType refillType{};
    bool isInStore = false;
    MetaData metadata;

    virtual ~PinProgressionItem() = default;
    const std::string& getName() const { return metadata.name; }
    virtual std::string getSpriteName() const { return {}; }
    std::string getSpritePath() const;  // a picture that shows its rarity
    static void describe(Fields<PinProgressionItem>& f);
};

// A pin that raises one stat of balls or clubs, or all of them.
struct StatPinProgressionItem : PinProgressionItem {
    BallStatType ballModifier{};
    ClubStatType clubModifier{};
    std::vector<ClubType> clubTypesAffected;
    std::vector<std::string> ballsAffected;
    RewardBoost::IncreaseType increaseBallType{}, increaseClubType{};
    float increaseBallAmount = 0, increaseClubAmount = 0;

    bool appliesToStatType(BallStatType stat) const {
        return ballModifier == stat || ballModifier == BallStatType::All;
    }
    bool appliesToStatType(ClubStatType stat) const {
        return clubModifier == stat || clubModifier == ClubStatType::All;
    }
    bool appliesToBall(const std::string& ballId) const;
    bool appliesToClub(ClubType clubType) const;
    // Check first whether the pin applies to the ball or club. One of the two stats must be None.
    float increaseValue(float value, BallStatType modifyingBallStat, ClubStatType modifyingClubStat) const;
    int increaseValue(int value, BallStatType modifyingBallStat,
                      ClubStatType modifyingClubStat) const;  // a half is rounded to the even number
    std::string getSpriteName() const override;
    std::string getBallStatModifierString() const;  // "+5%"
    std::string getClubStatModifierString() const;
    std::string getDescription(AttributeDescriptionFormat format) const;
    static void describe(Fields<StatPinProgressionItem>& f);
};

// An achievement for which a prop pin pays: "parRelativeScore(-2)", "driveDistance(250.5)", "holeInOne()".
struct PropPinReward {
    enum class PropTypes { parRelativeScore, driveDistance, puttDistance, winTiebreaker, winRegulation, holeInOne };
    int amount = 0;
    std::string prop;
    PropTypes propType{};
    float propParam = 0;  // a whole number, a distance, or 0 or 1
    bool isValid = false;

    std::string getRewardTitle() const;
    void afterRead();
    static void describe(auto& f) { f("amount", &PropPinReward::amount), f("prop", &PropPinReward::prop); }
};

struct PropPinProgressionItem : PinProgressionItem {
    enum class PinMission { HoleScore, DriveDistance, PuttDistance, H2HOutcome };
    enum class GameModeRequired { Any, Battle, Tournament, H2H };
    PinMission pinMission{};
    std::vector<PropPinReward> rewards;
    RewardBoost::RewardTypes rewardType{};
    RewardBoost::IncreaseType increaseType{};
    std::vector<GameModeRequired> gameModesAllowed;
    std::vector<int> toursAllowed;

    bool appliesToGameMode(GameModeRequired mode) const;
    std::vector<PropPinReward> getRewards() const;   // only the valid ones
    std::string getRewardDisplay(int amount) const;  // contains the picture of the reward
    std::string getSpriteName() const override;
    static void describe(Fields<PropPinProgressionItem>& f);
};

}
