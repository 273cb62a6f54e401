#include "features/battles/BattleServiceApi.h"
#include "features/battles/LeadersModalController.h"

namespace Game {

class BattleLeadersModalController final : public LeadersModalController {
    Promise<Rows> ask(LeaderboardSpan span) override {
        return getService<BattleServiceApi>().getLeaderboard(span).then(
            [](const BattleLeaderboardResult& board) { return rowsOf(board); });
    }

public:
    static void describe(Fields<BattleLeadersModalController>& f) { f.inherit<LeadersModalController>(); }
};
static const ComponentClass<BattleLeadersModalController> battleLeadersModalClass("BattleLeadersModalController");

}
