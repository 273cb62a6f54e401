#pragma once
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "server/GameServer.h"

namespace Game {

// An entry of content/events/cups.json.
struct CupPlan {
    struct Points {
        int maxRank = 0, points = 0;
        static void describe(auto& f) { f("maxRank", &Points::maxRank), f("points", &Points::points); }
    };
    std::string logo, toaster;                 // pictures, by their paths on the server
    std::vector<Points> points, battlePoints;  // of a tournament and a battle, by place
    // Coins are thousandths of the purse.
    Map<CrestalCupType, std::vector<BagRewardPreview::RewardDefn>> prizes;
    Map<CrestalCupBracket, int> purses;

    static int pointsOf(const std::vector<Points>& points, int rank);
    static void describe(Fields<CupPlan>& f);
};

// All that a player has done in the battles of a cup.
struct CupBattles {
    int battles = 0, firstPlaces = 0, topTen = 0, secondStages = 0, lastStages = 0;
    int places = 0, scored = 0, points = 0;  // sums; the points are the cup's

    void add(int rank, int stages, int pointsInStages, int pointsOfCup);
    double average(double sum) const { return battles ? sum / battles : 0; }
    static void describe(Fields<CupBattles>& f);
};

// Fifty who are ranked together, in the shared state by the id of their cohort: residents of a bracket, and the few
// players who came in while the group was new. For all of them everything counts from the group's beginning. A
// resident's points at any instant follow from the resident, the cohort and that instant, so only the players' own
// results are kept.
struct CupGroup {
    static constexpr int size = 50, mostPlayers = 5;
    static constexpr Duration opensFor = std::chrono::days(1);  // to further players

    struct Player {
        std::string userId;
        std::vector<CrestalCupLeaderboard::Entry::TournamentEntry> tournaments;
        CupBattles battles;
        std::optional<int> tourRank, battleRank;  // given by a tester
        int tournamentScore() const;
        // A tournament is one result, even with several stages: it has the latest place, and the points of all stages.
        void add(CrestalCupLeaderboard::Entry::TournamentEntry result);
        static void describe(Fields<Player>& f);
    };
    using Table = std::vector<CrestalCupLeaderboard::Entry>;  // the best of the whole cup first

    std::string crestalCupId;
    CrestalCupBracket bracket{};
    Instant begin{}, end{};
    std::vector<std::string> residents;
    std::vector<Player> players;      // in the order in which they came
    std::optional<Table> finalTable;  // once it is over and somebody has looked

    double daysPlayed(Instant now) const;  // at least one
    bool isOpen(Instant now) const {
        return now >= begin && now < begin + opensFor && std::ssize(players) < mostPlayers;
    }
    void add(const std::string& userId);  // in a full group, the last resident makes room
    Player* find(const std::string& userId);
    static void describe(Fields<CupGroup>& f);
};

// None for the first division: the lowest bracket begins with the second one.
std::optional<CrestalCupBracket> bracketOf(int division);
std::vector<std::string> residentsOfCup(GameServer& server, const std::string& groupId, CrestalCupBracket bracket);

// What a player or a resident of the group has done in battles.
CupBattles battlesOf(GameServer& server, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
                     const std::string& userId, Instant when);

// The table as it stands then; after the end, the final one.
CupGroup::Table tableOf(GameServer& server, const std::string& groupId, const CupGroup& group, const CupPlan& plan,
                        Instant when);

}
