#include "ui/localization/Languages.h"

#include <algorithm>

#include "engine/device/Device.h"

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
    const std::string device = engine::Device::current().language();  // "de", "pt-BR", "zh-TW"
    static constexpr std::pair<std::string_view, std::string_view> others[] = {
        {"pt", "br"}, {"zh-TW", "zh-tw"}, {"zh-HK", "zh-tw"}, {"zh-MO", "zh-tw"}, {"zh-Hant", "zh-tw"}};
    for (const auto& [name, code] : others)
        if (device.starts_with(name)) return std::string(code);
    const std::string code = device.substr(0, device.find_first_of("-_"));
    return std::ranges::any_of(allLanguages(), [&](const Language& each) { return each.code == code; }) ? code : "en";
}

}
