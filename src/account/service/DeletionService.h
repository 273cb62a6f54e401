#pragma once
#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"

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

struct RequestAccountDeletionCommand : ClientCommand {
    struct Params {
        bool doDeletion = false;  // false cancels the deletion
        static void describe(auto& f) { f("doDeletion", &Params::doDeletion); }
    };
};
struct GetAccountDeletionStatusCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        UserDeletionStatus status;
        static void describe(auto& f) { f("status", &Result::status); }
    };
};

class DeletionService final : public Object, public DeletionServiceApi {
public:
    Promise<> requestUserDeletion() override { return request(true); }
    Promise<> cancelUserDeletionRequest() override { return request(false); }
    Promise<UserDeletionStatus> getUserDeletionStatus() override {
        return connection.runCommand<GetAccountDeletionStatusCommand>().then(
            this, [this](const GetAccountDeletionStatusCommand::Result& result) {
                updated.publish({.status = result.status});
                return result.status;
            });
    }

private:
    Promise<> request(bool doDeletion) {
        return connection.runCommand<RequestAccountDeletionCommand>({doDeletion})
            .then(this, [this, doDeletion](const Empty&) {
                if (!doDeletion) updated.publish({});
            });
    }
    ConnectionServiceApi& connection = getService<ConnectionServiceApi>();
    Published<AccountDeletionEvent> updated;
};

}
