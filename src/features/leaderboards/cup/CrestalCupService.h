/*
 * Serves the data of the cup: leaderboards, trophies and rewards come as promises, while the next
 * entry to display and a pending reward grant are answered at once by const methods. It also
 * publishes an event that carries the cup data of the current user, which it reads from the user
 * service.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class CrestalCupService final : public Object, public CrestalCupServiceApi {
public:
    CrestalCupService();
    Promise<CrestalCupLeaderboard> getCrestalCupLeaderboard(const std::string& crestalCupInstanceId,
                                                            const std::string& userId) override;
    /* The user comes first here but second in getCrestalCupLeaderboard. Both ids are plain
       strings, so swapped arguments would still compile. */
    Promise<CrestalCupTournamentTrophies> getCrestalCupTournamentTrophies(
        const std::string& userId, const std::string& crestalCupInstanceId) override;
    Promise<CrestalCupBattleTrophies> getCrestalCupBattleTrophies(const std::string& userId,
                                                                  const std::string& crestalCupInstanceId) override;
    Promise<CrestalCupRewards> getCrestalCupRewards(const std::string& crestalCupId,
                                                    CrestalCupBracket bracket) override;
    const CrestalCupEntry* getNextCrestalCupEntryToDisplay() const override;
    std::shared_ptr<CrestalCupRewardGrant> getPendingRewardGrant(const std::vector<std::int64_t>& rewardDefnIds,
                                                                 bool checkForBagType) const override;

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    /* Reads the user anew whenever it runs and tells nothing while there is no user. It captures
       this and uses `users`, so that member stays declared above it. */
    Published<UserCrestalCupUpdatedEvent> updated{[this](auto& tell) {
        if (const auto user = users.getUser()) tell({.crestalCupUserData = user->crestalCupUserData});
    }};
};

}
