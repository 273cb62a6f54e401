#include "ui/localization/Languages.h"

#include <algorithm>

#include "engine/device/Device.h"

namespace Game {

const std::vector<Language>& allLanguages() {
    using enum SystemLanguage;
    static const std::vector<Language> languages = {
        {English, "en", {}},
        {French,
         "fr",
         {.decimalPoint = ",", .thousands = "\u202F", .place = "e", .firstPlace = "er", .percent = "{}\u202F%"}},
        {Italian, "it", {.decimalPoint = ",", .thousands = ".", .place = "º"}},
        {German, "de", {.decimalPoint = ",", .thousands = ".", .place = ".", .percent = "{}\u202F%"}},
        {Spanish,
         "es",
         {.decimalPoint = ",", .thousands = ".", .place = ".º", .percent = "{}\u202F%", .leastGrouped = 5}},
        {Portuguese, "br", {.decimalPoint = ",", .thousands = ".", .place = "º"}},
        {ChineseSimplified, "zh", {.place = "名", .beforePlace = "第"}},
        {ChineseTraditional, "zh-tw", {.place = "名", .beforePlace = "第"}},
        {Japanese, "ja", {.place = "位"}},
        {Turkish, "tr", {.decimalPoint = ",", .thousands = ".", .place = ".", .percent = "%{}"}},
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
