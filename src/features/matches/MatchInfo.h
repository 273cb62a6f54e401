#pragma once
#include "engine/random/Random.h"
#include "models/BattleConfig.h"
#include "models/Inventory.h"
#include "play/modes/ShotResults.h"

// A match as it is described to its players, and how they stand. Matches of two, rounds of a tournament and stages of a
// battle all use it.
namespace Game {

enum class MatchHoleType { REGULATION, TIEBREAKER };
enum class FinalMatchStatus { COMPLETE, TIME_EXPIRED, USER_CANCELLED };

struct MatchHoleInfo {
    std::string course;               // its id
    int hole = 0;                     // the number on its course
    std::vector<MatchWindInfo> wind;  // one after the other, while the hole is being played
    int pin = 0, tee = 0;
    MatchHoleType matchHoleType{};
    static void describe(auto& f) {
        f("course", &MatchHoleInfo::course), f("hole", &MatchHoleInfo::hole), f("wind", &MatchHoleInfo::wind);
        f("pin", &MatchHoleInfo::pin), f("tee", &MatchHoleInfo::tee);
        f("matchHoleType", &MatchHoleInfo::matchHoleType);
    }
};
struct MatchCourseInfo {
    std::string course, tieBreakerCourse;
    std::vector<MatchHoleInfo> holes;                  // events and actions name a hole by its place here
    const MatchHoleInfo* getHoleInfo(int hole) const;  // the first with this number, or none
    static void describe(auto& f) {
        f("course", &MatchCourseInfo::course), f("tieBreakerCourse", &MatchCourseInfo::tieBreakerCourse);
        f("holes", &MatchCourseInfo::holes);
    }
};

// How well a computer golfer is to play.
struct MatchBotConfig {
    bool hasReceivedShotData = false;
    int targetShotCount = 0;  // on the match's own hole
    // On tie-breakers' holes: feet from the cup.
    float targetTieBreakerDistanceMin = 0, targetTieBreakerDistanceMax = 0;
    static void describe(auto& f) {
        f("hasReceivedShotData", &MatchBotConfig::hasReceivedShotData);
        f("targetShotCount", &MatchBotConfig::targetShotCount);
        f("targetTieBreakerDistanceMin", &MatchBotConfig::targetTieBreakerDistanceMin);
        f("targetTieBreakerDistanceMax", &MatchBotConfig::targetTieBreakerDistanceMax);
    }
};

struct MatchPlayerInfo {
    enum class MatchStatus { ACTIVE, ELIMINATED, FORFEITED, DISCONNECTED };
    std::string userId;
    std::optional<MatchBotConfig> botConfig;  // of computer golfers only
    std::shared_ptr<Inventory> inventory;     // what the player plays with
    Map<int, int> trophies;                   // by tour, as the match began
    int totalMaxTrophies = 0;
    std::optional<CourseMasteryTier> masteryPinTier;  // of the mastery pin that the player uses

    int getTotalTrophies() const;
    int getTrophiesForTour(int tour) const;
    static void describe(auto& f) {
        f("userId", &MatchPlayerInfo::userId), f("botConfig", &MatchPlayerInfo::botConfig);
        f("inventory", &MatchPlayerInfo::inventory), f("trophies", &MatchPlayerInfo::trophies);
        f("totalMaxTrophies", &MatchPlayerInfo::totalMaxTrophies);
        f("masteryPinTier", &MatchPlayerInfo::masteryPinTier);
    }
};

struct MatchScorecard {
    struct HoleScore {
        int strokes = 0, tiebreaker = 0;
        bool holeCompleted = false;
        GreenInRegulationType gir{};
        static void describe(auto& f) {
            f("strokes", &HoleScore::strokes), f("tiebreaker", &HoleScore::tiebreaker);
            f("holeCompleted", &HoleScore::holeCompleted), f("gir", &HoleScore::gir);
        }
    };
    struct PlayerScorecard {
        std::vector<HoleScore> holeScores;  // by the hole's index
        bool displayEarly = false;          // set by the code that shows it

        int getTotalStrokes() const;  // of completed holes, as the next one
        int getTiebreaker() const;
        int getStrokesOfHoles(int currentHoleIndex) const;  // of all before it, completed or not
        static void describe(auto& f) { f("holeScores", &PlayerScorecard::holeScores); }
    };
    Map<std::string, PlayerScorecard> playerScorecards;  // by user

