/*
 * Connects tournaments on the client with the user, match, store and connection services. The
 * constructor subscribes to game data, user data and schedule pushes, which keep the state that
 * the other methods read. Starting or resuming a round checks the tournament and division locally,
 * asks a service, and then makes the match the followed one, unless the player has gone to another
 * match in the meantime. Challenges share the same session and take the same way through follow.
 */
#include "features/tournaments/service/TournamentService.h"

#include "core/services/ServiceLocator.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/store/RewardIds.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/TournamentUserData.h"

namespace Game {

TournamentService::TournamentService()
    : userService(getService<UserServiceApi>()),
      connectionService(getService<ConnectionServiceApi>()),
      matchService(getService<MatchServiceApi>()),
      storeService(getService<StoreServiceApi>()) {
    EventHub::instance()->subscribe<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
        if (!event.globalGameData) return;
        globalGameData = event.globalGameData;
        tellSchedule();  // the schedule may have come first
    });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = userService.getUser();
        // An update without tournament data leaves the stored data alone.
        if (!user || !event.sidebandData || !event.sidebandData->tournamentUserData) return;
        const auto& present = event.sidebandData->tournamentUserData;
        for (const TournamentEntry& entry : present->completedEntries)  // its place is final from now on
            if (!getCompletedUserTournamentEntry(entry.tournamentId))
                tournamentEntryCache->invalidate(entry.tournamentInstanceId);
        user->tournamentUserData = present;
        // Published last, so that listeners who ask for entries already get the new ones.
        userDataUpdated.publish({});
    });
    connectionService.serverProxy()->topic<TournamentTopic>().subscribe<TournamentScheduleUpdatedMessage>(
        this, [this](const TournamentScheduleUpdatedMessage& push) { handleSchedule(push.scheduledTournaments); });
}

// --- the player

const TournamentUserData* TournamentService::userData() const {
    const auto user = userService.getUser();
    return user ? user->tournamentUserData.get() : nullptr;
}

DivisionType TournamentService::getMaxEligibleDivision() const {
    const auto user = userService.getUser();
    // Amateur stands in until both the user and the game data are there.
    if (!user || !globalGameData) return DivisionType::Amateur;
    return highestDivision(user->leagueUserData, globalGameData->leagueDivisions);
}

std::optional<LeagueDivisionDefn> TournamentService::getLeagueDivision(DivisionType type) const {
    if (!globalGameData) return std::nullopt;
    for (auto& division : globalGameData->leagueDivisions)
        if (division.divisionType == type) return division;
    return std::nullopt;
}

std::optional<TournamentEntry> TournamentService::getActiveUserTournamentEntry(const std::string& id) const {
    return entries().active(id);
}
std::optional<TournamentEntry> TournamentService::getCompletedUserTournamentEntry(const std::string& id) const {
    return entries().completed(id);
}
std::optional<TournamentEntry> TournamentService::getUserTournamentEntry(const std::string& id) const {
    return entries().any(id);
}

StoreItem TournamentService::getStoreItem(float price) const {
    return storeService.getItemDefn(tokenItemId("store.tournamentToken.cost_", price));
}
bool TournamentService::isRoundFreeForUser(const CurrencyPrice& price) const { return entries().isFree(price); }

// --- into a round

static std::runtime_error unknownTournament(const std::string& id) {
    return std::runtime_error("Unknown tournament ID " + id);
}

// Searches the filtered schedule, so a tournament hidden from the player gives an empty division
// just as an unknown one does.
TournamentService::Division TournamentService::divisionOf(const std::string& id, DivisionType type) const {
    const auto info = find(id);
    return info ? Division(info->config, type) : Division();
}
// To be called after divisionOf came back empty. It searches again to tell the two causes apart:
// if the tournament is found, the division must be the missing part.
Promise<PlayTournamentResult> TournamentService::unknown(const std::string& id, DivisionType type) const {
    return Promise<PlayTournamentResult>::rejected(
        find(id) ? std::runtime_error("Unknown division " + std::string(enumText(type))) : unknownTournament(id));
}

Promise<PlayTournamentResult> TournamentService::playEvent(const std::string& id, DivisionType type, int replayNumber,
                                                           CurrencyType currencyType, int stageSelected,
                                                           bool isBuyingBack, bool usingMasteryPin,
                                                           std::optional<float> expectedPrice) {
    using Result = PlayTournamentCommand::Result;
    const Division division = divisionOf(id, type);
    // Fails here before events are held or anything is sent.
    if (!division) return unknown(id, type);
    // The server ends the round that is followed now when the new one begins. If it refuses the new one, the old one
    // goes on.
    const auto before = matchService.getFollowed();
    matchService.holdEvents(true);
    return connectionService
        .runCommand<PlayTournamentCommand>(
            {id, type, stageSelected, replayNumber, currencyType, usingMasteryPin, expectedPrice})
        .then(this, [this, id, division, stageSelected, isBuyingBack, before](const Result& result) {
            if (result.exception) {
                // Has to happen before the throw, which leaves the handler; the old round goes on
                // and needs its events.
                matchService.holdEvents(false);
                throw ServiceApiException(*result.exception);
            }
            // When the player is elsewhere by now the round is not followed, but it has begun on
            // the server all the same. So the start is still posted and the caller gets the
            // result.
            if (!matchService.isFollowingAnotherThan(before)) follow(result.matchInfo, id, division, stageSelected);
            postStart(id, stageSelected, isBuyingBack ? Start::BuyingBack : Start::New);
            return PlayTournamentResult{result.tournamentInstanceId, result.matchInfo};
        });
}

