#pragma once
#include "core/tasks/ZipUtils.h"
#include "engine/describe/Json.h"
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
    static void describe(auto& f) {
        using G = GuildSummary;
        f("id", &G::id), f("name", &G::name), f("description", &G::description), f("joinMode", &G::joinMode);
        f("memberCount", &G::memberCount), f("minimumDivision", &G::minimumDivision);
        f("createdTime", &G::createdTime), f("lastActivity", &G::lastActivity);
        f("seasonDivision", &G::seasonDivision), f("lastSeasonDivision", &G::lastSeasonDivision);
        f("logo", &G::logo), f("location", &G::location), f("seasonPoints", &G::seasonPoints);
        f("trophyCount", &G::trophyCount);
    }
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

    Json writtenLogo() const { return logoBytes.empty() ? Json() : Json(ZipUtils::encodeBytesToString(logoBytes)); }
    void readLogo(const Json& text) {  // throws std::runtime_error when it is not base64
        if (!text.isNull()) logoBytes = ZipUtils::decodeStringToBytes(text.asText());
    }
    static void describe(auto& f) {
        using G = GuildSettings;
        f("name", &G::name), f("description", &G::description), f("location", &G::location);
        f("joinMode", &G::joinMode);
        f("minimumJoinDivisionId", &G::minimumJoinDivisionId), f("stockLogoId", &G::stockLogoId);
        f.property("logoBytes", &G::writtenLogo, &G::readLogo);
    }
};

struct GuildSearchParams {
    std::string name;      // a part of it
    std::string location;  // empty: any
    GuildSeasonDivision minimumLastSeasonDivision{};
    bool includeFull = false;
    bool inviteOnly = false;           // also clubs that players can only join by invitation
    bool checkQualifications = false;  // only clubs whose lowest division the player has reached
    GuildSearchParams copyGuildSearchParams() const { return *this; }
    static void describe(auto& f) {
        using G = GuildSearchParams;
        f("name", &G::name), f("location", &G::location), f("minimumLastSeasonDivision", &G::minimumLastSeasonDivision);
        f("includeFull", &G::includeFull), f("inviteOnly", &G::inviteOnly);
        f("checkQualifications", &G::checkQualifications);
    }
};

enum class LeaderboardScope { SEASON, WEEKLY, ALL_TIME };
struct GuildLeaderboardEntry {
    struct RowData {
        int clubPoints = 0;
        static void describe(auto& f) { f("clubPoints", &RowData::clubPoints); }
    };
    int rank = 0;
    std::string guildId;
    RowData rowData;
    static void describe(auto& f) {
        f("rank", &GuildLeaderboardEntry::rank), f("guildId", &GuildLeaderboardEntry::guildId);
        f("rowData", &GuildLeaderboardEntry::rowData);
    }
};
struct GuildLeaderboardResult {
    std::vector<GuildLeaderboardEntry> topEntries, userLocalEntries;  // the best, and those around the club asked for
    int totalEntries = 0;
};

struct GuildSeasonCohort {
    struct GuildEntry {
        std::string guildId;  // on the wire it is the key of the map
        Instant createdTime{};
        static void describe(auto& f) { f("createdTime", &GuildEntry::createdTime); }
    };
    struct LeaderboardEntry {
        std::string guildId;
        int points = 0, rank = 0;
        static void describe(auto& f) {
            f("guildId", &LeaderboardEntry::guildId), f("points", &LeaderboardEntry::points);
            f("rank", &LeaderboardEntry::rank);
        }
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
        static void describe(auto& f) { f("total", &ScoreStats::total), f("population", &ScoreStats::population); }
    };
    Instant windowStart{};
    ScoreStats overallPoints;
    Map<GuildPointsCategory, ScoreStats> eventPoints;
    static void describe(auto& f) {
        f("windowStart", &SeasonScoreSnapshot::windowStart), f("overallPoints", &SeasonScoreSnapshot::overallPoints);
        f("eventPoints", &SeasonScoreSnapshot::eventPoints);
    }
};

// The player's club as the player last saw it. Stored on the device.
struct GuildSnapshot {
    struct SnapshotMember {
        std::string id;
        std::int64_t points = 0;
        static void describe(auto& f) { f("id", &SnapshotMember::id), f("points", &SnapshotMember::points); }
    };
    std::string seasonId, guildId;
    GuildSeasonDivision snapshotDivision{};
    std::vector<SnapshotMember> members;  // the best first

    // Older versions have stored the division as a number, and an empty list of clubs beside it.
    int divisionNumber() const { return int(snapshotDivision); }
    void setDivisionNumber(int number) { snapshotDivision = GuildSeasonDivision(number); }
    static void describe(auto& f) {
        using G = GuildSnapshot;
        f("seasonId", &G::seasonId), f("guildId", &G::guildId), f("members", &G::members);
        f.property("snapshotDivision", &G::divisionNumber, &G::setDivisionNumber);
    }
};

}
