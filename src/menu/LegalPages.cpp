#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "menu/SettingsScreenController.h"
#include "models/GameDataServiceApi.h"
#include "net/services/RuntimeConfigServiceApi.h"

// The game data names the pages, as paths on the game's own server.
namespace Game {

static void openPage(const char* setting, const char* usualPath) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    std::string address = (gameData ? gameData->getSetting(setting) : std::nullopt).value_or(usualPath);
    const auto config = getService<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    if (address.starts_with('/') && config) address = config->gameServerURL + address;
    Device::current().openLink(address);
}

void SettingsScreenController::goToPrivacy() { openPage("privacyURL", "/golf/privacy_policy.html"); }
void SettingsScreenController::goToTerms() { openPage("termsURL", "/golf/termsofservice.html"); }

}
