/*
 * Orders the entries of a tournament's table, best first, by comparing tuples whose earlier fields
 * outweigh the later ones.
 */
#include "features/tournaments/TournamentLeaderboard.h"

#include <tuple>

namespace Game {

using Entry = TournamentLeaderboard::Entry;

std::function<bool(const Entry&, const Entry&)> Entry::ascendingComparatorOverall(Standings standings) {
    return [standings](const Entry& a, const Entry& b) {
        const auto place = [standings](const Entry& e) {
            constexpr int stillIn = std::numeric_limits<int>::min();
            const bool counts = e.roundFinal || (standings == Standings::Running && e.thruHole >= 1);
            // Players still in come first, then later eliminations: stage 2 gives -2, ahead of -1
            // for stage 1. A higher tiebreaker wins, and userId settles what remains.
            return std::tuple(e.eliminatedStageIndex ? -*e.eliminatedStageIndex : stillIn, !counts,
                              e.getOverallParScore(), -e.getOverallTiebreaker(), e.submitIndex,
                              std::string_view(e.userId));
        };
        return place(a) < place(b);
    };
}

}
