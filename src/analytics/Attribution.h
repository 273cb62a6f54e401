#pragma once
#include "analytics/Outbox.h"
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// The campaign that brought the player here, as the campaign services report it. It is a part of the world.
struct Attribution {
    struct Install {
        std::optional<std::string> trackerName, network, campaign, adgroup, creative, adid, clickLabel;
        std::optional<double> costAmount;
        std::optional<std::string> costType, costCurrency;
        static void describe(Fields<Install>& f) {
            f("trackerName", &Install::trackerName), f("network", &Install::network);
            f("campaign", &Install::campaign), f("adgroup", &Install::adgroup), f("creative", &Install::creative);
            f("adid", &Install::adid), f("clickLabel", &Install::clickLabel), f("costAmount", &Install::costAmount);
            f("costType", &Install::costType), f("costCurrency", &Install::costCurrency);
        }
    };
    std::optional<Install> install;  // none until the first service has answered
    std::string campaignsId;         // this device's id at the second service
};

// The client of a service that knows which campaign has brought a player. The game tells it what the player reaches,
// and it may send a link for the player to follow. There are two such services, "installs" and "campaigns".
class AttributionService : public Object {
public:
    AttributionService(std::string name, std::string key);

    // Asks where the player came from, until there is an answer. This happens once in the life of the process.
    void start();
    Event<const Json&> onStarted;
    void setCustomerId(std::string id) { customerId = std::move(id); }  // before that the service only knows the device
    void track(const std::string& event, Json values = Json::object());
    void tick();  // call it about once a second
    void flush() { outbox.flush(); }

private:
    const std::string name, key;
    Outbox outbox;
    std::string customerId;
    bool isAsking = false;
    Instant nextAsk{};
};

// Takes what the second campaign service finds out about this installation, and the links that bring somebody back to
// the game.
class AppsFlyerConversionDataHandler : public SceneBehaviourSingleton<AppsFlyerConversionDataHandler> {
public:
    std::optional<Json> conversionDataDictionary, attributionDataDictionary;  // none until they arrive

    void onConversionDataSuccess(const std::string& conversionData);
    void onConversionDataFail(const std::string& error);
    void onAppOpenAttribution(const std::string& attributionData);
    void onAppOpenAttributionFailure(const std::string& error);
};

// Opens a link that came from one of these services.
void followAttributedLink(const std::string& link);

}
