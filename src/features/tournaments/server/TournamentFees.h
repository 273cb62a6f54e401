#pragma once
#include "features/tournaments/server/TournamentTables.h"
#include "features/tournaments/service/TournamentCommands.h"

// Who may begin a round, and what it costs: as the client's screens say it.
namespace Game {

// What the server remembers of a player's entry beside his document, by the tournament.
struct TournamentTerms {
    bool usesMasteryPin = false;
    std::optional<int> buysBackInto;  // the stage; he has not paid yet
    static void describe(Fields<TournamentTerms>& f) {
        f("usesMasteryPin", &TournamentTerms::usesMasteryPin), f("buysBackInto", &TournamentTerms::buysBackInto);
    }
};

// Each of the prices will do; with none the round is free.
struct TournamentFee {
    std::vector<CurrencyPrice> prices;
    const char* refusal = nullptr;  // he may not at all
};
TournamentFee feeOf(ServerCall& call, TournamentTables& tables, const TournamentGroup& group,
                    const PlayTournamentCommand::Params& wish);
// Takes the one that he has chosen; false when he cannot, and then nothing is taken.
[[nodiscard]] bool payFee(ServerCall& call, const TournamentFee& fee, CurrencyType currency);

TournamentQualification qualificationOf(ServerPlayer& player, TournamentTables& tables,
                                        const TournamentConfigItem& config);

}
