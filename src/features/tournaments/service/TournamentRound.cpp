#include "features/h2h/H2HEvents.h"
#include "features/matches/ShotReport.h"
#include "features/tournaments/service/TournamentService.h"
#include "play/input/Golfer.h"

// The round that is being played here: what happens in it, and what the player does.
namespace Game {

void TournamentService::follow(std::shared_ptr<const MatchInfo> matchInfo, const std::string& eventId,
                               const Division& division, int stageIndex) {
    stopFollowing();
    auto session = std::make_shared<TournamentMatchSession>();
    session->division = division;
    session->stageIndex = stageIndex;
    session->localUserId = userService.getUserId().value_or("");
    const auto& players = matchInfo->players;
    const auto local = std::ranges::find(players, session->localUserId, &MatchPlayerInfo::userId);
    session->localPlayerIndex = local == players.end() ? 0 : int(local - players.begin());
    session->userIdToPlayerIndex[session->localUserId] = session->localPlayerIndex;
    session->playerIndexToUserId[session->localPlayerIndex] = session->localUserId;
    session->matchInfo = std::move(matchInfo);
    currentMatchSession = std::move(session);
    currentEventId = eventId;
    followedMatchId = currentMatchSession->matchInfo->id;
    updateSessionCopy();
    matchService.addMatchEventsSubscriber(
        followedMatchId, this, [this](const std::vector<MatchEventPointer>& events) { handleMatchEvents(events); });
}

// What he has played meanwhile stands in his row.
void TournamentService::stopFollowing() {
    if (followedMatchId.empty()) return;
    matchService.removeMatchEventsSubscriber(std::exchange(followedMatchId, {}), this);
    if (const auto entry = getUserTournamentEntry(currentEventId))
        tournamentEntryCache->invalidate(entry->tournamentInstanceId);
}

void TournamentService::updateSessionCopy() {
    currentMatchSessionCopy = std::make_shared<const TournamentMatchSession>(*currentMatchSession);
}

// --- what happens

void TournamentService::handleMatchEvents(const std::vector<MatchEventPointer>& events) {
    for (auto& event : events) {
        if (event->matchId != followedMatchId) continue;  // of a round that was left
        if (heldEvents)
            heldEvents->push_back(event);
        else
            handleMatchEvent(event);
    }
}

void TournamentService::handleMatchEvent(const MatchEventPointer& event) {
    TournamentMatchSession& session = *currentMatchSession;
    if (auto action = std::dynamic_pointer_cast<const UserMatchActionEvent>(event)) {
        if (action->action) eventBus().Publish(GameUserMatchActionEvent(std::move(action)));
        return;
    }
    if (auto shot = std::dynamic_pointer_cast<const ShotEvent>(event)) return handleShotEvent(shot);

    auto* card = session.matchScorecard.get();
    if (auto* started = dynamic_cast<const StrokePlayMatchStartedEvent*>(event.get())) {
        session.matchScorecard = started->scorecard;
    } else if (auto hole = std::dynamic_pointer_cast<const HoleStartedEvent>(event)) {
        session.lastHoleStartedEvent = hole;
        if (card)
            for (auto& [id, player] : card->playerScorecards)
                if (int(player.holeScores.size()) < hole->holeIndex + 1) player.holeScores.emplace_back();
    } else if (auto complete = std::dynamic_pointer_cast<const HoleCompleteEvent>(event)) {
        if (card)
            for (auto& [id, score] : complete->scores)
                if (auto* mine = card->find(id, complete->holeIndex)) *mine = score;
        session.lastHoleCompleteEvent = complete;
    } else if (auto end = std::dynamic_pointer_cast<const StrokePlayMatchCompleteEvent>(event)) {
        session.matchCompleteEvent = end;
    } else {
        return;
    }
    updateSessionCopy();
    sessionUpdated.publish({{}, event});
    if (session.matchCompleteEvent) stopFollowing();
}

void TournamentService::handleShotEvent(const std::shared_ptr<const ShotEvent>& event) {
    const auto player = currentMatchSession->userIdToPlayerIndex.find(event->userId);
    if (player == currentMatchSession->userIdToPlayerIndex.end()) return;
    PlayerEvents& latest = currentMatchSession->getPlayerEvents(player->second);
    if (auto started = std::dynamic_pointer_cast<const ShotInputStartedEvent>(event))
        latest.shotInputStartedEvent = std::move(started);
    else if (auto complete = std::dynamic_pointer_cast<const ShotInputCompleteEvent>(event))
        latest.shotInputCompleteEvent = std::move(complete);
    else if (auto timed = std::dynamic_pointer_cast<const ShotTimerStartedEvent>(event))
        latest.shotTimerStartedEvent = std::move(timed);
    updateSessionCopy();
    shotTold.publish({{}, event});
}

// --- what the player does

Promise<> TournamentService::send(
    const std::function<std::shared_ptr<UserMatchAction>(const TournamentMatchSession&)>& action) {
    return currentMatchSession ? matchService.sendUserMatchAction(action(*currentMatchSession)) : Promise<>();
}

Promise<> TournamentService::sendShotReadyAction(const InGamePlayer& player, int holeIndex, int holeAttempt) {
    return send([&](const TournamentMatchSession& session) {
        PlayerEvents& latest = session.getPlayerEvents(player.playerIndex);
        auto ready = std::make_shared<UserShotReadyAction>(session.getUserId(player.playerIndex), session.matchInfo->id,
                                                           holeIndex, holeAttempt, latest.getShotIndex());
        latest.shotReadyAction = ready;
        return ready;
    });
}

Promise<> TournamentService::sendShotTakenAction(const InGamePlayer& player, int holeIndex, int holeAttempt,
                                                 int tieBreakerScore, GreenInRegulationType gir) {
    const auto* golfer = dynamic_cast<const Golfer*>(&player);
    if (!golfer || !hasTakenShot(*golfer)) return Promise<>::rejected(std::runtime_error("No shot has been taken"));
    return send([&](const TournamentMatchSession& session) {
        auto shot = std::make_shared<StrokePlayUserShotTakenAction>(
            session.getUserId(player.playerIndex), session.matchInfo->id, holeIndex, holeAttempt,
            session.getPlayerEvents(player.playerIndex).getShotIndex());
        reportShot(*shot, *golfer);
        shot->tiebreakerScore = tieBreakerScore;
        shot->gir = gir;
        return shot;
    });
}

Promise<> TournamentService::sendPracticePinAction(bool active) {
    if (!currentMatchSession || !currentMatchSession->lastHoleStartedEvent) return Promise<>();
    return send([&](const TournamentMatchSession& session) {
        const HoleStartedEvent& hole = *session.lastHoleStartedEvent;
        auto pin = std::make_shared<PracticePinAction>(session.localUserId, session.matchInfo->id, hole.holeIndex,
                                                       hole.holeAttempt, active);
        session.getPlayerEvents(session.localPlayerIndex).practicePinAction = pin;
        return pin;
    });
}

}
