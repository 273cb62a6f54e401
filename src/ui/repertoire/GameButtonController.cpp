/*
 * Paints a button's body in the standard colour its ButtonColor stands for and switches its
 * outline on or off. SetColorAndOutline() does the work and notes the state it applied; update()
 * compares that note with the public fields, so code can simply assign a new colour.
 */
#include "ui/repertoire/GameButtonController.h"

namespace Game {

namespace {

const ComponentClass<GameButtonController> gameButtonControllerClass("GameButtonController");

Color colorOf(ButtonColor color) {
    using Button = GameButtonController;
    switch (color) {
        case ButtonColor::CONFIRMATION: return Button::confirmationColor;
        case ButtonColor::NEGATIVE: return Button::negativeColor;
        case ButtonColor::DISABLED: return Button::disabledColor;
        case ButtonColor::REMATCH: return Button::rematchColor;
        case ButtonColor::FACEBOOK: return Button::facebookColor;
        case ButtonColor::WHITE: return Button::whiteColor;
        case ButtonColor::SPECIAL: return Button::specialColor;
        case ButtonColor::SECONDARY: return Button::secondaryColor;
        case ButtonColor::TERTIARY: return Button::tertiaryColor;
    }
    // Reached by a number outside the enumeration, or by a new enumerator that has no case above.
    throw std::out_of_range("no such button colour");
}

}

void GameButtonController::describe(Fields<GameButtonController>& f) {
    f.optional("buttonColor", &GameButtonController::buttonColor);
    f.optional("displayOutline", &GameButtonController::displayOutline);
    f.optional("disabled", &GameButtonController::isDisabled);
    f.optional("bodyImage", &GameButtonController::bodyImage);
    f.optional("outline", &GameButtonController::outline);
}

void GameButtonController::SetColorAndOutline() {
    // update() does not watch displayOutline, so code that changes it alone must call this method
    // itself.
    if (outline) outline->node().setActive(displayOutline);
    if (bodyImage) bodyImage->setColor(colorOf(buttonColor));
    // Without this note update() would see a difference in each frame and apply everything again.
    currentColor = buttonColor;
    currentlyDisabled = isDisabled;
}

void GameButtonController::update() {
    if (isDisabled != currentlyDisabled || buttonColor != currentColor) SetColorAndOutline();
}

}
