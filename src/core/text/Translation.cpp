/*
 * Looks up texts by file and key through the function held in the world's Translation part, and
 * writes capitals, percentages and dates by the habits of the player's language. The longer paths
 * run through other steps here: an instant becomes a local date and then a translated text, and
 * capitals come from parsing a marked text.
 */
#include "core/text/Translation.h"

#include "core/text/NumberExtensions.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Json.h"
#include "engine/text/RichText.h"

namespace Game {

std::string translate(std::string_view file, std::string_view key, const Replacements& replacements) {
    auto& translation = World::current().part<Translation>().translate;
    return translation ? translation(file, key, replacements) : std::string(file) + "." + std::string(key);
}

std::string markedAsCapitals(const std::string& text) {
    const bool isTurkish = World::current().part<Translation>().language == "tr";
    return (isTurkish ? "<uppercase=tr>" : "<uppercase>") + text + "</uppercase>";
}

std::string inCapitals(std::string_view text) {
    // The text's own marks are escaped first, so that only the added uppercase mark takes effect
    // in parsing.
    return encodeUtf8(parseRichText(markedAsCapitals(escapeMarks(text))).text);
}

std::string inPercent(std::string number) {
    std::string text = numberHabits().percent;
    // An empty number, or one of signs alone, gives npos, which min turns into the length so that
    // substr does not throw. The pattern must contain {}, or replace throws.
    const std::size_t first = std::min(number.find_first_not_of("+-"), number.size());  // "-%5" in Turkish
    return number.substr(0, first) + text.replace(text.find("{}"), 2, number.substr(first));
}

std::string localizedText(const std::string& text) {
    std::size_t begin = text.find_first_not_of(" \t\r\n");
    if (begin == text.npos || text[begin] != '{') return text;
    try {
        const Json texts = readJson(text);
        const std::string& language = World::current().part<Translation>().language;
        // Tries the player's language, then English, then the object's first entry.
        const Json* its = &texts[std::string_view(language)];
        if (its->isNull()) its = &texts["en"];
        const auto* all = texts.as<Json::Object>();
        if (its->isNull() && all && !all->empty()) its = &all->begin()->second;  // better than none
        return its->asText(text);
    } catch (const JsonError&) {
        return text;  // it only looked like JSON
    }
}

std::string shortDate(Instant when) { return shortDate(TimeUtil::instantToSystemDateTime(when).date); }

std::string shortDate(LocalDate date) {
    return translate("common", "short-date",
                     {{"day", std::to_string(unsigned(date.day()))},
                      {"month", std::to_string(unsigned(date.month()))},
                      {"year", std::to_string(int(date.year()))}});
}

}
