/*
 * Serves cup data from two sources: leaderboards, trophies and rewards are asked of the server by
 * command, while the local player's cups and pending grants are read from the user document.
 * Sideband updates keep that document's cup data current and are then published as
 * UserCrestalCupUpdatedEvent. A completed cup is due for display as long as a grant for it waits
 * to be claimed.
 */
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/cup/CrestalCupCommands.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class CrestalCupService final : public Object, public CrestalCupServiceApi {
public:
    CrestalCupService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
        connection.serverProxy()->topic<CrestalCupTopic>();
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            if (!event.sidebandData || !event.sidebandData->crestalCupUserData) return;
            // The user document is changed before the publish, so a listener that reads it finds
            // the new cups.
            if (const auto user = users.getUser()) user->crestalCupUserData = event.sidebandData->crestalCupUserData;
            updated.publish({.crestalCupUserData = event.sidebandData->crestalCupUserData});
        });
    }

    Promise<CrestalCupLeaderboard> getCrestalCupLeaderboard(const std::string& crestalCupInstanceId,
                                                            const std::string& userId) override {
        return connection.runCommand<GetCrestalCupLeaderboardCommand>({crestalCupInstanceId, userId})
            .then(this, [](const CrestalCupLeaderboardResult& result) { return result.leaderboard(); });
    }
    // Takes the user first, unlike getCrestalCupLeaderboard, while the command is given the cup
    // first. Both ids are strings, so the compiler won't notice a swap.
    Promise<CrestalCupTournamentTrophies> getCrestalCupTournamentTrophies(
        const std::string& userId, const std::string& crestalCupInstanceId) override {
        return connection.runCommand<GetCrestalCupTournamentTrophiesCommand>({crestalCupInstanceId, userId});
    }
    Promise<CrestalCupBattleTrophies> getCrestalCupBattleTrophies(const std::string& userId,
                                                                  const std::string& crestalCupInstanceId) override {
        return connection.runCommand<GetCrestalCupBattleTrophiesCommand>({crestalCupInstanceId, userId});
    }
    Promise<CrestalCupRewards> getCrestalCupRewards(const std::string& crestalCupId,
                                                    CrestalCupBracket bracket) override {
        return connection.runCommand<GetCrestalCupRewardsCommand>({crestalCupId, bracket});
    }

    // Goes from the end of the list, so of entries A, B and C with grants left for A and B it
    // returns B. The pointer leads into the user's data and must not outlive that list.
    const CrestalCupEntry* getNextCrestalCupEntryToDisplay() const override {
        const auto& completed = player().crestalCupUserData->completedEntries;
        for (auto entry = completed.rbegin(); entry != completed.rend(); ++entry)
            if (getPendingRewardGrant(entry->rewardDefnIds, false)) return &*entry;
        return nullptr;
    }

    std::shared_ptr<CrestalCupRewardGrant> getPendingRewardGrant(const std::vector<std::int64_t>& rewardDefnIds,
                                                                 bool checkForBagType) const override {
        for (auto& grant : player().rewards->rewardsToClaim) {
            if (grant->reason != GrantReason::crestalCupComplete) continue;
            const auto ofCup = std::dynamic_pointer_cast<CrestalCupRewardGrant>(grant);
            if (!ofCup || !std::ranges::count(rewardDefnIds, ofCup->crestalCupRewardDefn.id)) continue;
            // The first matching grant decides: if a bag is asked for and this grant has none to
            // claim, the answer is null.
            return checkForBagType && !ofCup->crestalCupRewardDefn.hasMysteryBagToClaim() ? nullptr : ofCup;
        }
        return nullptr;
    }

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // Hands on the cups the user document holds at that moment; without a user nothing is told.
    Published<UserCrestalCupUpdatedEvent> updated{[this](auto& tell) {
        if (const auto user = users.getUser()) tell({.crestalCupUserData = user->crestalCupUserData});
    }};
};

}

std::shared_ptr<CrestalCupServiceApi> makeCrestalCupService() { return std::make_shared<CrestalCupService>(); }

}
