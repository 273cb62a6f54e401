#include "ui/localization/FontLocalizationSupport.h"

#include "engine/interface/Label.h"
#include "engine/text/Font.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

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

}
