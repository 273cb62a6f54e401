/*
 * Describes the request for the boot configuration and the service that sends it on first use.
 */
#pragma once
#include "account/BootServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "net/services/RequestServiceApi.h"

namespace Game {

struct BootConfigRequest : ServiceRequest {
    static constexpr HttpMethod method = HttpMethod::GET;
    static constexpr std::string_view path = "/api/boot/config";
    using Result = BootConfig;
};

class BootService final : public BootServiceApi {
public:
    Promise<BootConfig> getBootConfig() override {
        /* The promise is stored before its reply arrives, so callers in the meantime share one
           request. */
        if (!pendingBootConfig) pendingBootConfig = getService<RequestServiceApi>().sendRequest<BootConfigRequest>();
        return *pendingBootConfig;
    }

private:
    std::optional<Promise<BootConfig>> pendingBootConfig;
};

}
