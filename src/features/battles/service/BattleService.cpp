/*
 * Connects the player's battle data, the server and the rest of the game. The constructor
 * subscribes to pushes and turns them into stored state or into events; the lookups then answer
 * from the player's document and the schedule without asking the server. Joining, cancelling,
 * rewards and boards each run a server command and shape its answer, and a refusal becomes a
 * rejected promise or, for cancelling, a false.
 */
#include "features/battles/service/BattleService.h"

#include "core/services/ServiceLocator.h"
#include "features/clubs/GuildRecords.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/store/RewardIds.h"

namespace Game {

BattleService::BattleService()
    : userService(getService<UserServiceApi>()),
      connectionService(getService<ConnectionServiceApi>()),
      leagueService(getService<LeagueServiceApi>()),
      matchService(getService<MatchServiceApi>()),
      storeService(getService<StoreServiceApi>()) {
    EventHub::instance()->subscribe<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
        // An event without data leaves the earlier game data in place.
        if (!event.globalGameData) return;
        globalGameData = event.globalGameData;
        tellSchedule();  // the schedule may have come first
    });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = userService.getUser();
        // Sideband data may come without a battle part, and then the old document stays. Otherwise
        // the pointer is exchanged as a whole, so what userData returned before may no longer be
        // the current document.
        if (user && event.sidebandData && event.sidebandData->battleUserData)
            user->battleUserData = event.sidebandData->battleUserData;
    });
    auto& topic = connectionService.serverProxy()->topic<BattleTopic>();
    topic.subscribe<BattleScheduleUpdatedMessage>(
        this, [this](const BattleScheduleUpdatedMessage& push) { handleSchedule(push.scheduledBattles); });
    // The message may come more than once, while a promise settles once, hence the check for
    // pending.
    topic.subscribe<BattleProcessingCompletedMessage>(
        this, [this](const BattleProcessingCompletedMessage&) { processingCompleted.resolveIfPending(); });
    topic.subscribe<BattlePlayerCountUpdatedMessage>(this, [](const BattlePlayerCountUpdatedMessage& push) {
        BattlePlayerCountUpdatedEvent event;
        event.battleId = push.battleId, event.playerCount = push.playerCount;
        eventBus().Publish(event);
    });
    // This handler passes the news on and leaves scheduledBattles as it is, so find can still
    // return a cancelled battle.
    topic.subscribe<BattleCancelledMessage>(this, [](const BattleCancelledMessage& push) {
        BattleCancelledEvent event;
        event.battleId = push.battleId;
        eventBus().Publish(event);
    });
    topic.subscribe<BattleUpdateLobbyMessage>(this, [](const BattleUpdateLobbyMessage& push) {
        BattleUpdateLobbyEvent event;
        event.battleId = push.battleId, event.divisionPlayerCount = push.divisionPlayerCount;
        event.coinLeaders = push.leadersCoins, event.finalRoundsLeaders = push.leadersFinalRounds;
        event.topBalls = push.topBalls;
        eventBus().Publish(event);
    });
}

// --- the player

const BattleUserData* BattleService::userData() const {
    // The returned raw pointer belongs to the user's battleUserData. Use it at once and do not
    // keep it across an update from the sideband.
    const auto user = userService.getUser();
    return user ? user->battleUserData.get() : nullptr;
}

DivisionType BattleService::getMaxEligibleDivision() const {
    // Without a user the league data goes in as null, so highestDivision has to cope with that.
    const auto user = userService.getUser();
    return highestDivision(user ? user->leagueUserData : nullptr, leagueService.getLeagueDivisions());
}
std::optional<LeagueDivisionDefn> BattleService::getLeagueDivision(DivisionType type) const {
    for (auto& division : leagueService.getLeagueDivisions())
        if (division.divisionType == type) return division;
    return std::nullopt;
}

