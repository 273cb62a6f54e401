/*
 * Keeps the challenges that are open to the player and passes questions about challenges to the
 * server. Ids pushed by the server and the cached game data are joined into one list, in whichever
 * order they come, and callers of getUnlockedChallenges() wait until both are there. Statistics
 * are fetched after game data arrive and written into the challenges themselves. The other
 * requests each run one command and turn a refusal in its result into a rejected promise.
 */
#include "features/tournaments/challenge/ChallengeService.h"

#include "core/services/ServiceLocator.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/challenge/ChallengeCommands.h"

namespace Game {

ChallengeService::ChallengeService()
    : userService(getService<UserServiceApi>()),
      connectionService(getService<ConnectionServiceApi>()),
      gameDataService(getService<GameDataServiceApi>()) {
    // The server's push and the game data event both lead to updateUnlockedChallenges(), so
    // whichever comes second completes the list.
    connectionService.serverProxy()->topic<ChallengeTopic>().subscribe<UnlockedChallengesUpdatedMessage>(
        this, [this](const UnlockedChallengesUpdatedMessage& push) {
            unlockedIds = push.unlockedChallengeIds;
            updateUnlockedChallenges();
        });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(
        this, [this](const SidebandDataUpdatedEvent& event) { handleSidebandData(event); });
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent&) { handleGlobalGameData(); });
}

// --- what is open to the player

// The list needs the game data. At a login the server may send it before they are there.
void ChallengeService::updateUnlockedChallenges() {
    const auto data = gameDataService.getCachedGlobalGameData();
    // With one half missing nothing is lost: the ids stay stored, and the promise stays pending
    // until the next call.
    if (!data || !unlockedIds) return;
    const auto isWanted = [this](auto& known) { return unlockedIds->contains(known.first); };
    // Equal size and every known id still wanted mean the same set. Known {a, b} against pushed
    // {a, c} has the same size but fails on b.
    const bool isSame = unlockedChallenges && unlockedChallenges->size() == unlockedIds->size() &&
                        std::ranges::all_of(*unlockedChallenges, isWanted);
    if (!isSame) {
        // A new map takes the place of the old one, so whoever still holds the earlier list does
        // not see it change.
        auto unlocked = std::make_shared<Challenges>();
        for (auto& [id, challenge] : data->challenges)
            if (unlockedIds->contains(id)) (*unlocked)[id] = challenge;
        unlockedChallenges = std::move(unlocked);
    }
    // Later updates come here with the promise already resolved, hence only if it is pending.
    unlockedChallengesPromise.resolveIfPending();
}

Promise<std::shared_ptr<const ChallengeServiceApi::Challenges>> ChallengeService::getUnlockedChallenges() {
    // The list is read when the promise is answered, not when it is asked for, so a late caller
    // gets the newest one.
    return unlockedChallengesPromise.then(this, [this] { return unlockedChallenges; });
}

// --- what all players have done there

void ChallengeService::handleGlobalGameData() {
    // The ids may have come first and be waiting for these data.
    if (!unlockedChallenges) updateUnlockedChallenges();
    const auto data = gameDataService.getCachedGlobalGameData();
    if (challengeStats || !data || data->challenges.empty()) return;
    getChallengeUpdates()
        .then(this,
              [this, data](const Map<std::string, ChallengeStats>& stats) {
                  // Two events can each send a question before the first answer is back; the first
                  // answer is kept and the second dropped.
                  if (challengeStats) return;
                  challengeStats = stats;
                  for (auto& [id, its] : stats)
                      if (const auto* challenge = data->challenges.get(id)) (*challenge)->stats = its;
              })
        .ifPossible();  // tried again with the next game data
}

template <class Result>
static const Result& accepted(const Result& result) {
    // Called inside then(), so the throw rejects the promise that the caller holds. The reference
    // returned points into the result; the callers copy the part they need out of it.
    if (result.exception) throw ServiceApiException(*result.exception);
    return result;
}

Promise<Map<std::string, ChallengeStats>> ChallengeService::getChallengeUpdates() {
    return connectionService.runCommand<GetChallengeStatsCommand>({}).then(
        this, [](const GetChallengeStatsCommand::Result& result) { return accepted(result).challengeStats; });
}
Promise<std::vector<ChallengeLeaderboardEntry>> ChallengeService::getChallengeLeaderboard(
    const std::string& challengeId) {
    return connectionService.runCommand<GetChallengeLeaderboardCommand>({challengeId})
        .then(this, [](const GetChallengeLeaderboardCommand::Result& result) { return accepted(result).entries; });
}
Promise<ChallengeLeaderboardEntry> ChallengeService::getPlayerChallengeLeaderboardEntry(
    const std::string& challengeId) {
    return connectionService.runCommand<GetPlayerChallengeLeaderboardEntryCommand>({challengeId})
        .then(this, [](const GetPlayerChallengeLeaderboardEntryCommand::Result& result) {
            return accepted(result).leaderboardEntry;
        });
}

// --- the player

void ChallengeService::handleSidebandData(const SidebandDataUpdatedEvent& event) {
    const auto user = userService.getUser();
    if (!user || !event.sidebandData || !event.sidebandData->challenge) return;
    // The user is changed before the event goes out, so listeners who read the user find the new
    // data.
    user->challenge = event.sidebandData->challenge;
    userDataUpdated.publish({{}, user->challenge});
}

std::optional<ChallengeEntry> ChallengeService::getActiveUserChallengeEntry(const std::string& challengeId) const {
    const auto* entry = player().challenge->entries.get(challengeId);
    // A copy, or none without an entry. Whether an attempt is running is not looked at.
    return entry ? std::optional(*entry) : std::nullopt;
}

Promise<std::shared_ptr<const MatchInfo>> ChallengeService::playChallenge(const std::string& challengeId,
                                                                          std::optional<CurrencyType> currencyType) {
    return connectionService.runCommand<PlayChallengeCommand>({challengeId, currencyType})
        .then(this, [](const PlayChallengeCommand::Result& result) {
            return std::shared_ptr<const MatchInfo>(accepted(result).matchInfo);
        });
}

Promise<Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>>>
ChallengeService::getChallengeHoleShotTakenAction(const std::string& challengeId, int holeIndex, int shotIndex) {
    return connectionService.runCommand<GetChallengeHoleShotTakenActionsCommand>({challengeId, holeIndex, shotIndex})
        .then(this, [](const GetChallengeHoleShotTakenActionsCommand::Result& result) { return result.shotData; });
}

}
