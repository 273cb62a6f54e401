#pragma once
#include "engine/interface/Graphic.h"

namespace Game {

using namespace engine;

enum class ButtonColor { CONFIRMATION, NEGATIVE, DISABLED, REMATCH, FACEBOOK, WHITE, SPECIAL, SECONDARY, TERTIARY };

// Paints a button's body in one of the standard colours.
class GameButtonController : public Component {
public:
    static constexpr Color confirmationColor = Color::rgb(0x2A7748), negativeColor = Color::rgb(0x8E2347),
                           disabledColor = Color::rgb(0xD8D2BE), rematchColor = Color::rgb(0x2B6C94),
                           facebookColor = Color::rgb(0x2C6B52), whiteColor = Color::rgb(0xFFFBF0),
                           specialColor = Color::rgb(0x7A4E9E), secondaryColor = Color::rgb(0x17433A),
                           tertiaryColor = Color::rgb(0x4F6560);

    ButtonColor buttonColor = ButtonColor::CONFIRMATION;
    bool displayOutline = false;
    bool isDisabled = false;  // the look of a disabled button is ButtonColor::DISABLED
    Ref<Graphic> bodyImage, outline;

    void SetColorAndOutline();

    void created() override { SetColorAndOutline(); }
    void enabled() override { SetColorAndOutline(); }
    void update() override;
    static void describe(Fields<GameButtonController>& f);

private:
    ButtonColor currentColor = ButtonColor::CONFIRMATION;
    bool currentlyDisabled = false;
};

}
