/*
 * Counts how far each hand gets in battles, league by league, and judges whether the shares stay
 * within set bounds. A battle goes into two or three cells of its row; text() and dull() read the
 * same cells, in the column order that nameOf() puts into words.
 */
#include "BattleTable.h"

#include <cmath>

#include "engine/text/PlainText.h"

namespace Game {

void BattleRates::add(int place) {
    constexpr int firstCut = 18, lastRound = 5;
    // The counts overlap: place 1 raises both last and won.
    ++played, outAtOnce += place > firstCut, last += place <= lastRound, won += place == 1;
}

bool BattleRates::areLively() const {
    constexpr double sure = 2.5;  // standard deviations
    // The margin shrinks as battles add up: at a bound of 0.2, 100 battles allow 2.5 * 0.04 = 0.1,
    // so a share of 0.1 still passes, while 400 allow 0.05.
    const auto luck = [this](double share) { return sure * std::sqrt(share * (1 - share) / played); };
    const auto isBetween = [&](double least, int count, double most) {
        const double share = double(count) / played;
        return share >= least - luck(least) && share <= most + luck(most);
    };
    // An empty cell passes at once; otherwise 0 / 0 would give a share that fails each comparison.
    return !played || (isBetween(0, outAtOnce, 0.25) && isBetween(0.2, last, 0.45) && isBetween(0.05, won, 0.2));
}

std::string BattleRates::text() const {
    const auto percent = [this](int count) { return 100.0 * count / std::max(played, 1); };
    return formatted("%.0f / %.0f / %.0f of %d", percent(outAtOnce), percent(last), percent(won), played);
}

void BattleTable::add(const Fingers& fingers, const Evenings::Battle& battle) {
    Cells& cells = rows[{battle.division, &fingers}];
    cells[std::size_t(battle.order)].add(battle.place), cells[all].add(battle.place);
    if (battle.isInFirstWeek) cells[firstWeek].add(battle.place);
}

static std::string nameOf(std::size_t column) {
    // The two columns after the orders match firstWeek and all in the header.
    return column < std::size(allOrders) ? allOrders[column] : column == std::size(allOrders) ? "first week" : "all";
}

std::string BattleTable::text() const {
    std::string text = "Out after the first round / in the last round / won, in percent of so many battles.\n\n| |";
    for (std::size_t column = 0; column <= all; ++column) text += " " + nameOf(column) + " |";
    text += "\n|---|";
    for (std::size_t column = 0; column <= all; ++column) text += "---|";
    for (auto& [row, cells] : rows) {
        text += "\n| " + std::string(enumText(row.first)) + ", " + row.second->name + " |";
        for (auto& cell : cells) text += " " + cell.text() + " |";
    }
    return text + "\n";
}

std::string BattleTable::dull() const {
    std::string found;
    for (auto& [row, cells] : rows)
        for (std::size_t column = 0; column < cells.size(); ++column)
            if (!cells[column].areLively())
                found += "\n" + std::string(enumText(row.first)) + ", " + row.second->name + ", " + nameOf(column) +
                         ": " + cells[column].text();
    return found;
}

}
