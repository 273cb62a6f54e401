/*
 * Brings the player into a match and keeps the session that the rest of the game works with.
 * Joining, playing a friend and rematches share `join`, which allows one open request at a time;
 * the server's answer arrives separately on the topic and is matched by its request id. Once a
 * MatchInfo is there, from an answer or from a resumed match, setupMatchHandlers builds the
 * session and follows its events. The chat is joined only when the match is seen to start.
 */
#include "features/h2h/service/H2HService.h"

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/PlayersGear.h"
#include "features/h2h/service/ZeroTrophiesLost.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/progression/FtueServiceApi.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "models/GlobalGameData.h"

namespace Game {

// The services are fetched once, here, so they must be registered before this object is made. All
// subscriptions are made in the name of `this`.
H2HService::H2HService()
    : userService(getService<UserServiceApi>()),
      connectionService(getService<ConnectionServiceApi>()),
      matchService(getService<MatchServiceApi>()),
      chatService(getService<ChatServiceApi>()) {
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent& event) { handleGlobalGameData(event.globalGameData); });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        // The event can come without data, and then there is nothing to handle.
        if (event.sidebandData) handleSidebandData(*event.sidebandData);
    });
    EventHub::instance()->subscribe<GlobalRewardsToClaimUpdatedEvent>(
        this, [this](const GlobalRewardsToClaimUpdatedEvent& event) { trackRewards(event.rewardsToClaim); });
    EventHub::instance()->subscribe<DivoUpdatedEvent>(
        this, [this](const DivoUpdatedEvent& event) { ZeroTrophiesLostSchedule::update(event, this); });
    auto& topic = connectionService.serverProxy()->topic<H2HTopic>();
    topic.subscribe<JoinH2HMatchResponse>(
        this, [this](const JoinH2HMatchResponse& response) { handleJoinResponse(response); });
    // Needs nothing from the service: the message goes on to the event bus, for whoever shows the
    // results.
    topic.subscribe<H2HOpponentRematchStatusMessage>(this, [](const H2HOpponentRematchStatusMessage& message) {
        eventBus().Publish(H2HOpponentRematchStatusEvent(message));
    });
}

// --- to a match

static H2HService::JoinedMatch refused(const char* why) {
    return H2HService::JoinedMatch::rejected(std::runtime_error(why));
}
static constexpr const char* inSession = "There is already a session in progress!";

// The only one of the three ways to join that sets allowBot and sends the tour's matchConfigId.
H2HService::JoinedMatch H2HService::joinMatch(const std::shared_ptr<const H2HConfigItem>& tour, CurrencyType currency,
                                              bool usingMasteryPin) {
    JoinH2HMatchRequest request;
    request.matchConfigId = tour->matchConfigId;
    request.allowBot = true;
    request.currencyType = currency;
    request.usingMasteryPin = usingMasteryPin;
    return join(tour, std::move(request));
}
// The request names just the lobby. The tour isn't sent; it is kept for the session that follows.
H2HService::JoinedMatch H2HService::joinMatchByUserLobbyId(const std::shared_ptr<const H2HConfigItem>& tour,
                                                           const std::string& userLobbyId, CurrencyType currency,
                                                           bool usingMasteryPin) {
    JoinH2HMatchRequest request;
    request.userLobbyId = userLobbyId;
    request.currencyType = currency;
    request.usingMasteryPin = usingMasteryPin;
    return join(tour, std::move(request));
}
// The earlier match identifies the opponent, so again the tour serves only the session.
H2HService::JoinedMatch H2HService::rematch(const std::shared_ptr<const H2HConfigItem>& tour,
                                            const std::string& matchId, CurrencyType currency, bool usingMasteryPin) {
    JoinH2HMatchRequest request;
    request.matchIdForRematch = matchId;
    request.currencyType = currency;
    request.usingMasteryPin = usingMasteryPin;
    return join(tour, std::move(request));
}

