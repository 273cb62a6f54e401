#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {

// A link from outside that leads into the game: "store/coins", and who sent it.
struct DeepLinkDescription {
    std::string command;  // where to
    std::vector<std::string> parameters;
    std::optional<std::string> referrerId;
    int level = 0;  // 1 once the player was taken there

    int incrementLevel() { return ++level; }
};

// Keeps the link with which the game was opened until somebody has followed it.
class DeepLinkingServiceApi {
public:
    virtual ~DeepLinkingServiceApi() = default;
    virtual std::shared_ptr<DeepLinkDescription> getDeepLinkDescription() const = 0;  // or none
    virtual void clearDeepLink() = 0;
    virtual std::optional<std::string> getReferrerCode() const = 0;

    // None when it leads elsewhere.
    std::shared_ptr<DeepLinkDescription> deepLinkDescriptionIfMatch(const std::string& command) const {
        auto link = getDeepLinkDescription();
        return link && link->command == command ? link : nullptr;
    }
};

}
