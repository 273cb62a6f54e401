#include "features/h2h/service/H2HService.h"

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryReferences.h"
#include "features/h2h/service/ZeroTrophiesLost.h"
#include "features/progression/FtueServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "models/FeatureRecords.h"

namespace Game {

H2HService::H2HService()
    : userService(getService<UserServiceApi>()),
      connectionService(getService<ConnectionServiceApi>()),
      matchService(getService<MatchServiceApi>()),
      chatService(getService<ChatServiceApi>()) {
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent& event) { handleGlobalGameData(event.globalGameData); });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (event.sidebandData) handleSidebandData(*event.sidebandData);
    });
    EventHub::instance()->subscribe<GlobalRewardsToClaimUpdatedEvent>(
        this, [this](const GlobalRewardsToClaimUpdatedEvent& event) { trackRewards(event.rewardsToClaim); });
    EventHub::instance()->subscribe<DivoUpdatedEvent>(
        this, [this](const DivoUpdatedEvent& event) { ZeroTrophiesLostSchedule::update(event, this); });
    auto& topic = connectionService.serverProxy()->topic<H2HTopic>();
    topic.subscribe<JoinH2HMatchResponse>(
        this, [this](const JoinH2HMatchResponse& response) { handleJoinResponse(response); });
    topic.subscribe<H2HOpponentRematchStatusMessage>(this, [](const H2HOpponentRematchStatusMessage& message) {
        eventBus().Publish(H2HOpponentRematchStatusEvent(message));
    });
}

// --- to a match

static H2HService::JoinedMatch refused(const char* why) {
    return H2HService::JoinedMatch::rejected(std::runtime_error(why));
}
static constexpr const char* inSession = "There is already a session in progress!";

H2HService::JoinedMatch H2HService::joinMatch(const std::shared_ptr<const H2HConfigItem>& tour, CurrencyType currency,
                                              bool usingMasteryPin) {
    JoinH2HMatchRequest request;
    request.matchConfigId = tour->matchConfigId;
    request.allowBot = true;
    request.currencyType = currency;
    request.usingMasteryPin = usingMasteryPin;
    return join(tour, std::move(request));
}
H2HService::JoinedMatch H2HService::joinMatchByUserLobbyId(const std::shared_ptr<const H2HConfigItem>& tour,
                                                           const std::string& userLobbyId, CurrencyType currency,
                                                           bool usingMasteryPin) {
    JoinH2HMatchRequest request;
    request.userLobbyId = userLobbyId;
    request.currencyType = currency;
    request.usingMasteryPin = usingMasteryPin;
    return join(tour, std::move(request));
}
H2HService::JoinedMatch H2HService::rematch(const std::shared_ptr<const H2HConfigItem>& tour,
                                            const std::string& matchId, CurrencyType currency) {
    JoinH2HMatchRequest request;
    request.matchIdForRematch = matchId;
    request.currencyType = currency;
    return join(tour, std::move(request));
}

H2HService::JoinedMatch H2HService::join(const std::shared_ptr<const H2HConfigItem>& tour,
                                         JoinH2HMatchRequest request) {
    if (isPlaying()) return refused(inSession);
    if (pendingMatchRequest) return refused("Match join already in progress");
    currentMatchSession = nullptr;
    request.topic = std::string(H2HTopic::id);
    pendingMatchRequest.emplace();
    const auto answer = pendingMatchRequest->promise;
    pendingMatchRequest->requestId = connectionService.serverProxy()->sendApplicationMessage(std::move(request));
    return answer.then(this, [this, tour](const std::shared_ptr<MatchInfo>& matchInfo) {
        setupMatchHandlers(tour, matchInfo);
        return std::shared_ptr<const MatchInfo>(matchInfo);
    });
}

void H2HService::handleJoinResponse(const JoinH2HMatchResponse& response) {
    if (!pendingMatchRequest || pendingMatchRequest->requestId != response.requestId) return;
    const auto answer = pendingMatchRequest->promise;
    pendingMatchRequest.reset();  // who hears the answer may ask for the next match
    if (response.matchInfo)
        answer.resolve(response.matchInfo);
    else
        answer.reject(ServiceApiException(response.exception.value_or(ServiceException())));
}

