#pragma once
#include "engine/interface/TextField.h"

namespace Game {

using namespace engine;

// The keyboard that a phone shows over the game. Platforms that have one set a function here that opens it.
class TouchKeyboard {
public:
    enum class Status { visible, done, canceled, lostFocus };
    virtual ~TouchKeyboard() = default;
    virtual Status status() const = 0;
    virtual std::string text() const = 0;
    virtual void hide() = 0;
};
struct TouchKeyboards {
    std::function<std::unique_ptr<TouchKeyboard>(const std::string& text, int characterLimit)> open;
};

// Lets the player write one short text, with the platform's keyboard or in a field over the lower part of the screen.
// Each controller is used for one text.
class GenericKeyboardController : public Component {
public:
    using OnComplete = std::function<void(bool isConfirmed, const std::string& text)>;
    using OnChanged = std::function<void(const std::string& text)>;

    // A second call is answered with false and no text, and changes nothing. A limit of 0 means no limit.
    void EditText(const std::string& startingMessage, OnComplete onComplete, OnChanged onMessageChanged = {},
                  int characterLimit = 0);
    void ForceCancel();  // within the next frame

    void update() override;
    void disabled() override;

private:
    void openField(int characterLimit);
    void track(const std::string& text);
    void finish(bool isConfirmed);

    enum class Edit { none, running, over } edit = Edit::none;
    bool forceCancel = false;
    OnComplete onComplete;
    OnChanged onMessageChanged;
    std::string input, previousInput;
    std::unique_ptr<TouchKeyboard> keyboard;
    Ref<Node> panel;  // of the field
    Ref<TextField> field;
};

}
