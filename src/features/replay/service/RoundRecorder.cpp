#include "features/replay/service/RoundRecorder.h"

#include "core/time/TimeUtil.h"
#include "features/battles/BattlePointsUIController.h"
#include "features/battles/BattleStageStates.h"
#include "features/battles/BattleTimerUIController.h"
#include "features/replay/GameModeEvents.h"
#include "features/tournaments/TournamentHoleCompleteContinueEvent.h"
#include "features/tournaments/TournamentModeEvents.h"
#include "play/ui/PlacementMeter.h"

namespace Game {

static double roundTime() { return World::current().time.real; }

void RoundRecorder::start(std::string newUserId, const RoundStart& start) {
    end();
    begin = start, userId = std::move(newUserId);
    spectators.startStreamingSpectatorData();
    followRounds();
    followTournaments();
    followBattles();
}

void RoundRecorder::end() {
    if (EventBusRef::instanceValid())
        for (auto& token : tokens) eventBus().Unsubscribe(token);
    tokens.clear();
    round = nullptr;
    clock = {};
    if (std::exchange(begin, std::nullopt)) spectators.stopStreamingSpectatorData();
}

// --- the round

void RoundRecorder::open(const std::string& matchId) {
    round = std::make_shared<ReplayGameData>();
    round->userId = userId, round->serviceVersion = gameVersion, round->createdTime = TimeUtil::now();
    clock.start(roundTime());
    auto packet = std::make_shared<InitializeSpectatorGamePacket>();
    packet->userId = userId, packet->serviceVersion = gameVersion, packet->createdTime = round->createdTime;
    packet->matchId = matchId, packet->division = begin->division, packet->stage = begin->stage;
    packet->startingBallId = begin->startingBallId, packet->startingPinIds = begin->startingPinIds;
    packet->inventory = begin->inventory ? begin->inventory->clone() : nullptr;
    packet->maxTrophyCount = begin->maxTrophyCount;
    send(std::move(packet));
}

void RoundRecorder::add(std::shared_ptr<ReplayGameAction> action) {
    const auto time = clock.read(roundTime());
    if (!round || !time) return;
    action->time = *time;
    round->gameActions.push_back(action);
    auto packet = std::make_shared<SpectatorGameActionPacket>();
    packet->gameActions.push_back(std::move(action));
    send(std::move(packet));
}

template <class Event, class Action>
void RoundRecorder::follow(void (*fill)(const Event&, Action&)) {
    tokens.push_back(eventBus().Subscribe<Event>(this, [this, fill](const Event& event) {
        auto action = std::make_shared<Action>();
        fill(event, *action);
        add(std::move(action));
    }));
}

void RoundRecorder::followRounds() {
    using namespace GameActions;
    tokens.push_back(eventBus().Subscribe<GameModeStartedEvent>(this, [this](const GameModeStartedEvent& event) {
        open(event.matchId);
        add(std::make_shared<GameModeStarted>());
    }));
    follow<GameModeEndedEvent, GameModeEnded>();
    follow<PlacementMeter::PlacementMeterUpdateEvent, PlacementMeterUpdate>([](auto& event, auto& action) {
        action.numPlayers = event.numPlayers, action.currentRank = event.currentRank;
        action.previousRank = event.previousRank, action.minPlacementRank = event.minPlacementRank;
    });
    follow<RoundStatsUpdateEvent, RoundResultStatsUpdate>([](auto& event, auto& action) {
        action.score = event.score, action.shots = event.shots, action.holeOuts = event.holeOuts;
        action.totalFeetFromPin = event.totalFeetFromPin, action.averageShotTime = event.averageShotTime;
        action.scorePercentiles = event.scorePercentiles;
    });
}

void RoundRecorder::followTournaments() {
    follow<TournamentReadyGoEvent, GameActions::TournamentReadyGo>();
    follow<Game::TournamentLoadHole, GameActions::TournamentLoadHole>([](auto& event, auto& action) {
        action.holeIndex = event.holeIndex, action.division = event.division;
        action.startingPin = event.startingPin, action.stageIndex = event.stageIndex;
    });
    const auto place = [](auto& event, auto& action) {
        action.holeIndex = event.holeIndex, action.holeAttempt = event.holeAttempt;
        action.finalShotIndex = event.finalShotIndex;
    };
    follow<TournamentHoleRestartEvent, GameActions::TournamentRestartHole>(place);
    follow<TournamentPracticeCompleteEvent, GameActions::TournamentPracticeHoleComplete>(place);
    // The card and the table are copied, because they go on changing.
    follow<TournamentHoleCompleteEvent, GameActions::TournamentHoleComplete>([](auto& event, auto& action) {
        action.holeIndex = event.holeIndex, action.holeAttempt = event.holeAttempt;
        action.finalShotIndex = event.finalShotIndex, action.matchId = event.matchId;
        if (event.matchScorecard) action.matchScorecard = std::make_shared<MatchScorecard>(*event.matchScorecard);
        action.masteryPinTier = event.masteryPinTier, action.division = event.division;
    });
    follow<TournamentHoleCompleteContinueEvent, GameActions::TournamentHoleCompleteContinue>(
        [](auto& event, auto& action) {
            if (event.leaderboard) action.leaderboard = std::make_shared<TournamentLeaderboard>(*event.leaderboard);
            if (event.entry) action.entry = std::make_shared<TournamentEntry>(*event.entry);
        });
}

void RoundRecorder::followBattles() {
    using Timer = BattleTimerUIController;
    follow<Timer::BattleTimerEmptyEvent, GameActions::BattleTimerEmpty>();
    follow<Timer::BattleTimerGetReadyEvent, GameActions::BattleTimerGetReady>();
    follow<Timer::BattleTimerReadyGoEvent, GameActions::BattleTimerReadyGo>();
    follow<Timer::BattleTimerTimesUpEvent, GameActions::BattleTimerTimesUp>();
    follow<Timer::BattleShowTimerEvent, GameActions::BattleShowTimer>([](auto& event, auto& action) {
        action.stageEndTime = event.stageEndTime, action.stageDuration = event.stageDuration;
    });
    follow<BattleStageIntroSetDataEvent, GameActions::BattleStageIntroSetData>([](auto& event, auto& action) {
        action.stage = event.intro.stage, action.secondsPerRound = event.intro.secondsPerRound;
        action.cutLine = event.intro.cutLine, action.finalStage = event.intro.finalStage;
    });
    follow<BattlePointsUIController::BattlePointsUpdateEvent, GameActions::BattlePointsUpdate>(
        [](auto& event, auto& action) {
            action.targetStagePoints = event.targetStagePoints, action.stagePoints = event.stagePoints;
        });
}

// --- its shots

void RoundRecorder::shotBegins(const std::shared_ptr<ReplayShotData>& shot) {
    if (!isOn()) return;
    if (round) round->replayShotsData.push_back(shot);
    send(std::make_shared<InitializeSpectatorShotPacket>(*shot));
}

static void fillPacket(SpectatorPreShotSetupPacket& packet, const ReplayShotData& shot) {
    packet.shotSetupData = shot.shotSetupData;
}
static void fillPacket(SpectatorShotSimPacket& packet, const ReplayShotData& shot) {
    packet.shotReplayData = shot.shotReplayData, packet.shotSetupData = shot.shotSetupData;
    packet.inventory = shot.inventory;
    packet.maxDivisionReached = shot.maxDivisionReached, packet.maxTrophyCount = shot.maxTrophyCount;
}

template <class Packet>
void RoundRecorder::tell(const ReplayShotData& shot) {
    if (!isOn()) return;
    auto packet = std::make_shared<Packet>();
    fillPacket(*packet, shot);
    packet->shotIndex = shot.shotIndex, packet->holeIndex = shot.eventHoleIndex, packet->holeAttempt = shot.holeAttempt;
    send(std::move(packet));
}

void RoundRecorder::hasDone(const ReplayShotData& shot, const std::shared_ptr<ReplayUserAction>& action) {
    if (!isOn()) return;
    auto packet = std::make_shared<SpectatorUserActionPacket>();
    packet->userActions.push_back(action);
    packet->shotIndex = shot.shotIndex, packet->holeIndex = shot.eventHoleIndex, packet->holeAttempt = shot.holeAttempt;
    send(std::move(packet));
}

}
