#pragma once
#include <optional>
#include <string>

namespace Game {

struct User;

// A few numbers from records that belong to features, for code that only reports them. A figure is empty if the player
// has none.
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

}