std::optional<BattleEntry> BattleService::getCurrentActiveUserBattleEntry() const {
    // The first entry with an active match wins, in the order of the container. Entries that still
    // wait for their match are passed over.
    if (const auto* data = userData())
        for (auto& [id, entry] : data->activeEntries)
            if (entry.activeMatch) return entry;
    return std::nullopt;
}
std::optional<BattleEntry> BattleService::getActiveUserBattleEntry(const std::string& id) const {
    return entries().active(id);
}
std::optional<BattleEntry> BattleService::getCompletedUserBattleEntry(const std::string& id) const {
    return entries().completed(id);
}
std::optional<BattleEntry> BattleService::getUserBattleEntry(const std::string& id) const { return entries().any(id); }

std::optional<std::string> BattleService::getBattleMatchId(const std::string& battleId) const {
    const auto entry = getUserBattleEntry(battleId);
    if (!entry) return std::nullopt;
    // The ID noted in the entry comes first. Before it is there, the token of the active match can
    // still lead to the ID; with neither the answer is empty.
    if (!entry->battleMatchId.empty()) return entry->battleMatchId;
    return entry->activeMatch ? matchService.getMatchIdByToken(entry->activeMatch->matchToken) : std::nullopt;
}

bool BattleService::isUserEliminated(const std::string& battleId,
                                     const std::optional<BattleUserData::ActiveMatchData>& activeMatch) const {
    // No active match counts as being out, even if the battle's ID was never put into
    // eliminatedBattleIds.
    return !activeMatch || eliminatedBattleIds.contains(battleId);
}

StoreItem BattleService::getStoreItem(float price) const {
    // The price is part of the item's ID, so each price needs an item of its own in the store.
    return storeService.getItemDefn(tokenItemId("store.battleToken.cost_", price));
}
bool BattleService::isFreeForUser(const CurrencyPrice& price) const { return entries().isFree(price); }

// --- into a battle

Promise<BattleEntry> BattleService::joinEvent(const std::string& battleId, DivisionType division,
                                              CurrencyType currencyType, bool usingMasteryPin,
                                              std::optional<float> expectedPrice) {
    const auto info = find(battleId);
    // Both checks reject before the command runs, so a stale battle or a division that the battle
    // does not have costs no request.
    if (!info) return Promise<BattleEntry>::rejected(std::runtime_error("Unknown battle ID"));
    if (!BattleDivision(info->config, division))
        return Promise<BattleEntry>::rejected(std::runtime_error("Unknown division"));
    return connectionService
        .runCommand<JoinBattleCommand>({battleId, division, currencyType, usingMasteryPin, expectedPrice})
        .then(this, [this, battleId](const BattleAnswer& result) {
            using enum BattleException::ErrorCode;
            if (result.exception) {
                // The server's error code is text and is compared with the enum's text. Just the
                // late start keeps a code of its own, since callers can tell it apart; all others
                // become UNKOWN with the server's exception inside.
                const bool isTooLate = result.exception->errorCode == enumText(BATTLE_ALREADY_STARTED);
                throw BattleException(isTooLate ? BATTLE_ALREADY_STARTED : UNKOWN,
                                      ServiceApiException(*result.exception));
            }
            // The command's answer is not used for the entry. It is read from the player's
            // document, which must have been updated before this callback runs.
            const auto entry = getActiveUserBattleEntry(battleId);
            if (!entry) throw BattleException(UNKOWN);  // the player's document does not have it
            return *entry;
        });
}

Promise<bool> BattleService::cancelEvent(const std::string& battleId) {
    // Not being in the battle rejects the promise, whereas a refusal by the server resolves it
    // with false. Callers have to handle both.
    if (!getActiveUserBattleEntry(battleId)) return Promise<bool>::rejected(std::runtime_error("User not in battle"));
    return connectionService.runCommand<CancelBattleCommand>({battleId}).then(this, [](const BattleAnswer& result) {
        return !result.exception;
    });
}

