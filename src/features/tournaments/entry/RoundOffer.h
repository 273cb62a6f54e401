#pragma once
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

// What the cut line of the last stage means for the player.
struct CutState {
    bool isMissed = false;    // also while nobody knows
    bool isAwaited = false;   // the server has yet to draw it
    bool canBuyBack = false;  // in the stage right behind it
    static CutState of(const TournamentInfo& tournament);
};

// What a player can do in a tournament at this moment, and what that costs. The buttons say it and the way into the round
// goes by it; whoever is about to pay asks anew.
struct RoundOffer {
    enum class Kind {
        Nothing,     // it is over, or over for him
        Soon,        // it has yet to begin
        Processing,  // the cut line is awaited
        Continue,    // his round waits
        Replay,      // another round, since one is complete
        BuyBack,     // in spite of the cut
        Enter,
    };
    enum class Refusal { None, DivisionFull, DivisionTooHigh, DivisionTooLow, NotQualified };

    Kind kind = Kind::Nothing;
    Refusal refusal = Refusal::None;
    int stage = 0;                         // the one that is on
    int replays = 0, mostReplays = 0;      // used there, and to be had
    std::optional<CurrencyPrice> price;    // none: it is free
    std::optional<CurrencyPrice> tickets;  // may be paid in its place

    bool canReplay() const { return replays < mostReplays; }
    static RoundOffer of(const TournamentInfo& tournament, const DivisionOf<TournamentConfigItem>& division);
};

}
