#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Shows the typed text in several typefaces, to see which of them lacks a character.
class TestEmojiController final : public UIScreen {
public:
    void handleInput(const std::string& text);
    static void describe(Fields<TestEmojiController>& f);

private:
    std::vector<Ref<Label>> outputFields;
};

}
