#pragma once
#include "Evenings.h"

namespace Game {

// How far players come in battles.
struct BattleRates {
    int played = 0, outAtOnce = 0, last = 0, won = 0;

    void add(int place);
    // Whether these battles can be won and lost. What luck does to so few of them is allowed for.
    bool areLively() const;
    std::string text() const;
};

// The same for each hand in each league: by what the evening began with, and in the first week there.
class BattleTable {
public:
    void add(const Fingers& fingers, const Evenings::Battle& battle);
    std::string text() const;  // in Markdown
    std::string dull() const;  // where battles are not lively

private:
    static constexpr int firstWeek = int(std::size(allOrders)), all = firstWeek + 1;
    using Cells = std::array<BattleRates, std::size_t(all) + 1>;
    std::map<std::pair<DivisionType, const Fingers*>, Cells> rows;
};

}
