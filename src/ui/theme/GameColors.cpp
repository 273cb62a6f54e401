#include "ui/theme/GameColors.h"

#include "engine/text/RichText.h"

namespace Game {

GameColors::GameColors() {
    const Color darkBrass = Color::rgb(0x8A5E14), silver = Color::rgb(0xB9C2BE), bronze = Color::rgb(0xB87B4B);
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
        {"green", {lit, mown}},
        {"lightBlue", {Color::rgb(0xA7C4D6), sky}},
        {"fuscia", {blossom, heather}},
        {"caution", {hazard, cream}},
        // divisions of battles
        {"Amateur", {moss, cream}},
        {"Rookie", {mown, brightLit}},
        {"Veteran", {sky, Color::rgb(0xA7C4D6)}},
        {"Pro", {heather, blossom}},
        {"TourPro", {darkBrass, lightBrass}},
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
        case DivisionType::Amateur: return "#4F6560";
        case DivisionType::Rookie: return "#2A7748";
        case DivisionType::Veteran: return "#2B6C94";
        case DivisionType::Pro: return "#7A4E9E";
        case DivisionType::TourPro: return "#8A5E14";
        default: return "#0F2F2A";
    }
}

const ComponentClass<GameColors> gameColorsClass("Game.GameColors");

}
