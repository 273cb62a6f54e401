/*
 * Finds the background and border colours that belong to a name, and converts between colours and
 * hex text. The table is built at the first lookup and does not change afterwards, so the
 * references handed out stay valid.
 */
#include "ui/theme/GameColors.h"

#include <map>

#include "engine/describe/Enumeration.h"
#include "engine/text/RichText.h"

namespace Game {

const GameColors::Theme& GameColors::getThemeByName(std::string_view name) {
    static const auto themes = [] {
        const Color silver = Color::rgb(0xB9C2BE), bronze = Color::rgb(0xB87B4B);
        // The transparent comparison lets find take a string_view without building a string. Case
        // matters: "gold" and "Gold" are entries of their own.
        std::map<std::string, Theme, std::less<>> all = {
            // medals and badges: background, border
            {"gold", {brass, darkBrass}},
            {"silver", {silver, moss}},
            {"bronze", {bronze, Color::rgb(0x7A4A24)}},
            {"blue", {sky, pine}},
            {"orange", {lightBrass, darkBrass}},
            {"crimson", {hazard, Color::rgb(0x4A1226)}},
            {"violet", {heather, Color::rgb(0x4C2E66)}},
            {"pewter", {moss, ink}},
            {"green", {litMown, mown}},
            {"lightBlue", {Color::rgb(0xA7C4D6), sky}},
            {"fuscia", {blossom, heather}},
            {"caution", {hazard, cream}},
            // divisions of battles
            {"Amateur", {moss, cream}},
            {"Rookie", {mown, litMownStripe}},
            {"Veteran", {sky, Color::rgb(0xA7C4D6)}},
            {"Pro", {heather, blossom}},
            {"TourPro", {darkBrass, lightBrass}},
            {"Crestal", {ink, brass}},
            // divisions of leagues
            {"Bronze", {bronze, Color::rgb(0x7A4A24)}},
            {"Silver", {silver, moss}},
            {"Gold", {brass, darkBrass}},
            {"Platinum", {sky, pine}},
            {"Diamond", {heather, Color::rgb(0x4C2E66)}},
        };
        return all;
    }();
    // An unknown name gets this default theme, so callers always receive a valid reference.
    static const Theme plain;
    const auto known = themes.find(name);
    return known == themes.end() ? plain : known->second;
}

Color GameColors::hexToColor(std::string_view hex) {
    // Only a '#' with six or eight characters after it is read. Anything else, such as "B9C2BE"
    // without the '#', gives black with an alpha of 0, as does a text that readTextColor cannot
    // read.
    bool isHex = hex.starts_with('#') && (hex.size() == 7 || hex.size() == 9);
    return (isHex ? readTextColor(hex) : std::nullopt).value_or(Color{0, 0, 0, 0});
}

std::string GameColors::getBattleCustomDivisionHex(DivisionType division) {
    // The enum's text is the key, so it must match a name in the table exactly; otherwise the
    // background of the default theme is returned.
    return hexText(getThemeByName(enumText(division)).backgroundColor);
}

}
