#pragma once
#include "engine/async/Promise.h"
#include "ui/localization/LocManager.h"

namespace Game {

class LocalizationServiceApi {
public:
    virtual ~LocalizationServiceApi() = default;
    // Resolves with no table when the device is up to date.
    virtual Promise<std::shared_ptr<LocFileData>> startLocDataSubscription(const std::string& language,
                                                                           std::int64_t userLocState) = 0;
};

}
