#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "engine/describe/Fields.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/replay/ReplayShotData.h"
#include "models/CourseConfig.h"
#include "models/GameDataRecords.h"

namespace Game {

// What the events of both small games have in common.
struct MiniGameEventConfig {
    struct CourseDefn {
        CourseName course;
        int hole = 0;
        int manifestId = 0;                            // of the content that the hole is loaded from; 0: the newest
        std::shared_ptr<CourseConfigItem> configItem;  // linked by the service; none for an unknown course
        static void describe(auto& f) {
            f("course", &CourseDefn::course), f("hole", &CourseDefn::hole);
            f("manifestId", &CourseDefn::manifestId);
        }
    };
    struct MetaData {
        std::string overrideLogoFree, overrideLogoPremium;  // URLs; empty for the built-in logos
        static void describe(auto& f) {
            f("overrideLogoFree", &MetaData::overrideLogoFree);
            f("overrideLogoPremium", &MetaData::overrideLogoPremium);
        }
    };
    std::string id;
    int sequenceNumber = 0;        // each event has its own
    int difficultyLevel = 0;       // decides about the rewards
    std::vector<float> ringRadii;  // feet, the innermost first
    CourseDefn courseDefn;
    MetaData metadata;

    static void describe(auto& f) {
        using C = MiniGameEventConfig;
        f("id", &C::id);
        f("sequenceNumber", &C::sequenceNumber);
        f("difficultyLevel", &C::difficultyLevel);
        f("ringRadii", &C::ringRadii);
        f("courseDefn", &C::courseDefn);
        f("metadata", &C::metadata);
    }
};

template <class Config>
struct MiniGameEvent {
    Config config;
    int numPaidShotsWithPurchase = 0;  // also decides which store item sells them
    int maxTargetRings = 0;

    static void describe(auto& f) {
        f("config", &MiniGameEvent::config);
        f("numPaidShotsWithPurchase", &MiniGameEvent::numPaidShotsWithPurchase);
        f("maxTargetRings", &MiniGameEvent::maxTargetRings);
    }
};

struct LuckyShotConfig : MiniGameEventConfig {
    int needleSpeed = 0;  // percent, added to the ball's own
    Vec3 ballPos{0};      // where every shot begins
    PinType pin{};        // the middle of the rings

    static void describe(Fields<LuckyShotConfig>& f) {
        f.inherit<MiniGameEventConfig>();
        f("needleSpeed", &LuckyShotConfig::needleSpeed);
        f("ballPos", &LuckyShotConfig::ballPos);
        f("pinType", &LuckyShotConfig::pin);
    }
};
using LuckyShotData = MiniGameEvent<LuckyShotConfig>;

struct LuckyShotDataUpdatedEvent : EventBase {
    std::shared_ptr<const LuckyShotData> updatedLuckyShotData;
};

// A game of single shots at rings around a pin. The server knows the event and what each player has won;
// see LuckyShotUserData.
class LuckyShotServiceApi {
public:
    virtual ~LuckyShotServiceApi() = default;
    // The shot is kept on the device until the server has answered. Resolves with what was won, if anything. By then
    // the wallet, the inventory and the player's LuckyShotUserData are up to date.
    virtual Promise<std::optional<RewardedItem>> sendTakeShot(std::optional<int> targetIndexAchieved,
                                                              const ReplayShotData& replayShotData) = 0;
    virtual Promise<> sendLuckyShotSessionState(bool isInActiveSession) = 0;
    // None before the first push.
    virtual std::shared_ptr<const LuckyShotData> getCurrentLuckyShotEventData() const = 0;
    // They are all rows of the game data.
    virtual std::vector<LuckyShotRewardItem> getRewards() const = 0;
    virtual bool isLuckyShotActive() const = 0;  // open to the player now, even without any shots left
};

enum class MiniGames { MINI_GOLF, LUCKY_SHOT };
enum class MiniGameDifficulty { easy, medium, hard };

struct MiniGameConfig : MiniGameEventConfig {
    MiniGameDifficulty difficulty{};
    int maxTrophies = 0, windMin = 0, windMax = 0;
    std::vector<int> tees, pins;  // of the lane; the player's MiniGolfState says which of them to play
    int miniGameHole = 0;         // from 1

    static void describe(Fields<MiniGameConfig>& f) {
        f.inherit<MiniGameEventConfig>();
        f("difficulty", &MiniGameConfig::difficulty);
        f("minTrophies", &MiniGameConfig::maxTrophies);  // the server's name says the opposite
        f("windMin", &MiniGameConfig::windMin);
        f("windMax", &MiniGameConfig::windMax);
        f("tees", &MiniGameConfig::tees);
        f("pins", &MiniGameConfig::pins);
        f("miniGameHole", &MiniGameConfig::miniGameHole);
    }
};
using MiniGamesData = MiniGameEvent<MiniGameConfig>;

struct MiniGamesDataUpdatedEvent : EventBase {
    std::shared_ptr<const MiniGamesData> updatedMiniGamesData;
};
struct MiniGolfUserDataUpdatedEvent : EventHubEvent {  // a new subscriber gets the present state
    MiniGamesUserData::MiniGolfState updatedMiniGolfData;
};

// The same for mini golf as LuckyShotServiceApi for the lucky shot.
class MiniGamesServiceApi {
public:
    virtual ~MiniGamesServiceApi() = default;
    virtual Promise<std::optional<RewardedItem>> sendTakeShot(MiniGames gameId, std::optional<int> targetIndexAchieved,
                                                              const ReplayShotData& replayShotData,
                                                              MiniGameShotType shotType) = 0;
    virtual Promise<> sendMiniGolfSessionState(bool isInActiveSession) = 0;
    // None before the first push.
    virtual std::shared_ptr<const MiniGamesData> getCurrentMiniGamesEventData() const = 0;
    virtual std::vector<MiniGamesRewardItem> getRewards() const = 0;
};

}
