/*
 * Finds the matches that a player belongs to, and takes a match off the player's record.
 * matchesOf() puts every stored match to the test of isInMatch().
 */
#include "features/h2h/server/H2HMatch.h"

#include "features/matches/server/MatchPage.h"
#include "models/User.h"

namespace Game {

void H2HSide::describe(Fields<H2HSide>& f) {
    f.inherit<MatchPlayer>();
    f("fee", &H2HSide::fee), f("hasReadTheEnd", &H2HSide::hasReadTheEnd), f("hasLeft", &H2HSide::hasLeft);
    f("rematch", &H2HSide::rematch);
    f.property("hasPlayed", &H2HSide::hasPlayed, &H2HSide::setHasPlayed);
}
H2HSide* H2HMatch::sideOf(const std::string& userId) {
    const auto found = std::ranges::find(sides, userId, &H2HSide::userId);
    return found == sides.end() ? nullptr : &*found;
}

bool isInMatch(GameServer& server, const std::string& matchId, const std::string& userId) {
    // The beginning is tested first, since ids of other kinds are asked about too, such as chat
    // channels. get() comes only after has().
    return matchId.starts_with(H2HMatch::idBegins) && server.shared().has<H2HMatch>(matchId) &&
           std::ranges::count(server.shared().get<H2HMatch>(matchId).sides, userId, &H2HSide::userId);
}

std::vector<std::string> matchesOf(GameServer& server, const std::string& userId) {
    auto ids = server.shared().names<H2HMatch>();
    std::erase_if(ids, [&](auto& id) { return !isInMatch(server, id, userId); });
    return ids;
}

void closeMatch(ServerCall& call, const std::string& token) {
    closeMatchTicket(call, token);
    auto& standing = call.player.change<User>().h2hUserData;
    // Only the match with this very token is cleared, so closing an older one leaves a newer one
    // standing.
    if (standing && standing->activeMatch && standing->activeMatch->matchToken == token) standing->activeMatch.reset();
    call.sideband().h2hUserData = standing;
}

}
