#pragma once
#include "engine/math/Palette.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// The colours that code gives to texts and badges, named by what they mean. Blueprints use the palette's names.
class GameColors : Palette {
    static constexpr Color blossom = Color::rgb(0xE9A9B8);

public:
    static constexpr Color white = cream, black = ink, almostBlack = ink, darkGrey = moss, lightGrey = cream,
                           blueGray = moss;
    static constexpr Color disabledGreyOpaque = stone, disabledGrey = stone.withAlpha(0.5f),
                           disabledWhite = cream.withAlpha(0.28f), disabledWhite50Percent = cream.withAlpha(0.5f);
    static constexpr Color alertRed = hazard, negativeRed = hazard, darkRed = Color::rgb(0x4A1226), pink = blossom;
    static constexpr Color alertGreen = mown, positiveGreen = mown, checkboxGreen = mown, darkGreen = pine,
                           tournamentCutLineGreen = mown, lightGreen = litMownStripe, lobbyPositiveGreen = litMown,
                           hudGreen = litMown;  // the last three are for dark backgrounds
    static constexpr Color darkBlue = pine, filterButtonBlue = turf, secondaryBlue = moss, primaryBlue = sky,
                           eliminatedPurple = heather;
    static constexpr Color wind1 = cream, wind2 = litMownStripe, wind3 = lightBrass, wind4 = brass,
                           wind5 = blossom;  // calm to strong
    static constexpr Color positivePlacement = litMownStripe, negativePlacement = blossom;
    static constexpr Color pinBagMission = heather, pinBagUnlockedMission = heather, dailyMission = mown,
                           weeklyMission = sky, seasonMission = brass;
    static constexpr Color courseMissionBronze = Color::rgb(0x9A6238), courseMissionSilver = Color::rgb(0x7C8A86),
                           courseMissionGold = brass;
    static constexpr Color otherMemberRole = sky, localMemberRole = mown, presidentRole = darkBrass;

    struct Theme {
        Color backgroundColor{0, 0, 0, 1}, borderColor{1, 1, 1, 1};
    };

    // The colours of a medal, a division or a prize. "gold" and "Gold" are different names. An unknown name gets the
    // plain theme.
    static const Theme& getThemeByName(std::string_view name);

    static Color hexToColor(std::string_view hex);  // "#RRGGBB" or "#RRGGBBAA"; anything else is fully transparent
    static constexpr Color colorFromRGB(int r, int g, int b, int a = 255) {
        return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
    }
    static std::string getBattleCustomDivisionHex(DivisionType division);
};
}
