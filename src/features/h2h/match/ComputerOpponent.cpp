/*
 * Plays the computer's side of a match as a state machine that step() drives. For each hole it
 * waits until the hole is loaded, has the CPUGolferController simulate the shots, sends them in
 * one action and waits for the end of the hole. The progress of the match is read from the
 * session's log, while holeIsThere() tells what this device has loaded; thinking begins when both
 * name the same hole. The simulation answers through callbacks, so the step from thinking to
 * sending is made in take() and not in step().
 */
#include "features/h2h/match/ComputerOpponent.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/matches/MatchServiceApi.h"
#include "features/matches/ShotReport.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/computer/CPUGolferController.h"
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

static constexpr float thinkingDelay = 15;  // seconds between two of its shots, as people take them

// The controller lives on the golfer's node and may go before this object does, which is why it is
// held by a Ref and tested in the destructor and in holeIsThere().
ComputerOpponent::ComputerOpponent(Golfer& golfer) : golfer(golfer), mind(golfer.node().add<CPUGolferController>()) {}
ComputerOpponent::~ComputerOpponent() {
    if (mind) mind->stopPlayingHole();
}

void ComputerOpponent::holeIsThere(int index) {
    if (mind) mind->reset();
    holeThere = index;
}

// Handles one state per call; a state set here is acted on at the next call.
void ComputerOpponent::step(const H2HMatchSession& session) {
    switch (currentState) {
        case State::NONE: currentState = State::WAIT_FOR_SHOT_INSTRUCTIONS; break;
        case State::WAIT_FOR_SHOT_INSTRUCTIONS: begin(session); break;
        case State::WAIT_FOR_HOLE_LOAD:
            // After a change of hole, holeThere may still be 0 while currentHoleIndex is 1. An
            // empty holeThere matches no index, so nothing begins before the first hole is
            // reported either.
            if (holeThere == currentHoleIndex) think(session);
            break;
        case State::SEND_SHOTS: send(session); break;
        case State::WAIT_FOR_HOLE_END:
            if (session.log.last<HoleCompleteEvent>(currentHoleIndex)) currentState = State::DONE;
            break;
        case State::DONE:
            // The next hole counts only once its start is in the log. Until such an event comes,
            // the state stays DONE.
            if (!session.log.last<HoleStartedEvent>(currentHoleIndex + 1)) break;
            ++currentHoleIndex;
            currentState = State::WAIT_FOR_HOLE_LOAD;
            break;
        case State::SIMULATE_SHOTS:
        case State::ERROR: break;
    }
}

// The server may already have the computer golfer's shots, when the player has come back into the match.
void ComputerOpponent::begin(const H2HMatchSession& session) {
    const auto hole = session.log.lastHoleStartedEvent();
    const auto* told = hole ? hole->playerStates.get(session.opponentUserId) : nullptr;
    // As long as the log has no started hole that lists the opponent, the state is unchanged and
    // the next call looks again.
    if (!told) return;
    currentHoleIndex = hole->holeIndex;
    // DONE skips both thinking and sending, so shots that the server already has are not sent
    // twice; the work resumes with the following hole.
    currentState = told->hasReceivedBotShotData ? State::DONE : State::WAIT_FOR_HOLE_LOAD;
}