// --- rewards

Promise<std::shared_ptr<BattleRewardGrant>> BattleService::generateBattleRewardGrant(const std::string& battleId) {
    return connectionService.runCommand<GenerateBattleRewardGrantCommand>({battleId}).then(this, [this](auto& result) {
        if (result.rewardToClaim) {
            auto& waiting = player().rewards->rewardsToClaim;
            // Asking again can bring a grant that is already waiting. Comparing by grantId keeps
            // it from being listed twice, and null places in the list are skipped.
            const bool isThere = std::ranges::any_of(
                waiting, [&](auto& grant) { return grant && grant->grantId == result.rewardToClaim->grantId; });
            if (!isThere) waiting.push_back(result.rewardToClaim);
        }
        // Null when the server has nothing to claim; the list of waiting rewards is then
        // unchanged.
        return result.rewardToClaim;
    });
}

std::shared_ptr<BattleRewardGrant> BattleService::getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                        bool checkForBagType) const {
    for (auto& grant : player().rewards->rewardsToClaim) {
        // The list holds grants of several kinds, and the cast gives null for those that are not
        // from battles.
        auto its = std::dynamic_pointer_cast<BattleRewardGrant>(grant);
        if (!its || its->reason != GrantReason::battleComplete || its->battleRewardDefn.id != rewardDefnId) continue;
        // The first grant with this ID decides. If a mystery bag is asked for and this grant has
        // none, the answer is null and later grants are not looked at.
        return checkForBagType && !its->battleRewardDefn.hasMysteryBagToClaim() ? nullptr : its;
    }
    return nullptr;
}

std::optional<BattleEntry> BattleService::getNextBattleStandingsToDisplay() const {
    // The loop does not stop at a match, so the last fitting entry in the list is returned: if the
    // second and fourth of five have a pending grant, it is the fourth. An ID of 0 means that
    // there is no reward to look for.
    std::optional<BattleEntry> latest;
    if (const auto* data = userData())
        for (auto& entry : data->completedEntries)
            if (entry.rewardDefnId != 0 && getPendingRewardGrant(entry.rewardDefnId, false)) latest = entry;
    return latest;
}

// --- boards

static void refuse(const std::string& what, const std::optional<ServiceException>& exception) {
    // Called inside the callbacks of the boards, where throwing rejects the promise that the
    // caller holds. Without an exception it does nothing.
    if (exception) throw std::runtime_error(what + exception->message);
}

Promise<BattleLeaderboardResult> BattleService::getLeaderboard(LeaderboardSpan span) {
    return connectionService.runCommand<GetBattleLeaderboardCommand>({span}).then(this, [](auto& result) {
        refuse("Failed to retrieve battle leaderboard: ", result.exception);
        return BattleLeaderboardResult{result.topPlayers, result.userLocalPlayers};
    });
}
Promise<BattleGuildLeaderboardResult> BattleService::getGuildLeaderboard(const std::string& battleId, int stageIndex) {
    // The guild is read when the request is made, so a change of guild while it is under way does
    // not alter the answer.
    return connectionService
        .runCommand<GetBattleGuildLeaderboardCommand>({battleId, stageIndex, player().guildUserData->activeGuild})
        .then(this, [](const GetBattleGuildLeaderboardCommand::Result& result) {
            refuse("Failed to retrieve battle guild leaderboard: ", result.exception);
            return BattleGuildLeaderboardResult{result.topEntries, result.localEntries};
        });
}
Promise<std::vector<BattleWallOfFameEntry>> BattleService::getBattleWallOfFameEntries() {
    return connectionService.runCommand<GetBattleWallOfFameCommand>().then(this, [](auto& result) {
        // Unlike the two leaderboards, this keeps the server's exception as a ServiceApiException,
        // so handlers that catch by type see a different one.
        if (result.exception) throw ServiceApiException(*result.exception);
        return result.entries;
    });
}

}
