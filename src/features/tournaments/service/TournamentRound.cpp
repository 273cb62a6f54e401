/*
 * Ties the client to one match at a time through a TournamentMatchSession that the match service
 * fills with events. Following a new round first leaves the old one, and both leaving and
 * completing a round drop the player's cached leaderboard row.
 */
#include "features/tournaments/service/TournamentService.h"

// The round that is being played here.
namespace Game {

void TournamentService::follow(std::shared_ptr<const MatchInfo> matchInfo, const std::string& eventId,
                               const Division& division, int stageIndex) {
    // Must come before currentEventId changes, because forgetOwnRow looks up the entry of the old
    // round by it.
    stopFollowing();
    currentMatchSession = std::make_shared<TournamentMatchSession>();
    currentMatchSession->matchInfo = std::move(matchInfo);
    currentMatchSession->localUserId = userService.getUserId().value_or("");
    currentMatchSession->division = division;
    currentMatchSession->stageIndex = stageIndex;
    currentEventId = eventId;
    matchService.follow(currentMatchSession, [this](const std::vector<MatchEventPointer>&) {
        if (currentMatchSession->log.matchCompleteEvent()) forgetOwnRow();
    });
}

void TournamentService::stopFollowing() {
    // The match service may be following a match from elsewhere, which must go on.
    if (!matchService.isFollowing(currentMatchSession.get())) return;
    matchService.stopFollowing();
    forgetOwnRow();
}
void TournamentService::forgetOwnRow() {
    if (const auto entry = getUserTournamentEntry(currentEventId))
        tournamentEntryCache->invalidate(entry->tournamentInstanceId);
}

Promise<> TournamentService::sendPracticePinAction(bool active) {
    const auto hole = currentMatchSession ? currentMatchSession->log.lastHoleStartedEvent() : nullptr;
    if (!hole) return {};
    return matchService.sendUserMatchAction(
        std::make_shared<PracticePinAction>(currentMatchSession->localUserId, currentMatchSession->matchInfo->id,
                                            hole->holeIndex, hole->holeAttempt, active));
}

}
