/*
 * Declares the client's one implementation of the battle interface, whose methods are spread over
 * several source files but share the members below. A pushed schedule is linked with course data
 * and rewards, stored, and then published; lookups by battle ID go through that stored list.
 * Joined and completed battles come from the player's document instead, so a battle can be known
 * in one place and not in the other.
 */
#pragma once
#include <deque>

#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/battles/service/BattleCommands.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/matches/EventEntries.h"
#include "features/matches/MatchServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// Services are taken from the locator in the constructor, so they must be registered before this
// one is created. Handlers are subscribed with this object as their owner.
class BattleService final : public Object, public BattleServiceApi {
public:
    BattleService();

    // ScheduledBattles.cpp
    Promise<> initialBattleProcessingCompletedPromise() const override { return processingCompleted; }
    // Taken from the first scheduled battle alone; empty while there is no schedule.
    std::vector<BattleDivision> getEligibleDivisions() const override;
    // Asks the server even if the battle is scheduled, and replaces the scheduled copy with the
    // answer. Rejects when no configuration comes back.
    Promise<BattleInfoPointer> getBattleInfo(const std::string& battleId) override;
    // Works for scheduled battles only. It sends a request just when no kept table has the
    // battle's rewards, and may resolve with a configuration that still lacks them.
    Promise<std::shared_ptr<const BattleConfig>> getBattleRewardsAndUpdateConfigIfNeeded(
        const std::string& battleId) override;
    // Never asks the server: an empty answer means that the rewards are not held here, not that
    // the division pays nothing.
    std::optional<std::vector<BagRewardPreview::RewardDefn>> getCachedBattleRewards(
        const BattleConfig& config, DivisionType division) const override;

    // BattleService.cpp
    DivisionType getMaxEligibleDivision() const override;
    std::optional<LeagueDivisionDefn> getLeagueDivision(DivisionType type) const override;
    std::optional<BattleEntry> getCurrentActiveUserBattleEntry() const override;
    std::optional<BattleEntry> getActiveUserBattleEntry(const std::string& battleId) const override;
    std::optional<BattleEntry> getCompletedUserBattleEntry(const std::string& battleId) const override;
    std::optional<BattleEntry> getUserBattleEntry(const std::string& battleId) const override;
    std::optional<std::string> getBattleMatchId(const std::string& battleId) const override;
    bool isUserEliminated(const std::string& battleId,
                          const std::optional<BattleUserData::ActiveMatchData>& activeMatch) const override;
    StoreItem getStoreItem(float price) const override;
    bool isFreeForUser(const CurrencyPrice& price) const override;
    // Unknown battles and divisions reject with a std::runtime_error, a refusal by the server with
    // a BattleException.
    Promise<BattleEntry> joinEvent(const std::string& battleId, DivisionType division, CurrencyType currencyType,
                                   bool usingMasteryPin, std::optional<float> expectedPrice) override;
    Promise<bool> cancelEvent(const std::string& battleId) override;
    Promise<std::shared_ptr<BattleRewardGrant>> generateBattleRewardGrant(const std::string& battleId) override;
    // The ID is that of the reward's definition, not of the grant or the battle.
    std::shared_ptr<BattleRewardGrant> getPendingRewardGrant(std::int64_t rewardDefnId,
                                                             bool checkForBagType) const override;
    std::optional<BattleEntry> getNextBattleStandingsToDisplay() const override;
    Promise<BattleLeaderboardResult> getLeaderboard(LeaderboardSpan span) override;
    Promise<BattleGuildLeaderboardResult> getGuildLeaderboard(const std::string& battleId, int stageIndex) override;
    Promise<std::vector<BattleWallOfFameEntry>> getBattleWallOfFameEntries() override;

    // BattleInPlay.cpp
    Promise<PlayBattleResult> playJoinedEvent(const std::string& battleId) override;
    void exitMatch(const std::string& matchId) override;
    BattleMatchSessionPointer getCurrentMatchSession() const override { return currentMatchSession; }
    Promise<> debugSendScore(const Golfer&, int, int, int) override { return Promise<>::resolved(); }
    void addBattleMatchEventsSubscriber(const std::string& matchId, Object* subscriber,
                                        std::function<void(const std::vector<MatchEventPointer>&)> handler) override;
    void removeBattleMatchEventsSubscriber(const std::string& matchId, const Object* subscriber) override;

private:
    using Schedule = BattleScheduleUpdatedEvent::Schedule;
    using Config = std::shared_ptr<BattleConfig>;

    const BattleUserData* userData() const;  // none before the login
    // Built anew for each call, because the document behind userData can be exchanged at any time.
    // Before the login it is given a null document.
    EventEntries<BattleUserData> entries() const { return {userData(), &BattleEntry::battleId}; }

    void handleSchedule(const std::vector<std::shared_ptr<BattleInfo>>& battles);
    void tellSchedule();
    // Fills the info's configuration in place. It can be repeated, and is when the game data comes
    // after the schedule.
    void link(BattleInfo& info);
    BattleInfoPointer find(const std::string& battleId) const;  // null when it is not scheduled
    std::string unknownBattle(const std::string& battleId) const;
    // Keeps the configuration as a reward table if it has rewards and no table with its hash is
    // held.
    void keepRewards(const Config& config);
    Config findRewards(const BattleConfig& config) const;
    // Copies the previews of the table with the same hash into this configuration.
    void takeRewards(BattleConfig& config) const;

    void handleMatchEvents(const std::vector<MatchEventPointer>& events);
    void apply(const MatchEvent& event);
    void chooseReward(int rank);

    // References, not owners: the services have to outlive this object.
    UserServiceApi& userService;
    ConnectionServiceApi& connectionService;
    LeagueServiceApi& leagueService;
    MatchServiceApi& matchService;
    StoreServiceApi& storeService;
    GameData globalGameData;

    // A change to the list builds a new one and exchanges the pointer, so whoever holds the old
    // list can go on reading it. The infos inside are shared, and link still writes to them.
    std::shared_ptr<const Schedule> scheduledBattles;  // none before the first one came
    std::map<std::string, Config> knownConfigs;        // by battle: the schedule brings each only once
    // A sixth table pushes out the one that was stored first, even if it was used a moment ago.
    static constexpr std::size_t mostRewardTables = 5;
    std::deque<Config> rewardTables;  // the latest ones with their rewards: battles share them
    // Settled by the server's message that processing is complete; callers get this same promise,
    // so a late one finds it resolved.
    Promise<> processingCompleted;
    std::set<std::string> eliminatedBattleIds;  // since the game was started
    std::shared_ptr<BattleMatchSession> currentMatchSession;

    // The pointer is passed on as it is, and is null before the first schedule. Listeners have to
    // check it.
    Published<BattleScheduleUpdatedEvent> scheduleUpdated{[this](auto& tell) { tell({{}, scheduledBattles}); }};
    // The lambda reads the members when it is called, so it tells the state of that moment.
    // Without a session it tells nothing.
    Published<BattleMatchSessionUpdatedEvent> sessionUpdated{[this](auto& tell) {
        if (currentMatchSession) tell({{}, currentMatchSession, currentMatchSession->log.events()});
    }};
    // Without a session this still tells, with a null ranking, so that listeners can drop an old
    // one.
    Published<BattleUserStageRankingUpdatedEvent> rankingUpdated{[this](auto& tell) {
        tell({{}, currentMatchSession ? currentMatchSession->lastBattleStageRankingUpdatedEvent : nullptr});
    }};
};

}
