/*
 * Sends the wish to delete the account, or to cancel that, as one command with a flag, and asks
 * the server for the deletion status. An empty reply confirms the wish.
 */
#include "account/service/DeletionService.h"

#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

DeletionService::DeletionService() : connection(getService<ConnectionServiceApi>()) {}

Promise<> DeletionService::request(bool doDeletion) {
    return connection.runCommand<RequestAccountDeletionCommand>({doDeletion}).then(this, [](const Empty&) {});
}
Promise<UserDeletionStatus> DeletionService::getUserDeletionStatus() {
    return connection.runCommand<GetAccountDeletionStatusCommand>().then(
        this, [](const GetAccountDeletionStatusCommand::Result& result) { return result.status; });
}

}
