#pragma once
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"

namespace Game {

// The campaign that brought the player here, as the campaign services report it. It is a part of the world.
struct Attribution {
    struct Install {
        std::optional<std::string> trackerName, network, campaign, adgroup, creative, adid, clickLabel;
        std::optional<double> costAmount;
        std::optional<std::string> costType, costCurrency;
        static void describe(engine::Fields<Install>& f) {
            f("trackerName", &Install::trackerName), f("network", &Install::network);
            f("campaign", &Install::campaign), f("adgroup", &Install::adgroup), f("creative", &Install::creative);
            f("adid", &Install::adid), f("clickLabel", &Install::clickLabel), f("costAmount", &Install::costAmount);
            f("costType", &Install::costType), f("costCurrency", &Install::costCurrency);
        }
    };
    std::optional<Install> install;  // none until the first service has answered
    std::string campaignsId;         // this device's id at the second service
};

}
