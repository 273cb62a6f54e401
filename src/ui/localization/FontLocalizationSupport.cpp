#include "ui/localization/FontLocalizationSupport.h"

#include "engine/interface/Label.h"
#include "engine/text/Font.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

namespace {

constexpr const char* defaultFonts[] = {"medium", "bold", "title"};  // Latin letters only
constexpr std::pair<std::string_view, const char*> localizedFontMapping[] = {{"ja", "cjk-bold"}, {"zh", "cjk-simplified"}, {"zh-tw", "cjk-traditional"}};

}

void FontLocalizationSupport::setFontFallbacksToLanguage(const std::string& language, bool cleanupScene) {
    World& world = World::current();
    auto& fonts = world.part<Fonts>();
    auto found = std::ranges::find(localizedFontMapping, language, [](auto& each) { return each.first; });
    for (const char* name : defaultFonts) {
        Font* font = fonts.find(name);
        if (!font) continue;
        font->fallbacks.clear();
        if (found != std::end(localizedFontMapping))
            if (Font* own = fonts.find(found->second)) font->fallbacks.emplace_back(own);
    }
    if (!cleanupScene) return;
    for (Label* label : world.findAll<Label>()) label->restyle();
}

}
