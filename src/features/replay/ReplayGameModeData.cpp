/*
 * Registers the three kinds of mode data under their common base and lists the fields of each by
 * name.
 */
#include "features/replay/ReplayGameModeData.h"

#include "engine/describe/Fields.h"

namespace Game {

// The flag exists only so that the registration runs during static initialization. A new kind of
// mode data needs its own line here.
static const bool isRegistered = [] {
    registerByUse<ReplayGameModeData, H2HReplayGameModeData>();
    registerByUse<ReplayGameModeData, TournamentReplayGameModeData>();
    registerByUse<ReplayGameModeData, BattleReplayGameModeData>();
    return true;
}();

void H2HReplayGameModeData::describe(Fields<H2HReplayGameModeData>& f) {
    // The base lists needleSpeed, which would otherwise be left out of the description.
    ReplayGameModeData::describe(f);
    f("tourName", &H2HReplayGameModeData::tourName);
}
void TournamentReplayGameModeData::describe(Fields<TournamentReplayGameModeData>& f) {
    ReplayGameModeData::describe(f);
    f("tournamentName", &TournamentReplayGameModeData::tournamentName);
    f("logoImageUrl", &TournamentReplayGameModeData::logoImageUrl);
    f("divisionType", &TournamentReplayGameModeData::divisionType);
}
void BattleReplayGameModeData::describe(Fields<BattleReplayGameModeData>& f) {
    ReplayGameModeData::describe(f);
    f("battleId", &BattleReplayGameModeData::battleId);
    f("battleDisplayName", &BattleReplayGameModeData::battleDisplayName);
    f("divisionType", &BattleReplayGameModeData::divisionType);
}

}
