#pragma once
#include "models/Rewards.h"

namespace Game {

// One card that comes out of a bag: its words, its picture and how many of the thing there are.
struct RevealedReward {
    enum class Look { Common, Rare, Epic, Coins, Gems };  // how the card is painted
    struct Figure {
        std::string name, value;
        float share = 0;  // of the best possible value
    };

    Look look{};
    std::string kind;  // the rarity, above the picture; empty for things without one
    int dots = 0;      // the rarity again, as up to 4 dots
    std::string title, caption;
    std::string picture;
    std::string clubId;  // empty if it is not a club
    std::int64_t quantity = 0;
    bool isNew = false;
    bool isBetter = false;        // a club that does more than the one in play
    std::vector<Figure> figures;  // the strengths of a club or ball
};

// Whether the player owns this club, and it does more than the one of its kind that is in play now.
bool beatsTheOneInPlay(const std::string& clubId);
CourseMasteryTier masteryPinTier();  // of the player

// The cards in the order in which they are shown: clubs, balls, pins, then coins and the like. Clubs that are not among
// the previous ids are marked as new; without previous ids, none is.
std::vector<RevealedReward> revealOrder(const RewardedItem& reward,
                                        const std::optional<std::set<std::string>>& previousUserClubAndBallIds);

}
