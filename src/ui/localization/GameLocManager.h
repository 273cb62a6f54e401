#pragma once
#include "models/UserEvents.h"
#include "ui/localization/FontLocalizationSupport.h"
#include "ui/localization/LocManager.h"

namespace Game {

// The languages of the game, with texts that the server keeps up to date.
class GameLocManager : public LocManager {
public:
    static GameLocManager* instance() { return dynamic_cast<GameLocManager*>(LocManager::instance()); }

    // Resolves once the server has been asked for newer texts, whatever came of it.
    Promise<> setLanguage(const std::string& code);
    Promise<> startLocDataSubscription();
    // A push does not say its language: one that was sent before a switch must not become the new language's texts.
    void takePushedLocData(const std::shared_ptr<LocFileData>& updatedLocData);
    SystemLanguage currentSystemLanguage() const;

    const SupportedLanguages& supportedLanguages() const override;
    void onStartupComplete() override;
    void destroyed() override;

private:
    void handleUserLoginEvent(const UserLoginEvent&) { startLocDataSubscription(); }
    FontLocalizationSupport fonts;
    int requests = 0;           // only the answer to the last one counts
    bool isSubscribed = false;  // to pushes in the current language
};
}