void ComputerOpponent::think(const H2HMatchSession& session) {
    using Rules = ShotContext::AiRules;
    const auto* player = session.matchInfo->getPlayer(session.opponentUserId);
    // A player without a plan of its own is simulated with the default values of MatchBotConfig.
    const MatchBotConfig plan = player && player->botConfig ? *player->botConfig : MatchBotConfig();
    const auto& settings = *GolfGameSettings::instance();
    const ShotContext::CourseParams course{settings.currentCourseAssetName, settings.currentHoleNumber,
                                           settings.currentHolePar, settings.startingTee, settings.startingPin};
    // Set before the simulation is started: step() can't start a second one, and an answer that
    // came at once would not have its state overwritten.
    currentState = State::SIMULATE_SHOTS;
    shotList.clear();
    thoughtFor = 0;
    began = TimeUtil::now();
    if (onThinking) onThinking(currentHoleIndex);
    // The answer can come after this object is gone. The callbacks test this Ref and then do
    // nothing.
    const Ref<ComputerOpponent> self = this;
    // The first hole is played to a planned number of strokes. Each later one is a single shot
    // that should end within the planned range of distances.
    if (currentHoleIndex == 0) {
        auto answer = [self](bool isSuccess) {
            return [self, isSuccess](const CPUGolferSimToScore::Shots& shots) {
                if (self) self->take(shots, isSuccess);
            };
        };
        mind->simulateToScore(std::make_shared<ShotContext>(Rules::DESIRED_STROKES, course, 0, thinkingDelay, nullptr,
                                                            plan.targetShotCount, ShotContext::DESIRED_DISTANCE_DEFAULT,
                                                            ShotContext::DESIRED_DISTANCE_DEFAULT),
                              answer(true), answer(false));
        return;
    }
    auto answer = [self](bool isSuccess) {
        return [self, isSuccess](const std::optional<BallSimulationShotData>& shot) {
            // The single shot becomes a list of one, and a missing shot an empty list, so take()
            // can treat both kinds of simulation alike.
            if (self) self->take(shot ? std::vector{*shot} : std::vector<BallSimulationShotData>(), isSuccess);
        };
    };
    mind->simulateToDistance(
        {Rules::DESIRED_DISTANCE, course, 0, thinkingDelay, nullptr, ShotContext::DESIRED_STROKES_DEFAULT,
         plan.targetTieBreakerDistanceMin, plan.targetTieBreakerDistanceMax},
        answer(true), answer(false));
}

// Shots that miss the plan are better than none.
void ComputerOpponent::take(std::vector<BallSimulationShotData> found, bool isSuccess) {
    thoughtFor = toSeconds(TimeUtil::now() - began);
    shotList = std::move(found);
    // Only an empty list leads to ERROR. A failed simulation that still found shots has them sent,
    // and its failure shows just in the report.
    currentState = shotList.empty() ? State::ERROR : State::SEND_SHOTS;
    // Comes last, so that a listener who asks for the state, the shots or the time already gets
    // the new values.
    if (onThought) onThought({isSuccess, currentHoleIndex, thoughtFor, shotList});
}

void ComputerOpponent::send(const H2HMatchSession& session) {
    // Changed before the list is built, so the next frame doesn't send it again.
    currentState = State::WAIT_FOR_HOLE_END;
    const std::string &opponentId = session.opponentUserId, &matchId = session.matchInfo->id;
    auto list = std::make_shared<BotShotListAction>(opponentId, matchId, currentHoleIndex);
    list->botThinkingDelay = thinkingDelay;
    for (const BallSimulationShotData& simulated : shotList) {
        // The index is the size of the list before this shot is added, so the shots are numbered
        // 0, 1, 2 and so on.
        auto shot = std::make_shared<StrokePlayUserShotTakenAction>(opponentId, matchId, currentHoleIndex, 0,
                                                                    int(list->botShotList.size()));
        reportFlight(*shot, *simulated.ballSimulation, simulated.ballSimulation->holePos);
        shot->statShotType =
            GolfGameModeBaseDriver::determineStatShotType(*simulated.shotSetupData, *simulated.ballSimulation);
        shot->shotSetupData = simulated.shotSetupData;
        shot->shotReplayData = simulated.shotRecorder->replay;
        // The position is that of the replay's last snapshot; a replay without snapshots leaves
        // ballSetupData as it was created.
        if (const auto end = shot->shotReplayData->getLastSnapshot())
            shot->ballSetupData = {end->position, simulated.teeShot};
        list->botShotList.push_back(std::move(shot));
    }
    getService<MatchServiceApi>().sendUserMatchAction(std::move(list)).catchError(this, [this](const Failure& failure) {
        if (onSendFailure) onSendFailure("sendBotShotList Failure: " + failure.message());
    });
}

}
