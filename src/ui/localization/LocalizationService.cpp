/*
 * Links the client's texts to the server: the constructor subscribes to tables that the server
 * pushes and passes them on to the manager, while a command asks for a table newer than the
 * caller's.
 */
#include "ui/localization/LocalizationService.h"

#include "core/services/ServiceLocator.h"
#include "ui/localization/GameLocManager.h"

namespace Game {

LocalizationService::LocalizationService() : connection(getService<ConnectionServiceApi>()) {
    connection.serverProxy()->topic<LocalizationTopic>().subscribe<LocDataUpdatedMessage>(
        this, [](const LocDataUpdatedMessage& push) {
            // A push that arrives while there is no manager is dropped.
            if (auto* manager = GameLocManager::instance()) manager->takePushedLocData(push.updatedLocData);
        });
}

Promise<std::shared_ptr<LocFileData>> LocalizationService::startLocDataSubscription(const std::string& language,
                                                                                    std::int64_t userLocState) {
    return connection.runCommand<StartLocDataSubscriptionCommand>({language, userLocState})
        .then(this, [](const StartLocDataSubscriptionCommand::Result& result) { return result.updatedLocData; });
}

}