// Needs an active entry in the same division with a match still open. The match info is then
// fetched by the token in that entry, and no new round is begun.
Promise<PlayTournamentResult> TournamentService::resumeEvent(const std::string& id, DivisionType type, int stageIndex) {
    const Division division = divisionOf(id, type);
    if (!division) return unknown(id, type);
    const auto entry = getActiveUserTournamentEntry(id);
    if (!entry || entry->division != type || !entry->activeMatch)
        return Promise<PlayTournamentResult>::rejected(std::runtime_error("User not in tournament or division"));
    return matchService.getMatchInfoByToken(entry->activeMatch->matchToken)
        .then(this, [this, id, division, stageIndex, instance = entry->tournamentInstanceId,
                     before = matchService.getFollowed()](const std::shared_ptr<MatchInfo>& match) {
            // Unlike in playEvent nothing was begun on the server, so the request can simply fail
            // and leave the other match alone.
            if (matchService.isFollowingAnotherThan(before)) throw NonFatalException("The player is in another match");
            postStart(id, stageIndex, Start::Continuing);
            follow(match, id, division, stageIndex);
            return PlayTournamentResult{instance, match};
        });
}

Promise<> TournamentService::rejoinTournament(const std::string& id) {
    if (!find(id)) return Promise<>::rejected(unknownTournament(id));
    return connectionService.runCommand<RejoinTournamentCommand>({id}).then(
        this, [](const RejoinTournamentCommand::Result& result) {
            // The command itself succeeded, so a refusal in its result has to be thrown to reject
            // the promise.
            if (result.exception) throw ServiceApiException(*result.exception);
        });
}

// A challenge has no tournament ID and no stages, hence the empty event ID and stage 0.
void TournamentService::playChallenge(std::shared_ptr<const MatchInfo> matchInfo, const Division& division) {
    follow(std::move(matchInfo), "", division, 0);
}
Promise<> TournamentService::resumeChallenge(const ChallengeEntry& entry, const Division& division) {
    if (!entry.activeMatch) return Promise<>::rejected(std::runtime_error("User not in challenge"));
    return matchService.getMatchInfoByToken(entry.activeMatch->matchToken)
        .then(this, [this, division, before = matchService.getFollowed()](const std::shared_ptr<MatchInfo>& match) {
            // The match info arrives later, and a match opened while waiting takes precedence.
            if (matchService.isFollowingAnotherThan(before)) throw NonFatalException("The player is in another match");
            playChallenge(match, division);
        });
}

// --- out of it

void TournamentService::exitEvent(const std::string& id) {
    if (!matchService.isFollowing(currentMatchSession.get()) || currentEventId != id) return;
    postPause(id);
    stopFollowing();
}
void TournamentService::exitEvent(const Challenge& challenge) {
    const ChallengeEntry* entry = player().challenge->entries.get(challenge.id);
    // currentEventId cannot identify a challenge, since follow got an empty one. The match behind
    // the entry's token is compared with that of the session instead.
    const bool isFollowed =
        entry && entry->activeMatch && matchService.isFollowing(currentMatchSession.get()) &&
        matchService.getMatchIdByToken(entry->activeMatch->matchToken) == currentMatchSession->matchInfo->id;
    if (isFollowed) stopFollowing();
}

// Only passes on the server's answer. The session and the cached row are not touched here.
Promise<bool> TournamentService::forfeitTournamentMatch(const std::string& id) {
    return connectionService.runCommand<ForfeitTournamentMatchCommand>({id}).then(
        this, [](const ForfeitTournamentMatchCommand::Result& result) { return result.success; });
}

// The round that is being played here.
void TournamentService::follow(std::shared_ptr<const MatchInfo> matchInfo, const std::string& eventId,
                               const Division& division, int stageIndex) {
    // Has to run while session and event ID are still those of the old round, because both are
    // used to leave it.
    stopFollowing();
    currentMatchSession = std::make_shared<TournamentMatchSession>();
    currentMatchSession->matchInfo = std::move(matchInfo);
    currentMatchSession->localUserId = userService.getUserId().value_or("");
    currentMatchSession->division = division;
    currentMatchSession->stageIndex = stageIndex;
    currentEventId = eventId;
    // Registered last, when the session is complete. The callback reads the members at the time of
    // the event, not those of now.
    matchService.follow(currentMatchSession, [this](const std::vector<MatchEventPointer>&) {
        if (currentMatchSession->log.matchCompleteEvent()) forgetOwnRow();
    });
}

void TournamentService::stopFollowing() {
    // Makes a second call harmless, and keeps a match that was followed from elsewhere.
    if (!matchService.isFollowing(currentMatchSession.get())) return;
    matchService.stopFollowing();
    forgetOwnRow();
}
void TournamentService::forgetOwnRow() {
    // The cache is keyed by tournament instance, not by event ID, so the entry is needed to find
    // the key. Without an entry there is no row to drop.
    if (const auto entry = getUserTournamentEntry(currentEventId))
        tournamentEntryCache->invalidate(entry->tournamentInstanceId);
}

Promise<> TournamentService::sendPracticePinAction(bool active) {
    const auto hole = currentMatchSession ? currentMatchSession->log.lastHoleStartedEvent() : nullptr;
    // Before the first hole has started there is no hole index or attempt to send, so the action
    // is dropped without an error.
    if (!hole) return {};
    return matchService.sendUserMatchAction(
        std::make_shared<PracticePinAction>(currentMatchSession->localUserId, currentMatchSession->matchInfo->id,
                                            hole->holeIndex, hole->holeAttempt, active));
}

}
