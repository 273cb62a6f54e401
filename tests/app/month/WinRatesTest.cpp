#include <iostream>

#include "../../Switches.h"
#include "Evenings.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"

// Whether the game finds opponents for everybody: real shots on the real holes, against opponents whom the server
// chooses, on the tour that the flag offers. WIN_RATES=200 ./test WinRates plays so many matches for each hand, and
// prints them by tour.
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

Rates play(const Fingers& fingers, float windMadeUpFor, int matches) {
    constexpr int anEvening = 9;
    Evenings evenings(fingers, anEvening);
    evenings.player.windMadeUpFor = windMadeUpFor;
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
    engine::LogCapture quiet;
    for (auto& fingers : allFingers)
        for (const float windMadeUpFor : {0.5f, 0.0f}) {
            if (!wanted && windMadeUpFor == 0) continue;
            const Rates rates = play(fingers, windMadeUpFor, matches);
            const std::string text =
                formatted("%-8s %s  matches ", fingers.name, windMadeUpFor > 0 ? "half the wind" : "no wind      ") +
                rates.matches.text() + "  tie-breakers " + rates.tieBreakers.text();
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
            EXPECT_LE(rates.matches.share(), isLongRun ? 0.6f : 0.95f) << text;
        }
}
