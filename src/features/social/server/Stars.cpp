/*
 * Decides from a resident's own chance and the current challenges whether that resident is a star.
 */
#include "features/social/server/Stars.h"

#include "features/tournaments/Challenge.h"
#include "server/GameDataPage.h"

namespace Game {

bool isStar(GameServer& server, const Resident& resident) {
    constexpr int oneIn = 40;  // so that each division has some
    // The draw goes first, so the challenges are searched only when it does not pick the resident.
    return resident.chance("star").between(0, oneIn) == 0 ||
           std::ranges::any_of(gameDataOf(server).challenges, [&](auto& each) {
               return each.second->challengeTournament.featuredUserResults.contains(resident.id);
           });
}

}