// Sends the request and returns a promise that is fulfilled after the session has been set up, so
// whoever waits for it can rely on currentMatchSession.
H2HService::JoinedMatch H2HService::join(const std::shared_ptr<const H2HConfigItem>& tour,
                                         JoinH2HMatchRequest request) {
    if (isPlaying()) return refused(inSession);
    if (pendingMatchRequest) return refused("Match join already in progress");
    request.topic = std::string(H2HTopic::id);
    // Read now, because the request is moved away when it is sent.
    const CurrencyType paidIn = request.currencyType;
    pendingMatchRequest.emplace();
    // The promise is held separately, since handleJoinResponse clears pendingMatchRequest before
    // it answers.
    const auto answer = pendingMatchRequest->promise;
    pendingMatchRequest->requestId = connectionService.serverProxy()->sendApplicationMessage(std::move(request));
    return answer.then(this, [this, tour, paidIn](const std::shared_ptr<MatchInfo>& matchInfo) {
        setupMatchHandlers(tour, matchInfo, paidIn);
        return std::shared_ptr<const MatchInfo>(matchInfo);
    });
}

void H2HService::handleJoinResponse(const JoinH2HMatchResponse& response) {
    // Answers to requests that are no longer open are ignored. If request 7 was cancelled and 8 is
    // open, a late answer to 7 changes nothing.
    if (!pendingMatchRequest || pendingMatchRequest->requestId != response.requestId) return;
    const auto answer = pendingMatchRequest->promise;
    pendingMatchRequest.reset();  // a listener may ask for the next match while it hears the answer
    if (response.matchInfo)
        answer.resolve(response.matchInfo);
    else
        answer.reject(ServiceApiException(response.exception.value_or(ServiceException())));
}

// Doesn't wait for the server: a refusal made here, with the id of the open request, takes the
// same path as a real one. The server's own answer to that id then finds no matching request.
void H2HService::cancelMatch() {
    if (!pendingMatchRequest) return;
    // Sent before the local refusal, because a listener may ask for a new match on hearing that;
    // the cancellation must not follow the new request.
    connectionService.serverProxy()->topic<H2HTopic>().sendMessage(CancelH2HMatchRequest());
    JoinH2HMatchResponse calledOff;
    calledOff.requestId = pendingMatchRequest->requestId;
    calledOff.exception = ServiceException{"", "CANCELLED_MATCH_REQUEST", "h2h"};
    handleJoinResponse(calledOff);
}
void H2HService::rejectRematch(const std::string& matchId) {
    RejectH2HRematchMatchRequest request;
    request.matchId = matchId;
    connectionService.serverProxy()->topic<H2HTopic>().sendMessage(std::move(request));
}

// Returns to the match that the user data still lists as active. The tour has to be found in the
// cached game data first, because the session needs it and the active match holds only its id.
H2HService::JoinedMatch H2HService::resumeMatch() {
    if (isPlaying()) return refused(inSession);
    const auto& match = player().h2hUserData->activeMatch;
    if (!match) return refused("There is no active match to resume");
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto tour = gameData ? tourOfMatch(*gameData, match->matchConfigId) : nullptr;
    if (!tour) return refused("The active match belongs to no tour");
    return matchService.getMatchInfoByToken(match->matchToken)
        .then(this, [this, tour](const std::shared_ptr<MatchInfo>& matchInfo) {
            // What the entry was paid with isn't known here, so paidIn stays empty.
            setupMatchHandlers(tour, matchInfo, std::nullopt);
            return std::shared_ptr<const MatchInfo>(matchInfo);
        });
}

