#pragma once
#include "net/services/ConnectionServiceApi.h"
#include "ui/localization/LocManager.h"

namespace Game {

class LocalizationServiceApi {
public:
    virtual ~LocalizationServiceApi() = default;
    // Resolves with no table when the device is up to date.
    virtual Promise<std::shared_ptr<LocFileData>> startLocDataSubscription(const std::string& language,
                                                                           std::int64_t userLocState) = 0;
};

// Asks the server for a newer table than the one on the device, and to be told of later ones. The result has no table
// when the device's is current.
struct StartLocDataSubscriptionCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string language;
        std::int64_t userLocState = 0;  // the table's hash code; 0 for the one that came with the game
        static void describe(auto& f) {
            f("language", &Params::language);
            f("userLocState", &Params::userLocState);
        }
    };
    struct Result {
        std::shared_ptr<LocFileData> updatedLocData;
        static void describe(auto& f) { f("updatedLocData", &Result::updatedLocData); }
    };
};

struct LocalizationTopic {
    static constexpr std::string_view id = "localization";
};
struct LocDataUpdatedMessage : ApplicationMessage {
    std::shared_ptr<LocFileData> updatedLocData;
    static void describe(Fields<LocDataUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("updatedLocData", &LocDataUpdatedMessage::updatedLocData);
    }
};

// Hands the texts that come from the server to the localization manager.
class LocalizationService final : public Object, public LocalizationServiceApi {
public:
    LocalizationService();
    Promise<std::shared_ptr<LocFileData>> startLocDataSubscription(const std::string& language,
                                                                   std::int64_t userLocState) override;

private:
    ConnectionServiceApi& connection;
};

}
