#pragma once
#include "core/events/Published.h"
#include "menu/DeepLinkingServiceApi.h"

namespace Game {

class DeepLinkingService final : public DeepLinkingServiceApi {
public:
    // For links from outside, also before there is any service: then the last one waits for it.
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
