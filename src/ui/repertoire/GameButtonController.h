/*
 * Declares the button colours and the component that applies them. Public fields hold what is
 * wanted, private ones what was last applied.
 */
#pragma once
#include "engine/interface/Graphic.h"
#include "engine/math/Palette.h"

namespace Game {

using namespace engine;

// A new enumerator also needs a case in colorOf(), which throws otherwise.
enum class ButtonColor { CONFIRMATION, NEGATIVE, DISABLED, REMATCH, FACEBOOK, WHITE, SPECIAL, SECONDARY, TERTIARY };

// Gives a button's body one of the standard colours.
class GameButtonController : public Component {
public:
    static constexpr Color confirmationColor = Palette::mown, negativeColor = Palette::hazard,
                           disabledColor = Palette::stone, rematchColor = Palette::sky, facebookColor = Palette::turf,
                           whiteColor = Palette::paper, specialColor = Palette::heather, secondaryColor = Palette::pine,
                           tertiaryColor = Palette::moss;

    ButtonColor buttonColor = ButtonColor::CONFIRMATION;
    bool displayOutline = false;
    bool isDisabled = false;  // then it looks like ButtonColor::DISABLED
    Ref<Graphic> bodyImage, outline;

    void SetColorAndOutline();

    // Applies the look without comparing. A button with the default colour equals the initial
    // currentColor, so update() alone would leave it unpainted.
    void created() override { SetColorAndOutline(); }
    void enabled() override { SetColorAndOutline(); }
    void update() override;
    static void describe(Fields<GameButtonController>& f);

private:
    // Both are written by SetColorAndOutline() and read by update() to notice a change.
    ButtonColor currentColor = ButtonColor::CONFIRMATION;
    bool currentlyDisabled = false;
};

}
