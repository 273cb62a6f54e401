/*
 * Declares the service behind ChallengeServiceApi, which joins what the server pushes with the
 * game data and runs the commands about challenges. Its private handlers are called by events and
 * fill the fields below; the public methods read them or ask the server.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class ChallengeService final : public Object, public ChallengeServiceApi {
public:
    ChallengeService();

    Promise<std::shared_ptr<const MatchInfo>> playChallenge(const std::string& challengeId,
                                                            std::optional<CurrencyType> currencyType) override;
    std::optional<ChallengeEntry> getActiveUserChallengeEntry(const std::string& challengeId) const override;
    Promise<std::shared_ptr<const Challenges>> getUnlockedChallenges() override;
    Promise<std::vector<ChallengeLeaderboardEntry>> getChallengeLeaderboard(const std::string& challengeId) override;
    Promise<Map<std::string, ChallengeStats>> getChallengeUpdates() override;
    Promise<ChallengeLeaderboardEntry> getPlayerChallengeLeaderboardEntry(const std::string& challengeId) override;
    Promise<Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>>> getChallengeHoleShotTakenAction(
        const std::string& challengeId, int holeIndex, int shotIndex) override;

private:
    void updateUnlockedChallenges();
    void handleSidebandData(const SidebandDataUpdatedEvent& event);
    void handleGlobalGameData();

    UserServiceApi& userService;
    ConnectionServiceApi& connectionService;
    GameDataServiceApi& gameDataService;

    // None means not told yet; an empty set means that nothing is unlocked.
    std::optional<std::set<std::string>> unlockedIds;      // as the server told them
    std::shared_ptr<const Challenges> unlockedChallenges;  // none before the ids and the game data have come
    // Carries no list, only the news that there is one. It stays resolved when the list is
    // replaced.
    Promise<> unlockedChallengesPromise;
    // Set by the first accepted answer; a failed question leaves it empty, so that the next game
    // data ask again.
    std::optional<Map<std::string, ChallengeStats>> challengeStats;  // asked for once

    // Sent after the user's own challenge data have been replaced.
    Published<ChallengeUserDataUpdatedEvent> userDataUpdated;
};

}
