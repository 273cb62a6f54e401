#pragma once
#include "features/clubs/GuildRecords.h"
#include "features/clubs/server/ClubSeasons.h"

namespace Game {

// All clubs of the server, including those of residents, and where they stand.
class Clubs {
public:
    using Season = GuildInfo::GuildSeasonInstance;
    static constexpr int seasonsWorkedOut = 6;  // of the past, for clubs of residents

    explicit Clubs(GameServer& server) : seasons(server), server(server) {}

    const StoredClub* find(const std::string& clubId);  // or none; valid for the present call
    StoredClub& change(const std::string& clubId);      // stores it from then on. Throws std::out_of_range for none
    StoredClub& add(StoredClub club);                   // a new one, which gets its id
    std::vector<const StoredClub*> all();
    std::vector<std::string> stored();
    std::string clubOf(const std::string& userId);  // of a player or a resident; empty without one
    int mostMembers();
    // Not in seasons before it was founded, unless it has points there: then a clock was ahead when it was founded.
    static bool takesPart(const StoredClub& club, const ClubSeason& season);

    // --- seasons. All of it is worked out for any time, even one that is long past.
    const std::vector<ClubStanding>& standings(const ClubSeason& season, Instant when);               // the best first
    const ClubStanding* standing(const ClubSeason& season, Instant when, const std::string& clubId);  // or none
    // The present or last season of the club. `Short` has one window for each stage.
    enum class Detail { AllWindows, Short };
    Season seasonOf(const StoredClub& club, const ClubSeason& season, Instant when, Detail detail = Detail::AllWindows);
    const Map<std::string, Season>& completedSeasons(const StoredClub& club, Instant when);
    int pointsBefore(const ClubSeason& season, const std::string& clubId);  // in all completed seasons
    // Works out a part of what the all-time boards need. All at once would hold up the server for a tenth of a second.
    void prepare();
    std::vector<SeasonScoreSnapshot> averages(const ClubSeason& season, Instant when);
    static GuildSeasonDivision lastDivision(const Map<std::string, Season>& completed);
    GuildSeasonDivision lastDivision(const StoredClub& club, Instant when);  // the same, quicker where nobody has asked

    ClubSeasons seasons;

private:
    // Calls `see`, a void(userId, window, category, points, when), for all that counts for the club until then.
    template <class F>
    void eachScore(const StoredClub& club, const ClubSeason& season, Instant when, F see);
    std::array<int, 3> pointsOf(const StoredClub& club, const ClubSeason& season, Instant when);
    void addTitles(Season& shown, const StoredClub& club, const ClubSeason& season, Instant when);
    static Instant inSteps(const ClubSeason& season, Instant when);

    GameServer& server;
    struct Prepared {
        int season = -1, seasons = 0;  // the present one; how many before it have their table
        std::size_t clubs = 0;
    } prepared;
    int version = 0;  // goes up with each change of a club
    struct Table {
        int version = -1;
        std::vector<ClubStanding> rows;
        std::unordered_map<std::string, std::size_t> byClub;
    };
    const Table& table(const ClubSeason& season, Instant when);
    std::vector<ClubStanding> rowsOf(const ClubSeason& season, Instant step);
    const std::vector<std::array<int, 3>>& pointsOfResidents(const ClubSeason& season, Instant step);
    std::map<std::pair<int, Instant>, Table> tables;
    std::map<std::pair<int, Instant>, std::vector<std::array<int, 3>>> residentPoints;  // by the number of the club
    std::map<std::string, std::pair<int, Map<std::string, Season>>> pasts;              // of clubs of residents
};

}
