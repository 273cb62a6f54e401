/*
 * Declares the referral service, which holds no record of its own: it reads the one on the user
 * and publishes it when it changes.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/social/FriendEvents.h"
#include "features/social/FriendServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class ReferralService final : public Object, public ReferralServiceApi {
public:
    ReferralService();
    Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) override;

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    /* Reads the user when telling, so the event carries the current record. */
    Published<ReferralUserDataUpdatedEvent> updated{[this](auto& tell) {
        if (const auto user = users.getUser(); user) tell({{}, user->referralUserData});
    }};
};

}
