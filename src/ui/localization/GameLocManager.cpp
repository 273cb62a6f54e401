#include "ui/localization/GameLocManager.h"

#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "ui/localization/LocalizationServiceApi.h"

namespace Game {

const GameLocManager::SupportedLanguages& GameLocManager::supportedLanguages() const {
    static const SupportedLanguages languages = [] {
        SupportedLanguages all;
        for (const Language& each : allLanguages()) all.emplace_back(each.system, each.code);
        return all;
    }();
    return languages;
}

Promise<> GameLocManager::setLanguage(const std::string& code) {
    isSubscribed = false;
    LocManager::setLanguage(code);
    fonts.setFontFallbacksToLanguage(currentLanguage(), true);
    return startLocDataSubscription();
}

Promise<> GameLocManager::startLocDataSubscription() {
    auto* service = serviceIfAny<LocalizationServiceApi>();
    if (!service) return Promise<>::resolved();  // not connected yet: the login asks again
    return service->startLocDataSubscription(currentLanguage(), currentLocState())
        .then(this,
              [this, number = ++requests](const std::shared_ptr<LocFileData>& newer) {
                  if (number != requests) return;
                  isSubscribed = true;
                  applyCurrentUpdatedLocData(newer);
              })
        .catchError(this, [](const Failure& failure) { LOG_WARNING("no newer texts: " + failure.message()); });
}

void GameLocManager::takePushedLocData(const std::shared_ptr<LocFileData>& updatedLocData) {
    if (isSubscribed) applyCurrentUpdatedLocData(updatedLocData);
}

SystemLanguage GameLocManager::currentSystemLanguage() const {
    for (auto& [system, code] : supportedLanguages())
        if (code == currentLanguage()) return system;
    return SystemLanguage::English;
}

void GameLocManager::onStartupComplete() {
    fonts.setFontFallbacksToLanguage(currentLanguage(), false);
    EventHub::instance()->subscribe<UserLoginEvent>(
        this, [this](const UserLoginEvent& event) { handleUserLoginEvent(event); });
}

void GameLocManager::destroyed() {
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe(this);
    LocManager::destroyed();
}

const ComponentClass<GameLocManager> gameLocManagerClass("Game.GameLocManager");

}
