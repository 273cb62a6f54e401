/*
 * Works out coins a minute for each tour by expected values; no shots are played here. Prizes,
 * fees and stages come from the game's data and from answers of the services, while the chances
 * and durations are constants here and in MonthPlayer. Each mode's expected coins are divided by
 * the minutes it takes, so a change to a duration shifts whole columns.
 */
#include "ModeTable.h"

#include "engine/text/PlainText.h"
#include "features/h2h/TourRules.h"
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

namespace {

// Averages of play; the field is the number of places among which a tournament's prizes are
// spread.
constexpr double strokesAHole = 4.3, placesInAField = 100;
// How often a player reaches each round of a battle, and wins.
constexpr double reaches[] = {1, 0.88, 0.34, 0}, winsBattle = 0.08;
// The shares add up to 1, so coinsInABag gives the mean of one bag.
constexpr std::pair<const char*, double> wonBags[] = {
    {"bronze", 0.7}, {"silver", 0.23}, {"gold", 0.06}, {"platinum", 0.01}};

// The time before the first aim and for the results is paid once, so more holes make it weigh
// less.
double minutesOf(int holes) {
    return (MonthPlayer::untilTheFirstAim + MonthPlayer::results +
            holes * (strokesAHole * MonthPlayer::aStroke + MonthPlayer::betweenHoles)) /
           60;
}

double coinsInABag(const GlobalGameData& data, int tour) {
    double coins = 0;
    for (auto& [type, share] : wonBags) {
        // A bag that the data lacks, or one without a range of coins, adds nothing. A bronze bag
        // of 100 to 200 coins adds 0.7 * 150 = 105.
        const auto* item = data.rewards.get("reward.mysterybox.tier-" + std::to_string(tour) + "." + type);
        if (item && item->metadata && item->metadata->virtualRange)
            coins += share * (item->metadata->virtualRange->min + item->metadata->virtualRange->max) / 2;
    }
    return coins;
}

}

std::vector<ModeRow> modeTable(MonthPlayer& player) {
    std::shared_ptr<const TournamentScheduleUpdatedEvent::Schedule> schedule = player.schedule();
    // Takes the first tournament of the series in the schedule, and gives 0 if its config doesn't
    // come.
    auto ofRound = [&](const std::string& series, int division) {
        for (auto& tournament : *schedule) {
            if (!tournament->id.starts_with(series + "-")) continue;
            const auto config = player.answerTo(
                getService<TournamentServiceApi>().getTournamentRewardsAndUpdateConfigIfNeeded(tournament->id));
            if (!config) return 0.0;
            const auto& its = (*config)->divisions.at(std::size_t(division));
            double coins = 0;
            int ranked = 0, holes = 0;
            for (auto& prize : its.rewardPreview->rewards) {
                // A prize goes to the ranks after the last prize's maxRank up to its own. If the
                // first ends at 1 and the second at 10, the second has 9 of 100 places, so 1000
                // coins count as 90.
                coins += double(prize.coins) * (prize.maxRank - ranked) / placesInAField;
                ranked = prize.maxRank;
            }
            for (auto& stage : its.stages) holes += int(stage.holeInfo.size());
            return (coins - (its.cost ? its.cost->price : 0)) / minutesOf(holes);
        }
        ADD_FAILURE() << "there is no " << series;
        return 0.0;
    };
    auto battleOf = [&](const std::string& series) {
        const auto next = player.nextBattle(series);
        return next ? player.answerTo(getService<BattleServiceApi>().getBattleRewardsAndUpdateConfigIfNeeded(next->id))
                    : std::nullopt;
    };
    const auto battle = battleOf("royale"), starBattle = battleOf("stars");
    auto ofBattle = [&](const std::optional<std::shared_ptr<const BattleConfig>>& config, int division) {
        constexpr double aStage = 86 / 60.0, lobby = 0.5;  // minutes
        if (!config) return 0.0;
        const auto& its = (*config)->divisions.at(std::size_t(division));
        double coins = 0, minutes = lobby + MonthPlayer::results / 60;
        int last = its.maxParticipants;  // place of a round
        for (std::size_t round = 0; round < its.stages.size(); ++round) {
            // The round's losers take the places from first to last, those below its cut. The next
            // round then ends at the cut.
            const int first = its.stages[round].cutLine + 1;
            // The share of battles that end in this round: 1 - 0.88 = 0.12 in the first. Where the
            // cut is 1, the winner's 0.08 is taken out, as it is added after the loop with the
            // first prize.
            const double ends = reaches[round] - reaches[round + 1] - (first == 2 ? winsBattle : 0);
            for (auto& prize : its.rewardPreview->rewards) {
                const int before = &prize == &its.rewardPreview->rewards.front() ? 0 : (&prize - 1)->maxRank;
                // The places that the prize and the round have in common. With losers at 5 to 8
                // and a prize for 4 to 6, before is 3 and this is 6 - 4 = 2, half of the round's
                // four places.
                const int places = std::min(prize.maxRank, last) - std::max(before, first - 1);
                coins += double(prize.coins) * ends * std::max(places, 0) / (last - first + 1);
            }
            // Later rounds take time just as often as they are reached: 1 + 0.88 + 0.34 = 2.22
            // stages of 86 s are about 3.2 minutes.
            minutes += aStage * reaches[round], last = first - 1;
        }
        coins += double(its.rewardPreview->rewards.front().coins) * winsBattle;
        return (coins - (its.cost && its.cost->currency == CurrencyType::Virtual ? its.cost->price : 0)) / minutes;
    };
    std::vector<ModeRow> rows;
    // Divisions are counted from 0 and tours from 1, hence tour - 1. Matches are halved because
    // every second one is won.
    for (auto& [tour, config] : player.data().h2hConfig)
        rows.push_back({.tour = tour,
                        .fee = config->coinCost,
                        .match = coinsInABag(player.data(), tour) / 2 / minutesOf(1),
                        .matchWithFullSlots = coinsInsteadOfBag(*config) / 2 / minutesOf(1),
                        .freeRound = ofRound("heron-nine", tour - 1),
                        .round = ofRound("vale-four", tour - 1),
                        .cup = ofRound("cup", tour - 1),
                        .battle = ofBattle(battle, tour - 1),
                        .starBattle = ofBattle(starBattle, tour - 1)});
    return rows;
}

std::string ModeRow::text() const {
    // The columns have another order than the fields: the free round comes after the cup. A
    // table's heading has to follow this one.
    return formatted("%4d %6d %8.0f %8.0f %8.0f %8.0f %8.0f %8.0f %8.0f", tour, fee, match, matchWithFullSlots, round,
                     cup, freeRound, battle, starBattle);
}

}
