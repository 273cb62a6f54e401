/*
 * Turns what happens on the course into actions for the match service. The methods pick what they
 * need from the player or golfer, and `send` supplies the current session, from which the user id
 * and match id of each action come. Shots are numbered by the player's recorded events, except
 * those of a bot, which are simulated here and travel as one list. Nothing is sent while there is
 * no session.
 */
#include "features/h2h/service/H2HService.h"
#include "features/matches/ShotReport.h"
#include "physics/ball/BallSimulationShotData.h"
#include "play/modes/GolfGameModeBaseDriver.h"

// What the player does in his match, as the server hears it.
namespace Game {

// The golfer of a match, or none for a player who is something else.
static const Golfer* golferOf(const InGamePlayer& player) { return dynamic_cast<const Golfer*>(&player); }

// The builder runs before `send` returns, and only if there is a session. That is why callers can
// capture their arguments by reference; a builder that ran later would find them gone.
Promise<> H2HService::send(const std::function<std::shared_ptr<UserMatchAction>(const H2HMatchSession&)>& action) {
    return currentMatchSession ? matchService.sendUserMatchAction(action(*currentMatchSession)) : Promise<>();
}

Promise<> H2HService::sendForfeitMatchAction() {
    return send([this](const H2HMatchSession& session) {
        currentMatchSession->forfeitUserId = session.localUserId;
        return std::make_shared<UserForfeitMatchAction>(session.localUserId, session.matchInfo->id);
    });
}

// Announces the shot under the index that the player's events give at this moment. The session's
// user id is looked up by playerIndex, so the action need not be about the local user.
Promise<> H2HService::sendShotReadyAction(const InGamePlayer& player, int holeIndex) {
    return send([&](const H2HMatchSession& session) {
        PlayerEvents& latest = session.getPlayerEvents(player.playerIndex);
        auto ready = std::make_shared<UserShotReadyAction>(session.getUserId(player.playerIndex),
                                                           session.matchInfo->id, holeIndex, 0, latest.getShotIndex());
        // The same action is kept with the player's events, so that the session knows which
        // announcement was the latest.
        latest.shotReadyAction = ready;
        return ready;
    });
}

Promise<> H2HService::sendShotTakenAction(const InGamePlayer& player, int holeIndex, GreenInRegulationType gir) {
    const Golfer* golfer = golferOf(player);
    // Refused before `send`, so the caller gets an error even when there is no session. Past this
    // line the golfer is known to exist, and the builder can dereference it.
    if (!golfer || !hasTakenShot(*golfer)) return Promise<>::rejected(std::runtime_error("No shot has been taken"));
    return send([&](const H2HMatchSession& session) {
        // The index comes from the same place as in sendShotReadyAction, so both actions carry the
        // same number as long as the events have not moved on between them.
        auto shot = std::make_shared<StrokePlayUserShotTakenAction>(
            session.getUserId(player.playerIndex), session.matchInfo->id, holeIndex, 0,
            session.getPlayerEvents(player.playerIndex).getShotIndex());
        reportShot(*shot, *golfer);
        shot->gir = gir;
        return shot;
    });
}

// An update names only the field that has changed; the callers below each fill one and leave the
// others at their defaults.
Promise<> H2HService::sendState(const InGamePlayer& player, UserStateUpdatedAction::UpdatedState state) {
    return send([&](const H2HMatchSession& session) {
        return std::make_shared<UserStateUpdatedAction>(session.getUserId(player.playerIndex), session.matchInfo->id,
                                                        std::move(state));
    });
}
Promise<> H2HService::sendClubChangedAction(const InGamePlayer& player) {
    const Golfer* golfer = golferOf(player);
    // Without a selected club there is no type to report, so the promise is rejected and no update
    // goes out.
    if (!golfer || !golfer->selectedClub) return Promise<>::rejected(std::runtime_error("No club is selected"));
    return sendState(player, {.selectedClubType = golfer->selectedClub->clubType});
}
Promise<> H2HService::sendBallChangedAction(const InGamePlayer& player) {
    const Golfer* golfer = golferOf(player);
    if (!golfer || !golfer->inventoryBall) return Promise<>::rejected(std::runtime_error("No ball is selected"));
    return sendState(player, {.selectedBallId = golfer->inventoryBall->ballId});
}
Promise<> H2HService::sendPinChangedAction(const InGamePlayer& player) {
    const Golfer* golfer = golferOf(player);
    // Unlike a club or a ball, missing pins are no error: for a player who is no golfer, the
    // update is still sent, with no pin ids.
    return sendState(player, {.selectedPinIds = golfer ? golfer->getEquippedPinIds() : std::nullopt});
}

// Reports the bot's shots for a hole in the name of the opponent, since the bot has no client of
// its own to do so.
Promise<> H2HService::sendBotShotListAction(int holeIndex, const std::vector<BallSimulationShotData>& shots,
                                            float thinkingDelay) {
    return send([&](const H2HMatchSession& session) {
        const std::string &opponent = session.opponentUserId, &matchId = session.matchInfo->id;
        auto list = std::make_shared<BotShotListAction>(opponent, matchId, holeIndex);
        list->botThinkingDelay = thinkingDelay;
        for (const BallSimulationShotData& simulated : shots) {
            // The size of the list before the shot is added serves as its index, so the shots are
            // numbered 0, 1, 2 and so on. This holds only while each pass adds its shot at the
            // end.
            auto shot = std::make_shared<StrokePlayUserShotTakenAction>(opponent, matchId, holeIndex, 0,
                                                                        int(list->botShotList.size()));
            reportFlight(*shot, *simulated.ballSimulation, simulated.ballSimulation->holePos);
            shot->statShotType =
                GolfGameModeBaseDriver::determineStatShotType(*simulated.shotSetupData, *simulated.ballSimulation);
            // The replay has to be set before its last snapshot is read below. That snapshot gives
            // the ball's position where the recording ends; a replay without snapshots leaves
            // ballSetupData as it was.
            shot->shotSetupData = simulated.shotSetupData;
            shot->shotReplayData = simulated.shotRecorder->replay;
            if (const auto end = shot->shotReplayData->getLastSnapshot())
                shot->ballSetupData = {end->position, simulated.teeShot};
            list->botShotList.push_back(std::move(shot));
        }
        return list;
    });
}

}
