#include "menu/DeepLinkingService.h"

#include "core/Log.h"
#include "core/services/ServiceLocator.h"

namespace Game {

namespace {
struct EarlyDeepLink {
    std::optional<std::string> text;
};
}

void DeepLinkingService::setDeepLinkMaybeWayTooEarly(const std::string& deepLinkString) {
    if (auto* links = serviceIfAny<DeepLinkingServiceApi>())
        links->setDeepLinkDescriptionFromString(deepLinkString);
    else
        World::current().part<EarlyDeepLink>().text = deepLinkString;
}

// For an early link the login reports who sent it, because the login comes later.
DeepLinkingService::DeepLinkingService() {
    if (const auto early = std::exchange(World::current().part<EarlyDeepLink>().text, {}))
        deepLinkDescription = DeepLinkDescription::fromDeepLinkString(*early);
}

std::optional<std::string> DeepLinkingService::getReferrerCode() const {
    return deepLinkDescription ? deepLinkDescription->referrerId : std::nullopt;
}

void DeepLinkingService::setDeepLinkDescriptionFromString(const std::string& deepLinkString) {
    deepLinkDescription = DeepLinkDescription::fromDeepLinkString(deepLinkString);
    if (!deepLinkDescription) LOG_INFO("a link that leads nowhere");
    referrerCodeUpdated.publish({.reffererCode = getReferrerCode()});
}

}
