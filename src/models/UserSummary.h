/*
 * Data records for what other players may see of a player, from play statistics to trophies.
 * UserSummary is the root: it holds the ball, badge, guild and course records by value, but the
 * cup entries through shared pointers. The describe functions tie each text key to a member, so
 * that generic code can go through a record without knowing its type. SocialUserInfo and
 * UnlimitedBalls stand apart from that tree.
 */
#pragma once
#include "models/User.h"

// Other players, with the data that everybody may see.
namespace Game {

struct GameplayStats {  // achieved with one ball
    int holeInOnes = 0, albatrosses = 0, eagles = 0, birdies = 0;
    float longestDrive = 0, longestPutt = 0;
    static void describe(Fields<GameplayStats>& f);
};
struct BallCollection {
    Map<std::string, GameplayStats> ballStats;
    Map<std::string, int> ballsAcquired;  // a value above 0 means owned
    // As a template, this takes whatever collector of fields the caller passes. Its body therefore
    // has to stay in the header. The keys are plain text, so renaming a member does not change
    // them.
    static void describe(auto& f) {
        f("ballStats", &BallCollection::ballStats), f("ballsAcquired", &BallCollection::ballsAcquired);
    }
};
struct TournamentBadge {
    // The empty braces give the enum its zero value; without them a fresh badge would hold an
    // undefined division.
    DivisionType division{};
    int rank = 0, score = 0;
    std::string imageUrl;
    static void describe(auto& f) {
        f("division", &TournamentBadge::division), f("rank", &TournamentBadge::rank),
            f("score", &TournamentBadge::score), f("imageUrl", &TournamentBadge::imageUrl);
    }
};
struct UserCourseMasterySummary {
    int percentageCompleted = 0, coursesCompleted = 0, totalPoints = 0, tiersCompleted = 0;
    Map<std::string, int> challengesCompleted;
    CourseMasteryTier masteryPinTier{};
    static void describe(Fields<UserCourseMasterySummary>& f);
};
struct GuildSeasonRecord {
    std::string id, guildId;
    GuildSeasonStage stagesProcessedThrough{};
    // A set, so a title that comes twice is kept once.
    std::set<GuildSeasonTitle> titles;
    GuildSeasonDivision seasonDivision{}, playoffsDivision{};
    bool completedSeasonWithGuild = false;
    // Either may be missing, which is not the same as 0. With a maxTrophyRank of 3, rank 3 gets a
    // trophy and rank 4 does not.
    std::optional<int> rank, maxTrophyRank;  // ranks up to maxTrophyRank get a trophy
    Instant seasonEnd{};
    bool isInTrophyRanks() const;
    static void describe(Fields<GuildSeasonRecord>& f);
};
struct UserGuildSummary {
    std::vector<GuildSeasonRecord> seasonRecords;
    static void describe(auto& f) { f("seasonRecords", &UserGuildSummary::seasonRecords); }
};
// The numbers follow from the order: completeQSchool is 0, playedgamefor1year is 1. A new badge
// put in the middle would shift the numbers of those after it.
enum class AchievementBadgeType {
    completeQSchool,
    playedgamefor1year,
    playedgamefor2years,
    playedgamefor3years,
    _500H2HWins,
    _1000H2HWins,
    _2000H2HWins,
    battleRoyale1stplacewin,
    battleRoyale10Top10wins,
    reachedVeteranDivision,
    reachedProDivision,
    reachedTourProDivision,
    reachedTour4,
    reachedTour5,
    reachedTour6,
    reachedTour7,
    reachedTour8,
    reachedTour9,
    reachedTour10,
    reachedTour11,
    reachedTour12,
};

// Balls that every player owns, whatever the server sends. They are taken from the game data when it arrives.
struct UnlimitedBalls {
    // A ball in this list counts as owned even if ballsAcquired has no entry for it.
    std::vector<std::string> ids;
};

// The declaration is enough for the shared pointers below; code that looks into an entry needs the
// full type.
struct CrestalCupEntry;
struct UserSummary {
    std::string userId, guildId;
    std::optional<GlobalProgress> globalProgress;
    Map<int, TourEntry> tourEntries;
    std::optional<Instant> dateJoined;
    int division = 0, maxDivisionReached = 0, h2hGamePlayed = 0, h2hGamesWon = 0, battleFinalRoundsReached = 0,
        battleWins = 0;
    // Has 64 bits, because a total above 2147483647 would overflow a 32-bit int.
    std::int64_t coinsWon = 0;
    float longestDrive = 0, longestPutt = 0;
    int holesInOne = 0, albatrosses = 0, eagles = 0, birdies = 0;
    std::vector<TournamentBadge> tournamentBadges;
    std::vector<AchievementBadgeType> achievementBadges;
    BallCollection ballCollection;
    std::vector<std::shared_ptr<CrestalCupEntry>> crestalCupEntries;
    bool allowGuildInvitations = false;
    std::optional<UserGuildSummary> userGuildSummary;
    std::optional<UserCourseMasterySummary> userCourseMasterySummary;

    int totalTrophies() const;
    void afterRead();
    static void describe(Fields<UserSummary>& f);
};

struct SocialUserInfo {
    std::string userId, name, imageUrl, frameId, guildId;
    bool celebrity = false;
    static void describe(Fields<SocialUserInfo>& f);
};

}
