#include "features/h2h/server/H2HMatch.h"

#include "features/matches/server/MatchPage.h"
#include "models/User.h"

namespace Game {

void H2HEntrant::describe(Fields<H2HEntrant>& f) {
    f("user", &H2HEntrant::userId), f("request", &H2HEntrant::requestId), f("currency", &H2HEntrant::currency);
    f("usesMasteryPin", &H2HEntrant::usesMasteryPin), f("trophies", &H2HEntrant::trophies);
}
void H2HSide::describe(Fields<H2HSide>& f) {
    f.inherit<MatchPlayer>();
    f("fee", &H2HSide::fee), f("hasReadTheEnd", &H2HSide::hasReadTheEnd), f("hasLeft", &H2HSide::hasLeft);
    f("rematch", &H2HSide::rematch);
    f.property("hasPlayed", &H2HSide::hasPlayed, &H2HSide::setHasPlayed);
}
void H2HMatch::describe(Fields<H2HMatch>& f) {
    f("sides", &H2HMatch::sides), f("tour", &H2HMatch::tour), f("isFirstMatch", &H2HMatch::isFirstMatch);
    f("isBetweenFriends", &H2HMatch::isBetweenFriends), f("isInterrupted", &H2HMatch::isInterrupted);
    f("scores", &H2HMatch::scores), f("holeEndsAt", &H2HMatch::holeEndsAt);
    f("shotsAwaitedAt", &H2HMatch::shotsAwaitedAt), f("residentShootsAt", &H2HMatch::residentShootsAt);
    f("endedAt", &H2HMatch::endedAt), f("residentAnswersAt", &H2HMatch::residentAnswersAt);
    f("residentTrophies", &H2HMatch::residentTrophies);
    f("residentHolesOut", &H2HMatch::residentHolesOut), f("residentPlaysSlowly", &H2HMatch::residentPlaysSlowly);
}
H2HSide* H2HMatch::sideOf(const std::string& userId) {
    const auto found = std::ranges::find(sides, userId, &H2HSide::userId);
    return found == sides.end() ? nullptr : &*found;
}

bool isInMatch(GameServer& server, const std::string& matchId, const std::string& userId) {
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
    if (standing && standing->activeMatch && standing->activeMatch->matchToken == token) standing->activeMatch.reset();
    call.sideband().h2hUserData = standing;
}

}
