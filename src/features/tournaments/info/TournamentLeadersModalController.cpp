/*
 * Feeds a leaderboard modal with tournament rows: the base class asks for a span, and the
 * service's answer is turned into rows when it arrives. A rejected request skips the conversion
 * and stays rejected.
 */
#include "features/battles/LeadersModalController.h"
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

class TournamentLeadersModalController final : public LeadersModalController {
    Promise<Rows> ask(LeaderboardSpan span) override {
        return getService<TournamentServiceApi>().getLeaderboard(span).then(
            [](const TournamentLeaderboardResult& board) { return rowsOf(board); });
    }

public:
    static void describe(Fields<TournamentLeadersModalController>& f) { f.inherit<LeadersModalController>(); }
};
static const ComponentClass<TournamentLeadersModalController> tournamentLeadersClass(
    "TournamentLeadersModalController");

}