void H2HService::cancelMatch() {
    if (currentMatchSession || !pendingMatchRequest) return;
    connectionService.serverProxy()->topic<H2HTopic>().sendMessage(CancelH2HMatchRequest());
}
void H2HService::rejectRematch(const std::string& matchId) {
    RejectH2HRematchMatchRequest request;
    request.matchId = matchId;
    connectionService.serverProxy()->topic<H2HTopic>().sendMessage(std::move(request));
}

void H2HService::useMasteryPin(const std::string& rematchId) {
    JoinH2HMatchRequest request;
    request.matchIdForRematch = rematchId;
    request.usingMasteryPin = true;
    connectionService.serverProxy()->topic<H2HTopic>().sendMessage(std::move(request));
    const auto user = userService.getUser();
    if (!currentMatchSession || currentMatchSession->matchInfo->id != rematchId || !user || !user->courseMastery)
        return;
    auto info = std::make_shared<MatchInfo>(*currentMatchSession->matchInfo);  // the match was there before the answer
    info->players.at(std::size_t(currentMatchSession->localPlayerIndex)).masteryPinTier =
        user->courseMastery->masteryPinTier;
    currentMatchSession->matchInfo = std::move(info);
    updateSessionCopy();
}

H2HService::JoinedMatch H2HService::resumeMatch() {
    if (isPlaying()) return refused(inSession);
    const auto user = userService.getUser();
    if (!user || !user->h2hUserData || !user->h2hUserData->activeMatch)
        return refused("There is no active match to resume");
    const ActiveMatchData& match = *user->h2hUserData->activeMatch;
    std::shared_ptr<const H2HConfigItem> tour;
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        for (auto& [number, config] : gameData->h2hConfig)
            if (!tour && config->matchConfigId == match.matchConfigId) tour = config;
    if (!tour) return refused("The active match belongs to no tour");
    currentMatchSession = nullptr;
    return matchService.getMatchInfoByToken(match.matchToken)
        .then(this, [this, tour](const std::shared_ptr<MatchInfo>& matchInfo) {
            setupMatchHandlers(tour, matchInfo);
            return std::shared_ptr<const MatchInfo>(matchInfo);
        });
}

Promise<std::string> H2HService::initiateFriendMatch(const H2HConfigItem& tour, const std::string& friendId,
                                                     const CurrencyPrice& entryCost, const std::string& status) {
    if (isPlaying()) return Promise<std::string>::rejected(std::runtime_error(inSession));
    const auto user = userService.getUser();
    const int division = user ? divisionIdOf(user->leagueUserData).value_or(0) : 0;
    AnalyticsUtils::post("h2h_challenge_initiated", {{"SENT_BY", user ? user->id : ""},
                                                     {"SENT_TO", friendId},
                                                     {"TOUR_LEVEL", tour.tour},
                                                     {"HOST_DIVISION_ID", division},
                                                     {"GUEST_PRESENCE", status}});
    currentMatchSession = nullptr;
    return connectionService.runCommand<InitiateFriendMatchCommand>({tour.matchConfigId, friendId, entryCost})
        .then(this, [](const InitiateFriendMatchCommand::Result& result) { return result.userLobbyId; });
}

// --- the session

