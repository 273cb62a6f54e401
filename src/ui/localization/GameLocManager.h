#pragma once
#include "models/UserEvents.h"
#include "ui/localization/LocManager.h"

namespace Game {

// Puts the typeface of the player's language first for characters that the game's own typefaces lack. Japanese and
// Chinese share characters, but each draws them in its own way.
class FontLocalizationSupport {
public:
    // `cleanupScene`: also sets the texts anew that are on the screen.
    void setFontFallbacksToLanguage(const std::string& language, bool cleanupScene);
    void resetDefaultFontFallbacks() { setFontFallbacksToLanguage({}, false); }
};

// The languages of the game, with texts that the server keeps up to date.
class GameLocManager : public LocManager {
public:
    static GameLocManager* instance() { return dynamic_cast<GameLocManager*>(LocManager::instance()); }

    // Resolves once the server has been asked for newer texts, whether it had any or not.
    Promise<> setLanguage(const std::string& code);
    Promise<> startLocDataSubscription();
    // A pushed text table does not say its language. One that was sent before a switch must not be taken for the new
    // language.
    void takePushedLocData(const std::shared_ptr<LocFileData>& updatedLocData);
    SystemLanguage currentSystemLanguage() const;

    const SupportedLanguages& supportedLanguages() const override;
    void onStartupComplete() override;
    void destroyed() override;

private:
    void handleUserLoginEvent(const UserLoginEvent&) { startLocDataSubscription(); }
    FontLocalizationSupport fonts;
    int requests = 0;           // only the answer to the last request counts
    bool isSubscribed = false;  // to pushes in the current language
};

}
