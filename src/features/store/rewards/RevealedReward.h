#pragma once
#include "models/Rewards.h"

namespace Game {

// One card that comes out of a bag: its words, its picture and how many of it there are.
struct RevealedReward {
    enum class Look { Common, Rare, Epic, Coins, Gems };  // what the card is painted like
    struct Figure {
        std::string name, value;
        float share = 0;  // of the best that there is
    };

    Look look{};
    std::string kind;  // above the picture: its rarity; empty for what has none
    int dots = 0;      // the same without words, up to 4
    std::string title, caption;
    std::string picture;
    std::string clubId;  // empty for all that is no club
    std::int64_t quantity = 0;
    bool isNew = false;
    std::vector<Figure> figures;  // what a club or ball is good at
};

CourseMasteryTier masteryPinTier();  // of the player

// In the order in which they are shown: clubs, balls, pins, then what is counted. Clubs that are not among the previous
// ids are new; without those none is.
std::vector<RevealedReward> revealOrder(const RewardedItem& reward,
                                        const std::optional<std::set<std::string>>& previousUserClubAndBallIds);

}