void H2HService::setupMatchHandlers(std::shared_ptr<const H2HConfigItem> tour, std::shared_ptr<MatchInfo> matchInfo) {
    auto session = std::make_shared<H2HMatchSession>();
    session->h2hConfig = std::move(tour);
    session->matchInfo = matchInfo;
    session->localUserId = userService.getUserId().value_or("");
    for (std::size_t i = 0; i < matchInfo->players.size(); ++i) {
        const MatchPlayerInfo& player = matchInfo->players[i];
        session->userIdToPlayerIndex[player.userId] = int(i);
        session->playerIndexToUserId[int(i)] = player.userId;
    }
    if (matchInfo->players.size() != 2 || !session->userIdToPlayerIndex.contains(session->localUserId))
        throw std::runtime_error("The match " + matchInfo->id + " is not one of this player against another");
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData()) {
        auto find = [&](const std::string& id) -> std::shared_ptr<const CourseConfigItem> {
            const auto* course = gameData->courseConfig.get(id);
            return course ? *course : nullptr;
        };
        session->courseConfig = find(matchInfo->matchCourseInfo.course);
        session->tieBreakerCourseConfig = find(matchInfo->matchCourseInfo.tieBreakerCourse);
        for (auto& player : matchInfo->players)
            if (player.inventory) updateInventoryReferences(*player.inventory, *gameData);
    }
    session->localPlayerIndex = session->getPlayerIndex(session->localUserId);
    session->opponentPlayerIndex = 1 - session->localPlayerIndex;
    session->opponentUserId = session->getUserId(session->opponentPlayerIndex);
    session->isOpponentABot = matchInfo->players[std::size_t(session->opponentPlayerIndex)].botConfig.has_value();
    session->isInTutorial = !getService<FtueServiceApi>().hasStage(FtueServiceApi::H2H_STAGE_COMPLETE);
    currentMatchSession = std::move(session);
    updateSessionCopy();
    sessionUpdated.publish({{}, currentMatchSessionCopy, eventsBesideShots()});
    matchService.addMatchEventsSubscriber(
        matchInfo->id, this, [this](const std::vector<MatchEventPointer>& events) { handleMatchEvents(events); });
}

void H2HService::updateSessionCopy() {
    currentMatchSessionCopy = std::make_shared<const H2HMatchSession>(*currentMatchSession);
}

std::vector<MatchEventPointer> H2HService::eventsBesideShots() const {
    std::vector<MatchEventPointer> events = currentMatchSession->receivedMatchEvents();
    std::erase_if(events, [](auto& event) { return dynamic_cast<const ShotEvent*>(event.get()); });
    return events;
}

void H2HService::tellShots(const std::function<void(H2HShotEvent)>& tell) const {
    if (!currentMatchSession) return;
    for (const PlayerEvents& player : currentMatchSession->received->playerEvents) {
        if (player.shotInputStartedEvent) tell({{}, player.shotInputStartedEvent});
        if (player.shotTimerStartedEvent) tell({{}, player.shotTimerStartedEvent});
        if (player.shotInputCompleteEvent) tell({{}, player.shotInputCompleteEvent});
    }
}

// --- what happens in the match

void H2HService::handleMatchEvents(const std::vector<MatchEventPointer>& events) {
    std::vector<MatchEventPointer> sessionEvents;
    for (auto& event : events) {
        if (auto action = std::dynamic_pointer_cast<const UserMatchActionEvent>(event)) {
            if (!action->action) continue;
            if (auto* shot = dynamic_cast<const StrokePlayUserShotTakenAction*>(action->action.get()))
                setStrokes(shot->userId, shot->stageIndex, shot->shotIndex + 1);
            eventBus().Publish(GameUserMatchActionEvent(std::move(action)));
        } else if (std::dynamic_pointer_cast<const UserConnectionStatusEvent>(event)) {
            continue;
        } else if (auto shot = std::dynamic_pointer_cast<const ShotEvent>(event)) {
            handleShotEvent(shot);
        } else {
            sessionEvents.push_back(event);
            currentMatchSession->received->receivedMatchEvents.push_back(event);
            handleSessionEvent(event, events);
        }
    }
    updateSessionCopy();
    if (!sessionEvents.empty()) sessionUpdated.publish({{}, currentMatchSessionCopy, std::move(sessionEvents)});
}

