#pragma once
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/server/TournamentTables.h"
#include "features/tournaments/service/TournamentCommands.h"

// Who may begin a round, and what it costs. The screens of the client say the same.
namespace Game {

// What the server remembers of a player's entry beside the player's document, by the tournament.
struct TournamentTerms {
    bool usesMasteryPin = false;
    std::optional<int> buysBackInto;  // the stage; not paid yet
    // For all rounds so far. The player gets it back if the tournament is called off.
    std::vector<CurrencyPrice> paid;
    int masteryPins = 0;
    static void describe(auto& f) {
        f("usesMasteryPin", &TournamentTerms::usesMasteryPin), f("buysBackInto", &TournamentTerms::buysBackInto);
        f("paid", &TournamentTerms::paid), f("masteryPins", &TournamentTerms::masteryPins);
    }
};

// The entry of a player who is in the tournament; none for all others.
const TournamentEntry* tournamentEntryOf(ServerPlayer& player, const std::string& tournamentId);

// The player pays one of the prices; with none the round is free.
struct TournamentFee {
    std::vector<CurrencyPrice> prices;
    const char* refusal = nullptr;  // why the player may not enter at all
};
TournamentFee feeOf(ServerCall& call, TournamentTables& tables, const TournamentGroup& group,
                    const PlayTournamentCommand::Params& wish);
// Takes the price in the chosen currency, and notes it for the tournament. False when the player cannot pay it, or has
// seen another one; then nothing is taken.
[[nodiscard]] bool payFee(ServerCall& call, const TournamentFee& fee, const PlayTournamentCommand::Params& wish);
void giveFeesBack(ServerCall& call, const std::string& tournamentId);

bool isFull(TournamentTables& tables, const TournamentGroup& group);
// Whether a tournament's file may ask for it. Who is invited stands in its "players"; no purchase opens one here.
bool canBeWritten(const TournamentConfigItem::EntryRequirement& requirement);
TournamentQualification qualificationOf(ServerPlayer& player, TournamentTables& tables, const Tournament& tournament);

}
