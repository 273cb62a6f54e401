#pragma once
#include "MonthPlayer.h"

namespace Game {

// What a player does in an evening, in this order. A feature that brings players coins, gems, cards or trophies adds
// its line to `sources()` in Evenings.cpp; the ledger and the table of a month follow.
struct Evenings;
// What the evening begins with: what missions ask for here and there, or the matches, or the battles.
enum class Order { Missions, Matches, Battles };
inline constexpr const char* allOrders[] = {"missions first", "matches first", "battles first"};
struct Source {
    const char* name;
    std::function<void(Evenings&)> play;
    std::optional<Order> first{};  // comes before all other play in such an evening
};
const std::vector<Source>& sources();

struct Evenings {
    Evenings(const Fingers& fingers, int matches, std::uint64_t seed = 1) : player(fingers, seed), matches(matches) {}

    std::optional<Order> order = Order::Missions;  // of each evening; none: drawn
    float rematches = 0.5f;                        // of the matches that an evening has after the first one

    struct Day {
        int number = 0;
        Order order{};
        std::int64_t coins = 0, gems = 0;
        int tour = 0, highestTour = 0, trophies = 0, division = 1;  // the tour that is played at the end
        int seasonRanks = 0;
        int played = 0, won = 0, tieBreakers = 0, tieBreakersWon = 0;
        std::map<int, std::pair<int, int>> byTour;  // won and played
        int clubsImproved = 0;                      // those that are played with from then on
        bool couldPay = true;                       // some tour, before each match
        std::vector<std::string> news;              // what was new to the player
        std::string text() const;
    };
    const Day& play();  // the next evening
    const Day& today() const { return days.back(); }
    Day& day() { return days.back(); }

    void openBags();
    void improveClubs();
    void playMatches();
    std::int64_t coinsKept();  // for the highest open tour, when the player pays for a club

    struct Battle {
        DivisionType division{};
        Order order{};  // of its evening
        int day = 0, place = 0;
        bool isInFirstWeek = false;  // of the player's battles in that division
    };
    struct Earned {
        std::int64_t coins = 0, gems = 0, cards = 0;
        double minutes = 0;
    };
    MonthPlayer player;
    const int matches;  // an evening
    std::vector<Day> days;
    std::map<std::string, Earned> ledger;  // by source
    std::vector<Battle> battles;
    std::vector<std::string> opponents;  // whom the server has found, in this order; without rematches
    std::int64_t paidForClubs = 0;

private:
    void note(const std::string& what);  // unless it is known
    void noteWhatIsNew();
    int cards();
    std::set<std::string> known;
};

}
