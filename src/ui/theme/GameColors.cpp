#include "ui/theme/GameColors.h"

#include "engine/text/RichText.h"

namespace Game {

GameColors::GameColors() {
    const Color silver = Color::rgb(0xB9C2BE), bronze = Color::rgb(0xB87B4B);
    themeByName = {
        // medals and badges: ground, border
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
    for (const char* plain : {"beginner", "common"}) themeByName[plain] = {pebble, pebble};
    themeByName["rare"] = {sky, sky};
    themeByName["epic"] = {heather, heather};
    themeByName["coins"] = {brass, brass};
    for (const char* earned : {"cash", "premium", "luckyshots", "luckyputts", "rewardseasonpoints",
                               "sponsorshipticketsh2h", "sponsorshipticketsbattle", "sponsorshipticketstournament",
                               "sponsorshipticketschallenge", "masteryPins", "specialPins"})
        themeByName[earned] = {mown, mown};
    themeByName["clubseasonpoints"] = {hazard, hazard};
}

void GameColors::created() {
    SceneBehaviourSingleton::created();
    world().part<DivisionThemes>().theme = [self = Ref<GameColors>(this)](DivisionType type) -> DivisionTheme {
        if (!self) return {};
        const Theme& theme = self->getThemeByName(std::string(enumText(type)));
        return {theme.backgroundColor, theme.borderColor};
    };
}

Color GameColors::hexToColor(std::string_view hex) {
    bool isHex = hex.starts_with('#') && (hex.size() == 7 || hex.size() == 9);
    return (isHex ? readTextColor(hex) : std::nullopt).value_or(Color{0, 0, 0, 0});
}

std::string GameColors::getBattleCustomDivisionHex(DivisionType division) {
    switch (division) {
        case DivisionType::Amateur: return hexText(moss);
        case DivisionType::Rookie: return hexText(mown);
        case DivisionType::Veteran: return hexText(sky);
        case DivisionType::Pro: return hexText(heather);
        case DivisionType::TourPro: return hexText(darkBrass);
        default: return hexText(ink);
    }
}

const ComponentClass<GameColors> gameColorsClass("Game.GameColors");

}
