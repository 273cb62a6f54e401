#pragma once
#include "features/tournaments/Challenge.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/User.h"

namespace Game {

// What the cut line of the last stage means for the player.
struct CutState {
    bool isMissed = false;    // also while it is not known yet
    bool isAwaited = false;   // the server has yet to draw it
    bool canBuyBack = false;  // only in the very next stage
    static CutState of(const TournamentInfo& tournament);
};

// What a player can do in a tournament at this moment, and what that costs. The buttons show it, and the way into the
// round follows it. Ask for a new one right before the player pays.
struct RoundOffer {
    enum class Kind {
        Nothing,     // the tournament is over, or over for this player
        Soon,        // it has yet to begin
        Processing,  // the cut line is awaited
        Continue,    // a round waits to be continued
        Replay,      // another round, since one is complete
        BuyBack,     // after a missed cut
        Enter,
    };
    enum class Refusal { None, DivisionFull, DivisionTooHigh, DivisionTooLow, NotQualified };

    Kind kind = Kind::Nothing;
    Refusal refusal = Refusal::None;
    int stage = 0;                       // the one that is on
    int replays = 0, mostReplays = 0;    // used in this stage, and allowed
    std::optional<CurrencyPrice> price;  // none: it is free
    // These may be paid in its place.
    std::optional<CurrencyPrice> tickets;

    bool canReplay() const { return replays < mostReplays; }
    static RoundOffer of(const TournamentInfo& tournament, const DivisionOf<TournamentConfigItem>& division);
};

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
