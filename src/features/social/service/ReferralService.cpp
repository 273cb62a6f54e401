/*
 * Keeps the user's referral record up to date from the data that comes along with the server's
 * answers, and sends the ids of referred users.
 */
#include "features/social/service/ReferralService.h"

#include "core/services/ServiceLocator.h"
#include "features/social/service/FriendCommands.h"

namespace Game {

ReferralService::ReferralService()
    : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        const auto user = users.getUser();
        // Most checks guard against a null on the way; the last keeps the old record when the
        // update brings none.
        if (!user || !event.sidebandData || !event.sidebandData->referralUserData) return;
        user->referralUserData = event.sidebandData->referralUserData;
        updated.publishState();
    });
}

Promise<> ReferralService::sendReferUsers(const std::vector<std::string>& userIdsReferred) {
    return connection.runCommand<ReferUsersCommand>({userIdsReferred}).then(this, [](const Empty&) {});
}

}
