/*
 * Requests the boot configuration on first use and gives later callers the same promise.
 */
#include "account/service/BootService.h"

#include "core/services/ServiceLocator.h"

namespace Game {

Promise<BootConfig> BootService::getBootConfig() {
    if (!pendingBootConfig) pendingBootConfig = getService<RequestServiceApi>().sendRequest<BootConfigRequest>();
    return *pendingBootConfig;
}

}
