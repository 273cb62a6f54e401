/*
 * Switches the game between languages: it points the fonts at typefaces for the language, lets the
 * base class swap the text table, then asks the server for a newer one. Requests are numbered, and
 * a flag tells whether pushes may be taken, so that texts meant for the language before are
 * dropped. At startup the base class has already loaded the table, and only the fonts and the
 * login event are left to set up.
 */
#include "ui/localization/GameLocManager.h"

#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Label.h"
#include "engine/text/Font.h"
#include "engine/world/World.h"
#include "ui/localization/LocalizationService.h"

namespace Game {

namespace {

// Typefaces that step in where those of headings (Latin letters only) and of sentences lack a character.
struct Fallbacks {
    const char *language, *headings, *sentences;
};
constexpr Fallbacks localizedFontMapping[] = {
    {"ja", "cjk-bold", "cjk-regular"},
    {"zh", "cjk-simplified", "cjk-regular-simplified"},
    {"zh-tw", "cjk-traditional", "cjk-regular-traditional"},
};
constexpr Fallbacks others = {"", nullptr, "cjk-regular"};  // players' names come in all scripts

}

void FontLocalizationSupport::setFontFallbacksToLanguage(const std::string& language, bool cleanupScene) {
    World& world = World::current();
    auto& fonts = world.part<Fonts>();
    auto found = std::ranges::find(localizedFontMapping, language, &Fallbacks::language);
    const Fallbacks& wanted = found == std::end(localizedFontMapping) ? others : *found;
    auto set = [&](const char* name, std::initializer_list<const char*> fallbacks) {
        Font* font = fonts.find(name);
        if (!font) return;
        // Without this, a switch from "zh" to "ja" would leave "cjk-regular-simplified" ahead of
        // "cjk-regular", and shared characters would keep their Chinese form.
        font->fallbacks.clear();
        for (const char* fallback : fallbacks)
            if (Font* own = fallback ? fonts.find(fallback) : nullptr) font->fallbacks.emplace_back(own);
    };
    for (const char* heading : {"medium", "bold", "title"}) set(heading, {wanted.headings});
    // What players write has emoji. Asian typefaces have some of them, too, but only as outlines.
    set("regular", {"emoji", wanted.sentences});
    if (!cleanupScene) return;
    for (Label* label : world.findAll<Label>(true)) label->restyle();
}

const GameLocManager::SupportedLanguages& GameLocManager::supportedLanguages() const {
    static const SupportedLanguages languages = [] {
        SupportedLanguages all;
        for (const Language& each : allLanguages()) all.emplace_back(each.system, each.code);
        return all;
    }();
    return languages;
}

Promise<> GameLocManager::setLanguage(const std::string& code) {
    // Comes before the table changes: a push that arrives before the server's answer may still be
    // in the old language.
    isSubscribed = false;
    LocManager::setLanguage(code);
    // Asks for the language in use instead of `code`, because the base class falls back to the
    // default when `code` is not supported.
    fonts.setFontFallbacksToLanguage(currentLanguage(), true);
    return startLocDataSubscription();
}

Promise<> GameLocManager::startLocDataSubscription() {
    auto* service = serviceIfAny<LocalizationServiceApi>();
    if (!service) return Promise<>::resolved();  // not connected yet: the login asks again
    return service->startLocDataSubscription(currentLanguage(), currentLocState())
        .then(this,
              [this, number = ++requests](const std::shared_ptr<LocFileData>& newer) {
                  // Switching to "fr" and then to "de" may make requests 1 and 2. If the answer to
                  // 1 comes late, 1 differs from the counter's 2 and the French table is dropped.
                  if (number != requests) return;
                  // An answer without texts counts too: it means that the table is up to date.
                  // After a failed request the flag stays as it was.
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
    // The startup routine calls the base class's `setLanguage`, which leaves the fonts alone, so
    // they are set here.
    fonts.setFontFallbacksToLanguage(currentLanguage(), false);
    EventHub::instance()->subscribe<UserLoginEvent>(
        this, [this](const UserLoginEvent& event) { handleUserLoginEvent(event); });
}

void GameLocManager::destroyed() {
    // The handler holds `this`, so it must not outlive this object. The hub itself may be gone
    // already.
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe(this);
    LocManager::destroyed();
}

const ComponentClass<GameLocManager> gameLocManagerClass("Game.GameLocManager");

}
