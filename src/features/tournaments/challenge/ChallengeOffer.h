#pragma once
#include "features/tournaments/Challenge.h"
#include "features/tournaments/ChallengeUserData.h"
#include "models/User.h"

namespace Game {

// What a player can do in a challenge at this moment, and what that costs. The buttons say it, and the way into the
// round goes by it.
struct ChallengeOffer {
    enum class Kind {
        Closed,
        Continue,  // his try waits
        Again,     // he has paid for more tries
        Enter,
    };
    Kind kind = Kind::Closed;
    bool isFree = false;                   // the entry, or it has been paid already
    std::optional<CurrencyPrice> price;    // of an entry; none where only tickets are taken
    std::optional<CurrencyPrice> tickets;  // may be paid in its place
    int attempt = 0, attempts = 0;         // the next one, of those that an entry buys
    static ChallengeOffer of(const Challenge& challenge, const User& user);
};

}
