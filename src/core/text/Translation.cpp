#include "core/text/Translation.h"

#include "engine/describe/Json.h"

namespace Game {

std::string localizedText(const std::string& text) {
    std::size_t begin = text.find_first_not_of(" \t\r\n");
    if (begin == text.npos || text[begin] != '{') return text;
    try {
        const engine::Json texts = engine::readJson(text);
        const std::string& language = engine::World::current().part<Translation>().language;
        const engine::Json& own = texts[std::string_view(language)];
        return (own.isNull() ? texts["en"] : own).asText(text);
    } catch (const engine::JsonError&) {
        return text;  // it only began like one
    }
}

}
