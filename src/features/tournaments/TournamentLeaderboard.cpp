#include "features/tournaments/TournamentLeaderboard.h"

#include <tuple>

namespace Game {

using Entry = TournamentLeaderboard::Entry;

std::function<bool(const Entry&, const Entry&)> Entry::ascendingComparatorOverall(Standings standings) {
    return [standings](const Entry& a, const Entry& b) {
        const auto place = [standings](const Entry& e) {
            constexpr int stillIn = std::numeric_limits<int>::min();
            const bool counts = e.roundFinal || (standings == Standings::Running && e.thruHole >= 1);
            return std::tuple(e.eliminatedStageIndex ? -*e.eliminatedStageIndex : stillIn, !counts,
                              e.getOverallParScore(), -e.getOverallTiebreaker(), e.submitIndex,
                              std::string_view(e.userId));
        };
        return place(a) < place(b);
    };
}

void Entry::describe(Fields<Entry>& f) {
    f("userId", &Entry::userId), f("rank", &Entry::rank), f("parScore", &Entry::parScore);
    f("tiebreaker", &Entry::tiebreaker), f("thruHole", &Entry::thruHole), f("submitIndex", &Entry::submitIndex);
    f("roundFinal", &Entry::roundFinal), f("scorecard", &Entry::scorecard), f("baseParScore", &Entry::baseParScore);
    f("baseTiebreaker", &Entry::baseTiebreaker), f("eliminatedStageIndex", &Entry::eliminatedStageIndex);
}

void TournamentLeaderboard::describe(Fields<TournamentLeaderboard>& f) {
    f("entries", &TournamentLeaderboard::entries);
}

void TournamentLeaderboardEntry::describe(Fields<TournamentLeaderboardEntry>& f) {
    using E = TournamentLeaderboardEntry;
    f("userId", &E::userId), f("coinsEarned", &E::coinsEarned), f("rank", &E::rank);
}

}
