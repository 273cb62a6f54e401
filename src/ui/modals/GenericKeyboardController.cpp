/*
 * Runs one text entry from EditText to a single answer. The platform's keyboard is used if it can
 * be opened, otherwise a text field made from a template; update reads whichever is there, reports
 * changes and notices the end. Buttons, keyboard status, a forced cancel and disabling all end in
 * finish, which lets only the first of them through.
 */
#include "ui/modals/GenericKeyboardController.h"

#include "assets/AssetManager.h"
#include "core/text/Translation.h"

namespace Game {

const ComponentClass<GenericKeyboardController> genericKeyboardControllerClass("GenericKeyboardController");

constexpr const char* keyboardPanelPath = "Blueprints/Common/GenericKeyboard";

void GenericKeyboardController::EditText(const std::string& startingMessage, OnComplete complete, OnChanged changed,
                                         int characterLimit) {
    if (edit != Edit::none) {
        if (complete) complete(false, "");
        return;
    }
    edit = Edit::running;
    onComplete = std::move(complete);
    onMessageChanged = std::move(changed);
    input = startingMessage;
    if (auto& open = world().part<TouchKeyboards>().open) keyboard = open(input, characterLimit);
    if (!keyboard) openField(characterLimit);
}

void GenericKeyboardController::openField(int characterLimit) {
    Node* made = makeFromTemplate(world(), keyboardPanelPath, &node());
    // With neither keyboard nor field, the next update finds forceCancel set and finishes the edit
    // as not confirmed.
    if (!made) return ForceCancel();
    panel = made;
    field = made->findBelow<TextField>();
    field->mostCharacters = characterLimit;
    field->focus();
    field->setTextSilently(input);  // now, so that the player goes on behind it
    auto prepare = [&](const char* name, const std::string& word, bool isConfirmed) {
        Node& button = *made->child(std::string("panel/buttons/") + name);
        button.findBelow<Label>()->setText(inCapitals(word));
        button.getOrAdd<Button>().onClick.subscribe(this, [this, isConfirmed] { finish(isConfirmed); });
    };
    prepare("ok", translate("common", "ok"), true);
    prepare("cancel", translate("common", "cancel"), false);
}

void GenericKeyboardController::track(const std::string& text) {
    input = text;
    // previousInput starts empty, so a starting text such as "Ken" is reported as a change on the
    // first update, while an empty one is not.
    if (input == previousInput) return;
    previousInput = input;
    if (onMessageChanged) onMessageChanged(input);
}

void GenericKeyboardController::update() {
    if (edit != Edit::running) return;
    if (keyboard)
        track(keyboard->text());
    else if (field)
        track(field->text());
    // The callback in track may have ended the edit, and finish has then released the keyboard.
    if (edit != Edit::running) return;
    TouchKeyboard::Status status = keyboard ? keyboard->status() : TouchKeyboard::Status::visible;
    // A forced cancel goes before the keyboard's status: a text that was done in the same frame
    // still counts as not confirmed.
    if (forceCancel)
        finish(false);
    else if (status != TouchKeyboard::Status::visible)
        finish(status == TouchKeyboard::Status::done);
}

void GenericKeyboardController::ForceCancel() {
    if (keyboard) keyboard->hide();
    forceCancel = true;
}

void GenericKeyboardController::finish(bool isConfirmed) {
    if (edit != Edit::running) return;
    // Picks up what was typed since the last update, so that the answer holds the field's latest
    // text.
    if (field) track(field->text());
    edit = Edit::over;
    keyboard.reset();
    if (panel) panel->destroy();
    if (OnComplete complete = std::move(onComplete)) complete(isConfirmed, input);
}

void GenericKeyboardController::disabled() {
    if (edit != Edit::running) return;
    if (keyboard) keyboard->hide();
    finish(false);
}

}
