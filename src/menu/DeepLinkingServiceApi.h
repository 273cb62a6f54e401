#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/events/EventHub.h"

namespace Game {

// A link from outside that leads into the game: "https://golf.example/store/coins?rid=abc" or "golf://store/coins".
struct DeepLinkDescription {
    std::string command;  // where the link leads: "store"
    std::vector<std::string> parameters;
    std::optional<std::string> referrerId;  // who sent it
    std::string text;                       // as it was opened
    int level = 0;                          // 1 once the player was taken there

    int incrementLevel() { return ++level; }

    // None if the text is no link. If a link contains another link, the inner one counts, up to eight levels deep.
    static std::shared_ptr<DeepLinkDescription> fromDeepLinkString(std::string_view deepLinkString);
};

// Fired when a link came while the game was running. Only such links tell which friend brought the player here.
struct ReferrerCodeUpdatedEvent : EventHubEvent {
    std::optional<std::string> reffererCode;
};

// Keeps the link with which the game was opened until somebody has followed it.
class DeepLinkingServiceApi {
public:
    virtual ~DeepLinkingServiceApi() = default;
    virtual std::shared_ptr<DeepLinkDescription> getDeepLinkDescription() const = 0;  // or none
    virtual void clearDeepLink() = 0;
    virtual std::optional<std::string> getReferrerCode() const = 0;
    // Replaces the link that waits; there is none if the new one cannot be read.
    virtual void setDeepLinkDescriptionFromString(const std::string& deepLinkString) = 0;

    // None if the link that waits leads elsewhere.
    std::shared_ptr<DeepLinkDescription> deepLinkDescriptionIfMatch(const std::string& command) const {
        auto link = getDeepLinkDescription();
        return link && link->command == command ? link : nullptr;
    }
};

}
