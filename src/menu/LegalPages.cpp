/*
 * Opens the privacy policy or the terms of service in the web view window, for the settings
 * screen.
 */
#include "core/services/ServiceLocator.h"
#include "features/news/WebPages.h"
#include "menu/SettingsScreenController.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/UIManager.h"

// The game data names the legal pages, as paths on the game's own server.
namespace Game {

static void openPage(const char* setting, const char* usualPath, bool isPrivacy) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The usual path serves both while no game data is cached and when the data lacks this
    // setting.
    const std::string address = (gameData ? gameData->getSetting(setting) : std::nullopt).value_or(usualPath);
    openWindow(webViewModal, {.rulesURL = address, .isPrivacy = isPrivacy});
}

void SettingsScreenController::goToPrivacy() { openPage("privacyURL", "/golf/privacy_policy.html", true); }
void SettingsScreenController::goToTerms() { openPage("termsURL", "/golf/termsofservice.html", false); }

}
