#pragma once
#include "models/User.h"

// What other code asks about records that belong to features.
namespace Game {

// A few numbers for code that only reports them. A figure is empty if the player has none.
struct PlayerFigures {
    struct Battles {
        int entered = 0, complete = 0;
    };
    // Against all friends together.
    struct Challenges {
        int wins = 0, losses = 0;
    };
    std::optional<Battles> battles;
    std::optional<Challenges> challenges;
    std::optional<std::string> friendCode;
};
PlayerFigures figuresOf(const User& user);

// --- the advantages of a season pass, apart from its rewards. Client and server calculate them in the same way.

bool hasSeasonPass(const User& user);  // that of the current season

// In both, `times` is the factor of the pass: how many times fewer pins are needed, or how many times shorter the wait
// is.
inline int pinsWithPass(int required, float times) { return times > 0 ? int(float(required) / times) : required; }
inline Duration bagWaitWithPass(Duration standard, float times) {
    return times > 0 ? Duration(std::chrono::seconds(std::int64_t(toSeconds(standard) / double(times)))) : standard;
}

}
