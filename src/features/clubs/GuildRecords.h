#pragma once
#include "features/clubs/GuildInfo.h"

// Clubs as lists and boards show them, and what players send to found, change or find one.
namespace Game {

struct GuildSummary {
    std::string id, name, description;
    GuildJoinMode joinMode{};
    int memberCount = 0;
    DivisionType minimumDivision{};  // the lowest one in which players may join
    Instant createdTime{}, lastActivity{};
    GuildSeasonDivision seasonDivision{}, lastSeasonDivision{};
    std::string logo, location;
    Map<std::string, int> seasonPoints;  // by season
    int trophyCount = 0;

    std::int64_t points() const {
        std::int64_t sum = 0;
        for (auto& [season, points] : seasonPoints) sum += points;
        return sum;
    }
    static void describe(Fields<GuildSummary>& f);
};

struct GuildSettings {
    using GuildJoinMode = Game::GuildJoinMode;
    enum class ValidationResult { Passed, InvalidName, NoLogo };
    std::string name, description, location;
    GuildJoinMode joinMode{};
    int minimumJoinDivisionId = 0;
    std::string logoBytes;    // a PNG file that takes the place of the stock logo; base64 on the wire
    std::string stockLogoId;  // empty when the club has its own picture

    ValidationResult checkIfSettingsValid() const {
        return name.empty() ? ValidationResult::InvalidName : ValidationResult::Passed;
    }
    GuildSettings Clone() const { return *this; }

    Json writtenLogo() const;
    void readLogo(const Json& text);  // throws std::runtime_error when it is not base64
    static void describe(Fields<GuildSettings>& f);
};

struct GuildSearchParams {
    std::string name;      // a part of it
    std::string location;  // empty: any
    GuildSeasonDivision minimumLastSeasonDivision{};
    bool includeFull = false;
    bool inviteOnly = false;           // also clubs that players can only join by invitation
    bool checkQualifications = false;  // only clubs whose lowest division the player has reached
    GuildSearchParams copyGuildSearchParams() const { return *this; }
    static void describe(Fields<GuildSearchParams>& f);
};

enum class LeaderboardScope { SEASON, WEEKLY, ALL_TIME };
struct GuildLeaderboardEntry {
    struct RowData {
        int clubPoints = 0;
        static void describe(Fields<RowData>& f);
    };
    int rank = 0;
    std::string guildId;
    RowData rowData;
    static void describe(Fields<GuildLeaderboardEntry>& f);
};
struct GuildLeaderboardResult {
    std::vector<GuildLeaderboardEntry> topEntries, userLocalEntries;  // the best, and those around the club asked for
    int totalEntries = 0;
};

struct GuildSeasonCohort {
    struct GuildEntry {
        std::string guildId;  // on the wire it is the key of the map
        Instant createdTime{};
        static void describe(Fields<GuildEntry>& f);
    };
    struct LeaderboardEntry {
        std::string guildId;
        int points = 0, rank = 0;
        static void describe(Fields<LeaderboardEntry>& f);
    };
};
struct GuildSeasonCohortInfo {
    GuildSeasonDivision division{};
    Map<std::string, GuildSeasonCohort::GuildEntry> guilds;
};

// What clubs have earned on average in one window of a season.
struct SeasonScoreSnapshot {
    struct ScoreStats {
        int total = 0, population = 0;
        int getAverage() const { return population < 1 ? 0 : total / population; }
        static void describe(Fields<ScoreStats>& f);
    };
    Instant windowStart{};
    ScoreStats overallPoints;
    Map<GuildPointsCategory, ScoreStats> eventPoints;
    static void describe(Fields<SeasonScoreSnapshot>& f);
};

// The player's club as the player last saw it. Stored on the device.
struct GuildSnapshot {
    struct SnapshotMember {
        std::string id;
        std::int64_t points = 0;
        static void describe(Fields<SnapshotMember>& f);
    };
    std::string seasonId, guildId;
    GuildSeasonDivision snapshotDivision{};
    std::vector<SnapshotMember> members;  // the best first

    // Older versions have stored the division as a number, and an empty list of clubs beside it.
    int divisionNumber() const { return int(snapshotDivision); }
    void setDivisionNumber(int number) { snapshotDivision = GuildSeasonDivision(number); }
    static void describe(Fields<GuildSnapshot>& f);
};

}
