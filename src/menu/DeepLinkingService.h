#pragma once
#include "core/events/EventHub.h"
#include "menu/DeepLinkingServiceApi.h"

namespace Game {

class DeepLinkingService final : public DeepLinkingServiceApi {
public:
    // Takes a link from outside, even before there is any service. The last one then waits for the service.
    static void setDeepLinkMaybeWayTooEarly(const std::string& deepLinkString);

    DeepLinkingService();
    std::shared_ptr<DeepLinkDescription> getDeepLinkDescription() const override { return deepLinkDescription; }
    void clearDeepLink() override { deepLinkDescription = nullptr; }
    std::optional<std::string> getReferrerCode() const override;
    void setDeepLinkDescriptionFromString(const std::string& deepLinkString) override;

private:
    std::shared_ptr<DeepLinkDescription> deepLinkDescription;
    Published<ReferrerCodeUpdatedEvent> referrerCodeUpdated;
};

}
