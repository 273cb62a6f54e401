#pragma once
#include "features/tournaments/Challenge.h"
#include "features/tournaments/ChallengeUserData.h"
#include "models/User.h"

namespace Game {

// What a player can do in a challenge at this moment, and what that costs. The buttons show it, and the way into the
// round follows it.
struct ChallengeOffer {
    enum class Kind {
        Closed,
        Continue,  // an attempt waits to be continued
        Again,     // more attempts are paid already
        Enter,
    };
    Kind kind = Kind::Closed;
    bool isFree = false;                   // the entry is free, or paid already
    std::optional<CurrencyPrice> price;    // of an entry; none where only tickets are taken
    std::optional<CurrencyPrice> tickets;  // may be paid in its place
    int attempt = 0, attempts = 0;         // the next attempt, and how many an entry buys
    static ChallengeOffer of(const Challenge& challenge, const User& user);
};

}
