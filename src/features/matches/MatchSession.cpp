#include "features/matches/MatchSession.h"

#include <stdexcept>

namespace Game {

int MatchSession::getPlayerIndex(const std::string& userId) const {
    const auto& players = matchInfo->players;
    const auto found = std::ranges::find(players, userId, &MatchPlayerInfo::userId);
    if (found == players.end()) throw std::out_of_range(userId + " does not play in the match " + matchInfo->id);
    return int(found - players.begin());
}

}