void H2HService::handleShotEvent(const std::shared_ptr<const ShotEvent>& event) {
    H2HMatchSession::Received& received = *currentMatchSession->received;
    received.receivedMatchEvents.push_back(event);
    const auto player = currentMatchSession->userIdToPlayerIndex.find(event->userId);
    if (player == currentMatchSession->userIdToPlayerIndex.end()) return;
    PlayerEvents& latest = received.playerEvents[std::size_t(player->second)];
    auto keep = [&](auto& all, auto& last, auto its) {
        last = its;
        all[event->userId][event->holeIndex][event->shotIndex] = std::move(its);
    };
    if (auto started = std::dynamic_pointer_cast<const ShotInputStartedEvent>(event))
        keep(received.shotInputStartedEvents, latest.shotInputStartedEvent, std::move(started));
    else if (auto timed = std::dynamic_pointer_cast<const ShotTimerStartedEvent>(event))
        keep(received.shotTimerStartedEvents, latest.shotTimerStartedEvent, std::move(timed));
    else if (auto complete = std::dynamic_pointer_cast<const ShotInputCompleteEvent>(event)) {
        setStrokes(event->userId, event->holeIndex, event->shotIndex + 1);
        keep(received.shotInputCompleteEvents, latest.shotInputCompleteEvent, std::move(complete));
    }
    updateSessionCopy();
    shotTold.publish({{}, event});
}

void H2HService::handleSessionEvent(const MatchEventPointer& event, const std::vector<MatchEventPointer>& batch) {
    H2HMatchSession& session = *currentMatchSession;
    H2HMatchSession::Received& received = *session.received;
    auto* scorecard = session.matchScorecard.get();
    if (auto* started = dynamic_cast<const StrokePlayMatchStartedEvent*>(event.get())) {
        const bool isOver = std::ranges::any_of(
            batch, [](auto& each) { return dynamic_cast<const StrokePlayMatchCompleteEvent*>(each.get()); });
        if (!isOver) joinChat(session);
        session.matchScorecard = started->scorecard;
    } else if (auto hole = std::dynamic_pointer_cast<const HoleStartedEvent>(event)) {
        received.holeStartedEvents[hole->holeIndex] = hole;
        if (!scorecard) return;
        for (auto& [id, player] : scorecard->playerScorecards)
            if (int(player.holeScores.size()) < hole->holeIndex + 1) player.holeScores.emplace_back();
    } else if (auto complete = std::dynamic_pointer_cast<const HoleCompleteEvent>(event)) {
        received.holeCompleteEvents[complete->holeIndex] = complete;
        if (!scorecard) return;
        for (auto& [id, score] : complete->scores)
            if (auto* mine = scorecard->find(id, complete->holeIndex)) *mine = score;
    } else if (auto* end = dynamic_cast<const StrokePlayMatchCompleteEvent*>(event.get())) {
        auto& results = end->results;
        if (std::ranges::any_of(results, &MatchLeaderboardEntry::eliminated))
            session.winningUserId = results.front().userId;
        const auto gone = std::ranges::find_if(results, &MatchLeaderboardEntry::forfeited);
        session.forfeitUserId = gone == results.end() ? "" : gone->userId;
        matchService.removeMatchEventsSubscriber(session.matchInfo->id, this);
    }
}

void H2HService::setStrokes(const std::string& userId, int holeIndex, int strokes) {
    auto* scorecard = currentMatchSession->matchScorecard.get();
    if (auto* score = scorecard ? scorecard->find(userId, holeIndex) : nullptr) score->strokes = strokes;
}

int H2HService::getHoleStrokes(const std::string& userId, int holeIndex) const {
    const auto* scorecard = currentMatchSession ? currentMatchSession->matchScorecard.get() : nullptr;
    return scorecard ? scorecard->getHoleScore(userId, holeIndex) : 0;
}
int H2HService::getHoleStrokes(int playerIndex, int holeIndex) const {
    if (!currentMatchSession) return 0;
    const auto user = currentMatchSession->playerIndexToUserId.find(playerIndex);
    return user == currentMatchSession->playerIndexToUserId.end() ? 0 : getHoleStrokes(user->second, holeIndex);
}

}
