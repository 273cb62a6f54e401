#include <iostream>

#include "../../Switches.h"
#include "Evenings.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "server/GameDataPage.h"

// Whether the game finds opponents for everybody: real shots on the real holes, against opponents whom the server
// chooses, on the tour that the flag offers. WIN_RATES=200 ./test WinRates plays so many matches for each hand, and prints
// them by tour.
using namespace Game;

namespace {

struct Rate {
    int won = 0, played = 0;
    float share() const { return float(won) / float(std::max(played, 1)); }
    std::string text() const { return formatted("%3d of %3d (%2.0f %%)", won, played, share() * 100); }
};
struct Rates {
    Rate matches, tieBreakers;
    std::map<int, Rate> byTour;
};

struct Habit {
    const char* name;
    float windMadeUpFor, rematches;
};
constexpr Habit habits[] = {{"half the wind", 0.5f, 0}, {"no wind", 0, 0}, {"rematches", 0.5f, 1}};

Rates play(const Fingers& fingers, const Habit& habit, int matches) {
    constexpr int anEvening = 9;
    Evenings evenings(fingers, anEvening);
    evenings.player.windMadeUpFor = habit.windMadeUpFor;
    evenings.rematches = habit.rematches;
    Rates rates;
    while (rates.matches.played < matches) {
        const auto& day = evenings.play();
        if (day.played < anEvening) {
            ADD_FAILURE() << "they cannot pay: " << day.text();
            break;
        }
        rates.matches.won += day.won, rates.matches.played += day.played;
        rates.tieBreakers.won += day.tieBreakersWon, rates.tieBreakers.played += day.tieBreakers;
        for (auto& [tour, rate] : day.byTour)
            rates.byTour[tour].won += rate.first, rates.byTour[tour].played += rate.second;
    }
    return rates;
}

}

TEST(WinRates, EveryHandWinsAboutEverySecondMatch) {
    const char* wanted = switches::winRates.text();
    const int matches = wanted ? std::atoi(wanted) : 27;
    constexpr int longRun = 200;
    constexpr float chance = 0.034f;  // the standard deviation of the share that is won of so many
    engine::LogCapture quiet;
    for (auto& fingers : allFingers)
        for (auto& habit : habits) {
            if (!wanted && habit.windMadeUpFor == 0) continue;
            const Rates rates = play(fingers, habit, matches);
            const std::string text = formatted("%-8s %-14s matches ", fingers.name, habit.name) + rates.matches.text() +
                                     "  tie-breakers " + rates.tieBreakers.text();
            if (wanted) {
                std::cout << text;
                for (auto& [tour, rate] : rates.byTour)
                    std::cout << "  " << tour << ": " << rate.won << "/" << rate.played;
                std::cout << std::endl;
            }
            // A few matches tell only whether this player has any luck at all.
            const bool isPoor = &fingers == &std::end(allFingers)[-1], isLongRun = matches >= longRun;
            EXPECT_GE(rates.matches.share(), !isLongRun ? 0.3f : isPoor ? 0.4f : 0.45f) << text;
            if (isLongRun) EXPECT_GE(rates.tieBreakers.share(), isPoor ? 0.4f : 0.45f) << text;
            EXPECT_LE(rates.matches.share(), isLongRun ? 0.6f + chance : 0.97f) << text;  // nobody wins them all
        }
}

// Neither a newcomer nor somebody who has lost on purpose wins one "Rematch" after the other.
TEST(WinRates, NoOpponentCanBeBeatenOverAndOver) {
    constexpr int rematches = 80;
    constexpr float mostWins = 0.75f;
    constexpr struct {
        const char* who;
        int lostBefore, tour;
    } players[] = {{"a newcomer", 0, 1}, {"lost on purpose", 25, 6}};
    engine::LogCapture quiet;
    for (const auto& [who, lostBefore, tour] : players) {
        MonthPlayer player(allFingers[1]);
        player.comeBack(Instant() + std::chrono::days(20'577) + 19h);
        player.asServer([tour = tour](ServerCall& call) {
            User& user = call.player.change<User>();
            user.globalProgress->virtualCoins = 1'000'000;
            user.h2hUserData = std::make_shared<H2HUserData>();
            user.h2hUserData->getTourEntry(tour).maxTrophies =
                gameDataOf(call.server).h2hConfig.at(tour)->trophiesRequiredToUnlock;
        });
        player.isHoldingBack = true;
        for (int i = 0; i < lostBefore; ++i) player.playMatch(tour);
        player.isHoldingBack = false;
        player.playMatch(tour);
        int won = 0;
        for (int i = 0; i < rematches; ++i)
            won += player.playMatch(tour, MonthPlayer::Against::TheSameAgain).hasWon.value_or(false);
        EXPECT_LT(float(won) / rematches, mostWins) << who << ": " << won << " of " << rematches;
        if (switches::winRates) std::cout << who << ": " << won << " of " << rematches << " rematches won\n";
    }
}
