/*
 * Merges the language files into one map and gives a copy of it to both lookups of the world, the
 * text source and the translation. In both, a text is found under the file's name, a dot and its
 * key.
 */
#include "Texts.h"

#include <map>

#include "core/text/Translation.h"
#include "engine/blueprint/Plan.h"
#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/text/PlainText.h"

using namespace engine;

void useTexts(World& world, const std::string& language) {
    std::map<std::string, std::string> texts;
    // English is read first, so the wanted language overwrites what it has and leaves the rest. A
    // file that can't be read is skipped.
    for (const std::string& wanted : {std::string("en"), language})
        for (const char* folder : {"Data/Localization/", "blueprints/Blueprints/Samples/"})
            if (auto text = world.part<Content>().read(folder + wanted + ".lang"))
                for (auto& [key, value] : readJson<std::map<std::string, std::string>>(*text)) texts[key] = value;
    world.part<TextSource>().find = [texts](std::string_view file, std::string_view key) -> std::optional<std::string> {
        auto found = texts.find(std::string(file) + "." + std::string(key));
        return found == texts.end() ? std::nullopt : std::optional(found->second);
    };
    auto& translation = world.part<Game::Translation>();
    translation.language = language;
    translation.translate = [texts](std::string_view file, std::string_view key,
                                    const Game::Replacements& replacements) {
        const std::string name = std::string(file) + "." + std::string(key);
        auto found = texts.find(name);
        std::string text = found == texts.end() ? name : found->second;
        // Only the first place of each word is filled. The 2 stands for the braces: {count} takes
        // 5 + 2 characters.
        for (auto& [word, value] : replacements)
            if (auto place = text.find("{" + word + "}"); place != text.npos)
                text.replace(place, word.size() + 2, value);
        return text;
    };
}