    // None for a hole that the player has not begun.
    HoleScore* find(const std::string& userId, int holeIndex);
    const HoleScore* find(const std::string& userId, int holeIndex) const;
    int getCurrentHoleIndex(const std::string& userId) const;          // the first that is not completed, or -1
    int getHoleScore(const std::string& userId, int holeIndex) const;  // its strokes
    bool isPlayComplete(const std::string& userId, int holeIndex) const;
    static void describe(auto& f) { f("playerScorecards", &MatchScorecard::playerScorecards); }
};

struct MatchLeaderboardEntry {
    std::string userId;
    int score = 0;
    MatchPlayerInfo::MatchStatus matchStatus{};
    bool forfeited() const {
        return matchStatus == MatchPlayerInfo::MatchStatus::FORFEITED ||
               matchStatus == MatchPlayerInfo::MatchStatus::DISCONNECTED;
    }
    bool eliminated() const { return matchStatus != MatchPlayerInfo::MatchStatus::ACTIVE; }
    static void describe(auto& f) {
        f("userId", &MatchLeaderboardEntry::userId), f("score", &MatchLeaderboardEntry::score);
        f("matchStatus", &MatchLeaderboardEntry::matchStatus);
    }
};
struct MatchHoleLeaderboardEntry : MatchLeaderboardEntry {
    bool holeCompleted = false;           // the ball is in the cup
    std::optional<float> distanceToHole;  // feet; none without a shot
    std::optional<float> distanceToInnerLip() const;
    std::optional<float> distanceToOuterLip() const;
    bool wasShotTaken() const { return holeCompleted || distanceToHole.value_or(0) > 0; }
    bool wasHoleInOne() const { return holeCompleted; }
    static void describe(auto& f) {
        MatchLeaderboardEntry::describe(f), f("holeCompleted", &MatchHoleLeaderboardEntry::holeCompleted);
        f("distanceToHole", &MatchHoleLeaderboardEntry::distanceToHole);
    }
};

struct MatchInfo {
    std::string id;
    std::vector<MatchPlayerInfo> players;  // a player's index is the place in this list
    MatchCourseInfo matchCourseInfo;
    std::shared_ptr<MatchScorecard> scorecard;
    Period shotTimerDuration;
    int maxAllowedShots = 0;    // on one hole
    std::string chatChannelId;  // empty without a chat
    bool isFriendMatch = false, zeroTrophiesToLose = false, allowTrophiesInFriendMatches = false;
    int manifestId = 0;  // of the content that its holes are loaded from; 0: the newest

    const MatchPlayerInfo* getPlayer(const std::string& userId) const;  // or none
    static void describe(auto& f) {
        f("id", &MatchInfo::id), f("players", &MatchInfo::players), f("matchCourseInfo", &MatchInfo::matchCourseInfo);
        f("scorecard", &MatchInfo::scorecard), f("shotTimerDuration", &MatchInfo::shotTimerDuration);
        f("maxAllowedShots", &MatchInfo::maxAllowedShots), f("manifestId", &MatchInfo::manifestId);
        f("chatChannelId", &MatchInfo::chatChannelId);
        f("isFriendMatch", &MatchInfo::isFriendMatch), f("zeroTrophiesToLose", &MatchInfo::zeroTrophiesToLose);
        f("allowTrophiesInFriendMatches", &MatchInfo::allowTrophiesInFriendMatches);
    }
};

// The wind of a hole's next shot. The hole's winds take turns, stroke by stroke; none if it has none.
inline std::optional<MatchWindInfo> roundWind(const MatchHoleInfo& hole, int strokes) {
    if (hole.wind.empty()) return std::nullopt;
    return hole.wind[std::size_t(std::max(0, strokes)) % hole.wind.size()];
}

// Draws so many winds for a hole's description.
inline std::vector<MatchWindInfo> windsBetween(Random& random, int least, int most, int count) {
    std::vector<MatchWindInfo> winds;
    for (int i = 0; i < count; ++i) winds.push_back({float(random.between(least, most + 1)), random.between(0, 360)});
    return winds;
}

}
