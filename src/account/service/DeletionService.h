/*
 * Lets a player ask for the deletion of the account, take that back, and look up its status. Both
 * wishes go through one private method and differ only in the flag they send. Subscribers of
 * updated hear of a fetched status and of a confirmed cancellation.
 */
#pragma once
#include "account/DeletionServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct RequestAccountDeletionCommand : ClientCommand {
    static constexpr bool goesAtOnce = true;  // the latest choice counts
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
                // Each fetched status also goes to the subscribers, not just to the caller who
                // asked.
                updated.publish({.status = result.status});
                return result.status;
            });
    }

private:
    Promise<> request(bool doDeletion) {
        return connection.runCommand<RequestAccountDeletionCommand>({doDeletion})
            .then(this, [this, doDeletion](const Empty&) {
                // The reply to a cancellation carries no status, so the event goes out with its
                // default values.
                if (!doDeletion) updated.publish({});
            });
    }
    ConnectionServiceApi& connection = getService<ConnectionServiceApi>();
    Published<AccountDeletionEvent> updated;
};

}
