/*
 * Holds the table of the game's languages with their number styles, and finds the language code
 * that suits the device. The device's name for its language is brought into one form, compared
 * with a few special prefixes and then with the codes in the table.
 */
#include "ui/localization/Languages.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/text/PlainText.h"

namespace Game {

const std::vector<Language>& allLanguages() {
    using enum SystemLanguage;
    static const std::vector<Language> languages = {
        {English, "en", {}},
        {French, "fr", {",", "\u202F", "e"}, {.firstPlace = "er", .percent = "{}\u202F%"}},
        {Italian, "it", {",", ".", "º"}},
        {German, "de", {",", ".", "."}, {.percent = "{}\u202F%"}},
        {Spanish, "es", {",", ".", ".º"}, {.percent = "{}\u202F%", .leastGrouped = 5}},
        {Portuguese, "br", {",", ".", "º"}},
        {ChineseSimplified, "zh", {".", ",", "名"}, {.beforePlace = "第"}},
        {ChineseTraditional, "zh-tw", {".", ",", "名"}, {.beforePlace = "第"}},
        {Japanese, "ja", {".", ",", "位"}},
        {Turkish, "tr", {",", ".", "."}, {.percent = "%{}"}},
    };
    return languages;
}

std::string languageOfDevice() {
    std::string device = engine::inLowerCase(engine::Device::current().language());  // "de", "pt-BR", "zh_TW"
    std::ranges::replace(device, '_', '-');
    // These come before the general rule, which would cut "zh-tw" down to "zh" and so choose
    // Simplified Chinese. "zh_HK" has become "zh-hk" by now and gives "zh-tw".
    static constexpr std::pair<std::string_view, std::string_view> others[] = {
        {"pt", "br"}, {"zh-tw", "zh-tw"}, {"zh-hk", "zh-tw"}, {"zh-mo", "zh-tw"}, {"zh-hant", "zh-tw"}};
    for (const auto& [name, code] : others)
        if (device.starts_with(name)) return std::string(code);
    // "de-at" becomes "de", a name without a hyphen stays whole, and a code that the table lacks
    // gives "en".
    const std::string code = device.substr(0, device.find('-'));
    return std::ranges::any_of(allLanguages(), [&](const Language& each) { return each.code == code; }) ? code : "en";
}

}
