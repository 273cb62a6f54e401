#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "engine/time/Time.h"

namespace Game {

enum class DeletionState { NONE, PENDING, DELETED };
struct UserDeletionStatus {
    DeletionState state{};
    std::optional<Instant> scheduledTime;  // the player may cancel the deletion until then
    static void describe(auto& f) {
        f("state", &UserDeletionStatus::state), f("scheduledTime", &UserDeletionStatus::scheduledTime);
    }
};

struct AccountDeletionEvent : EventHubEvent {
    UserDeletionStatus status;
};

// Lets the player have the account deleted. The server does so some time later.
class DeletionServiceApi {
public:
    virtual ~DeletionServiceApi() = default;
    virtual Promise<> requestUserDeletion() = 0;
    virtual Promise<> cancelUserDeletionRequest() = 0;
    virtual Promise<UserDeletionStatus> getUserDeletionStatus() = 0;  // also publishes it
};

}
