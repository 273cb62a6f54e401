#include "app/BootTexts.h"

#include "engine/blueprint/Plan.h"
#include "engine/files/Preferences.h"
#include "ui/localization/GameLocManager.h"
#include "ui/localization/LocManager.h"

namespace Game {

void useBootTexts(World& world) {
    const std::string chosen =
        world.part<Preferences>().text(std::string(LocManager::languagePreference), languageOfDevice());
    for (const std::string& language : {chosen, std::string("en")}) {
        auto texts = builtInTexts(world, language);
        if (texts.empty()) continue;
        world.part<TextSource>().find = [texts = std::move(texts)](std::string_view file, std::string_view key) {
            const std::string* found = texts.get(LocManager::getKey(file, key));
            return found ? std::optional(*found) : std::nullopt;
        };
        return FontLocalizationSupport().setFontFallbacksToLanguage(language, false);
    }
}

}
