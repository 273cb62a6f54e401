#pragma once
#include <array>
#include <string>

#include "core/text/Translation.h"
#include "engine/text/PlainText.h"

// The places where clubs can be at home. The first one means "no choice" in a search, the second is a new club's.
namespace Game::ClubLocations {

inline constexpr std::array<const char*, 39> codes = {
    "Any", "Global", "Asia", "North-America", "South-America", "Africa", "Europe", "Oceania", "Antarctica", "USA",
    "GBR", "CAN",    "AUS",  "IND",           "DEU",           "FRA",    "ESP",    "ITA",     "SWE",        "JPN",
    "BRA", "CHE",    "NLD",  "IRL",           "THA",           "RUS",    "PAK",    "ZAF",     "NZL",        "IDN",
    "MYS", "MEX",    "NOR",  "VNM",           "TUR",           "DNK",    "BEL",    "SAU",     "PHL"};
inline constexpr int any = 0, global = 1;

inline std::string nameOf(const std::string& code) {
    return code.empty() ? "" : translate("location", engine::inLowerCase(code));
}
// The place for the device's language: "de-CH" gives Switzerland. `otherwise` when its country is not in the list.
inline int indexOfLanguage(const std::string& language, int otherwise) {
    constexpr std::array<const char*, 30> regions = {"US", "GB", "CA", "AU", "IN", "DE", "FR", "ES", "IT", "SE",
                                                     "JP", "BR", "CH", "NL", "IE", "TH", "RU", "PK", "ZA", "NZ",
                                                     "ID", "MY", "MX", "NO", "VN", "TR", "DK", "BE", "SA", "PH"};
    for (std::size_t i = 0; i < regions.size(); ++i)
        if (language.ends_with(std::string("-") + regions[i])) return int(codes.size() - regions.size() + i);
    return otherwise;
}
inline int indexOf(const std::string& code, int otherwise) {
    for (int i = 0; i < int(codes.size()); ++i)
        if (code == codes[std::size_t(i)]) return i;
    return otherwise;
}

}
