#include "account/service/DeletionService.h"

#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

void UserDeletionStatus::describe(Fields<UserDeletionStatus>& f) {
    f("state", &UserDeletionStatus::state), f("scheduledTime", &UserDeletionStatus::scheduledTime);
}
void RequestAccountDeletionCommand::Params::describe(Fields<Params>& f) { f("doDeletion", &Params::doDeletion); }
void GetAccountDeletionStatusCommand::Result::describe(Fields<Result>& f) { f("status", &Result::status); }

DeletionService::DeletionService() : connection(getService<ConnectionServiceApi>()) {}

Promise<> DeletionService::request(bool doDeletion) {
    return connection.runCommand<RequestAccountDeletionCommand>({doDeletion}).then(this, [](const Empty&) {});
}
Promise<UserDeletionStatus> DeletionService::getUserDeletionStatus() {
    return connection.runCommand<GetAccountDeletionStatusCommand>().then(
        this, [](const GetAccountDeletionStatusCommand::Result& result) { return result.status; });
}

}
