#pragma once
#include <optional>
#include <string>

namespace Game {

struct User;

// A few numbers out of records that belong to features, for whoever only tells them. None where the player has none.
struct PlayerFigures {
    struct Battles {
        int entered = 0, complete = 0;
    };
    struct Challenges {
        int wins = 0, losses = 0;
    };  // of all friends together
    std::optional<Battles> battles;
    std::optional<Challenges> challenges;
    std::optional<std::string> friendCode;
};
PlayerFigures figuresOf(const User& user);

}