// Only invites the friend; no session begins. The result is the lobby id that
// joinMatchByUserLobbyId takes.
Promise<std::string> H2HService::initiateFriendMatch(const H2HConfigItem& tour, const std::string& friendId,
                                                     const CurrencyPrice& entryCost, const std::string& status) {
    if (isPlaying()) return Promise<std::string>::rejected(std::runtime_error(inSession));
    const int division = divisionIdOf(player().leagueUserData).value_or(0);
    // Posted before the command runs, so invitations that fail are counted as well. A player
    // without a division is reported with 0.
    AnalyticsUtils::post("h2h_challenge_initiated", {{"SENT_BY", player().id},
                                                     {"SENT_TO", friendId},
                                                     {"TOUR_LEVEL", tour.tour},
                                                     {"HOST_DIVISION_ID", division},
                                                     {"GUEST_PRESENCE", status}});
    return connectionService.runCommand<InitiateFriendMatchCommand>({tour.matchConfigId, friendId, entryCost})
        .then(this, [](const InitiateFriendMatchCommand::Result& result) { return result.userLobbyId; });
}

// --- the session

void H2HService::setupMatchHandlers(std::shared_ptr<const H2HConfigItem> tour, std::shared_ptr<MatchInfo> matchInfo,
                                    std::optional<CurrencyType> paidIn) {
    // Built aside and stored in currentMatchSession only when complete: if the check of the
    // players throws, the previous session stays as it was.
    auto session = std::make_shared<H2HMatchSession>();
    const auto& active = player().h2hUserData->activeMatch;
    // The currency is left out only if the active match has an escrow of 0, meaning that nothing
    // is held for it. With an escrow of 100, or with no active match in the user data, it is
    // remembered.
    if (!active || active->escrow != 0) session->paidIn = paidIn;
    session->h2hConfig = std::move(tour);
    session->matchInfo = matchInfo;
    session->localUserId = userService.getUserId().value_or("");
    // The choice of the opponent below relies on this: with exactly two players, one of them
    // local, the other index is 1 for 0 and 0 for 1.
    if (matchInfo->players.size() != 2 || !matchInfo->getPlayer(session->localUserId))
        throw std::runtime_error("The match " + matchInfo->id + " is not one of this player against another");
    const MatchPlayerInfo& opponent = matchInfo->players[session->getPlayerIndex(session->localUserId) == 0 ? 1 : 0];
    session->opponentUserId = opponent.userId;
    // A bot is recognised by its botConfig alone, not by its id.
    session->isOpponentABot = opponent.botConfig.has_value();
    // Without cached game data the session still begins, but its course configs stay unset and the
    // inventories aren't linked to the game data.
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData()) {
        const auto& courses = gameData->courseConfig;
        session->courseConfig = courses.valueOr(matchInfo->matchCourseInfo.course);
        session->tieBreakerCourseConfig = courses.valueOr(matchInfo->matchCourseInfo.tieBreakerCourse);
        for (auto& player : matchInfo->players)
            if (player.inventory) updateInventoryReferences(*player.inventory, *gameData);
    }
    session->isInTutorial = !getService<FtueServiceApi>().hasStage(FtueServiceApi::H2H_STAGE_COMPLETE);
    forgetPlayer(session->opponentUserId);
    currentMatchSession = std::move(session);
    // `session` has been moved from by now, so the member is used from here on.
    matchService.follow(currentMatchSession, [this](const std::vector<MatchEventPointer>& events) {
        const bool isBeginning = std::ranges::any_of(
            events, [](auto& event) { return dynamic_cast<const MatchStartedEvent*>(event.get()); });
        // Events come in batches, and the start may be anywhere in one. The session may have ended
        // by the time they arrive, hence the second condition; a repeated start is harmless to the
        // subscription, as joinChat keeps the one it has.
        if (isBeginning && isPlaying()) joinChat(*currentMatchSession);
    });
}

Promise<> H2HService::sendForfeitMatchAction() {
    if (!currentMatchSession) return {};
    currentMatchSession->hasLocalUserLeft = true;
    return matchService.sendUserMatchAction(
        std::make_shared<UserForfeitMatchAction>(currentMatchSession->localUserId, currentMatchSession->matchInfo->id));
}

}
