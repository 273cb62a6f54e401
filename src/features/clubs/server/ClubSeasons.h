#pragma once
#include "features/clubs/server/Club.h"
#include "features/social/server/Residents.h"
#include "server/Calendar.h"

namespace Game {

// One season. It begins on a Monday, with some days for all clubs; then come the playoffs and the finals.
struct ClubSeason {
    int number = 0;  // counts on when the host puts another series in the place of the old one
    std::string id;  // "dawn_***_2931"
    std::shared_ptr<const GuildSeasonConfig> config{};
    std::vector<Instant> times{};    // when each stage begins, and its end
    std::vector<Instant> windows{};  // when each day of it begins

    Instant start() const { return config->seasonStart; }
    Instant end() const { return config->seasonEnd; }
    GuildSeasonStage stageOf(Instant when) const;  // END_SEASON from its end on
    int windowAt(Instant when) const;              // the last one after the end
    Instant windowEnd(int window) const;
};

// When seasons take place (content/events/clubs.json), by which rules (content/clubs/season.json), and what residents
// earn in them. That is worked out from the resident and the day, even for days when the server was not running.
class ClubSeasons {
public:
    static constexpr Duration step = std::chrono::minutes(10);  // residents' points only change at such steps

    explicit ClubSeasons(GameServer& server);
    const ClubSeason* at(Instant when);    // the one that runs; none without the content
    const ClubSeason* number(int number);  // none before the first
    const ClubSeason* find(const std::string& id);

    struct Earned {
        Instant when;
        GuildPointsCategory category;
        int points;
    };
    using Day = std::vector<Earned>;  // one window of a season
    // What a resident earns in one window of a season, in the order of time. In playoffs and finals, the members of a
    // club of residents earn together what the rules of its division allow. Valid until the next call.
    const Day& earned(const Resident& resident, const ClubSeason& season, int window);

private:
    struct Name {
        NameOf<ClubSeason> title;
        static void describe(auto& f) { f("title", &Name::title); }
    };
    std::optional<Day>& dayOf(const Resident& resident, const ClubSeason& season, int window);
    Day workOut(const Resident& resident, const ClubSeason& season, int window) const;
    // All that the members earn in this stage.
    void workOutTogether(const StoredClub& club, const ClubSeason& season, GuildSeasonStage stage);

    GameServer& server;
    std::optional<Calendar<Name>::Run> runOf(int number) const;
    static std::string idOf(const Calendar<Name>::Run& run, int number);
    Calendar<Name> calendar;
    GuildSeasonConfig rules;
    int tours = 1;
    std::map<int, ClubSeason> known;
    std::unordered_map<std::uint64_t, std::vector<std::optional<Day>>> workedOut;  // by season and resident
};

// Where a club stands in a season.
struct ClubStanding {
    std::string clubId;
    std::array<int, 3> points{};     // in the regular season, the playoffs and the finals
    GuildSeasonDivision division{};  // by the sum of these
    // Set from the playoffs on; empty for a club that has missed them.
    std::string cohortId;
    GuildSeasonDivision cohortDivision{};
    int playoffRank = 0, finalsRank = 0;  // 0: not in it
    int total() const { return points[0] + points[1] + points[2]; }
};

// Shares out a division's clubs among cohorts of the same size, in which they compete from the playoffs on. Where the
// numbers do not come out even, the best clubs of the next lower division fill the free places.
void formCohorts(std::vector<ClubStanding>& rows, const ClubSeason& season, Instant when);

}
