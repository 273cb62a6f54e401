#pragma once
#include "features/tournaments/TournamentLeaderboard.h"
#include "models/TournamentConfig.h"
#include "models/UserSummary.h"

// A challenge is a round beside a well-known player. The entry fee pays for some attempts at it. Each mission that the
// player completes brings a reward of its own. The server judges the missions.
namespace Game {

struct ChallengeMission {
    enum class ChallengeMissionType {
        SCORE,  // against par
        BIRDIES,
        EAGLES,
        DRIVE_YARDS_ROUND,
        DRIVE_YARDS_HOLE,
        PUTT_FEET_HOLE_OVER,
        PUTT_FEET_ROUND_UNDER,
    };
    struct MetaData {
        std::string overrideBagImage, overrideBagName;  // an address; a key of "bagType"
        std::optional<BagType> bagType;
        static void describe(auto& f) {
            f("overrideBagImage", &MetaData::overrideBagImage), f("overrideBagName", &MetaData::overrideBagName);
            f("bagType", &MetaData::bagType);
        }
    };
    std::string challengeId, missionId;
    RewardName rewardId;
    ChallengeMissionType missionType{};
    int requirement = 0;
    std::optional<MetaData> metadata;

    std::string getLocalizedDescription() const;
    static void describe(auto& f) {
        using M = ChallengeMission;
        f("challengeId", &M::challengeId), f("missionId", &M::missionId), f("missionType", &M::missionType);
        f("requirement", &M::requirement), f("rewardId", &M::rewardId), f("metadata", &M::metadata);
    }
};

struct FeaturedUserResults {
    TournamentLeaderboard::Entry scorecard;
    static void describe(auto& f) { f("scorecard", &FeaturedUserResults::scorecard); }
};
struct ChallengeTournament {
    std::shared_ptr<TournamentConfigItem> tournamentConfig;     // its first division and first stage are played
    Map<std::string, FeaturedUserResults> featuredUserResults;  // by user; the shots of the first one are shown
    std::optional<TournamentConfigItem::DivisionStageConfig> playedDivision;
    static void describe(auto& f) {
        using T = ChallengeTournament;
        f("tournamentConfig", &T::tournamentConfig), f("featuredUserResults", &T::featuredUserResults);
        f("playedDivision", &T::playedDivision);
    }
};

struct ChallengeStats {  // of all players
    std::int64_t usersPlayedCount = 0, allMissionsCompletedCount = 0, betterScoreCount = 0;
    static void describe(auto& f) {
        using S = ChallengeStats;
        f("usersPlayedCount", &S::usersPlayedCount), f("allMissionsCompletedCount", &S::allMissionsCompletedCount);
        f("betterScoreCount", &S::betterScoreCount);
    }
};

struct Challenge {
    struct Metadata {
        struct UserOverride {  // how a featured player is shown
            std::string userId;
            SocialUserInfo userInfo;
            static void describe(auto& f) {
                f("userId", &UserOverride::userId), f("userInfo", &UserOverride::userInfo);
            }
        };
        // Pictures are addresses, or names on the image host. Where a function below gives a picture, use that.
        std::string name, challengeImage, challengeImageLite, vipToasterImage, difficultyImage,
            attachedVideo;  // an address
        std::vector<std::string> categories;
        Instant timeCreated{};
        BagName lockedBagId;                                 // empty: everybody plays with their own bag
        std::optional<Period> newDuration;                   // how long after its creation it counts as new
        std::optional<Period> closeDuration;                 // how long before its end it is shown as leaving
        std::optional<Instant> featured, vipToasterEndTime;  // both end at these times
        std::optional<Instant> availableTime;                // listed from this time on
        std::vector<UserOverride> userDisplayOverrides;
        static void describe(auto& f) {
            using M = Metadata;
            f("name", &M::name), f("challengeImage", &M::challengeImage),
                f("challengeImageLite", &M::challengeImageLite);
            f("vipToasterImage", &M::vipToasterImage), f("difficultyImage", &M::difficultyImage);
            f("attachedVideo", &M::attachedVideo), f("categories", &M::categories), f("timeCreated", &M::timeCreated);
            f("lockedBagId", &M::lockedBagId), f("newDuration", &M::newDuration), f("featured", &M::featured);
            f("vipToasterEndTime", &M::vipToasterEndTime), f("closeDuration", &M::closeDuration);
            f("availableTime", &M::availableTime), f("userDisplayOverrides", &M::userDisplayOverrides);
        }
    };
    std::string id;
    std::vector<CurrencyPrice> entryFees;  // one in tickets at most, and one in something else
    int attemptsPerPurchase = 0;
    std::vector<ChallengeMission> missions;
    ChallengeTournament challengeTournament;
    std::optional<Instant> closeTime;  // none: it never closes
    std::optional<Metadata> metadata;
    std::optional<ChallengeStats> stats;  // set by the challenge service; never sent with the challenge

    bool isPastCloseTime() const;
    bool hasAvailableTime() const { return metadata && metadata->availableTime; }
    bool isPastAvailableTime() const;
    bool isWithinCloseDuration() const;  // stays true when it has closed
    std::string getChallengeImageUrl() const;
    std::string getLiteChallengeImageUrl() const;
    std::string getToasterImageUrl() const, getDifficultyImageUrl() const;  // empty without one
    std::optional<CurrencyPrice> getTicketEntryFee() const;
    std::optional<CurrencyPrice> getNonTicketEntryFee() const;
    bool isChallengeFree() const;
    float getEntryPrice(CurrencyType type) const;  // 0 if it is free, infinite if it does not take this currency
    std::string getLocalizedName() const;
    static void describe(auto& f) {
        using C = Challenge;
        f("id", &C::id), f("entryFees", &C::entryFees), f("attemptsPerPurchase", &C::attemptsPerPurchase);
        f("missions", &C::missions), f("challengeTournament", &C::challengeTournament), f("closeTime", &C::closeTime);
        f("metadata", &C::metadata);
    }
};
using ChallengePointer = std::shared_ptr<const Challenge>;

}
