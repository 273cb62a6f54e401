/*
 * Puts one text into each label of a list; `describe` makes the list and the handler known by
 * name, so renaming either there affects whatever refers to it.
 */
#include "debug/screens/TestEmojiController.h"

namespace Game {

static const ComponentClass<TestEmojiController> testEmojiControllerClass("TestEmojiController");

void TestEmojiController::describe(Fields<TestEmojiController>& f) {
    f.inherit<UIScreen>();
    f("outputFields", &TestEmojiController::outputFields);
    f.method("handleInput", &TestEmojiController::handleInput);
}

void TestEmojiController::handleInput(const std::string& text) {
    for (const auto& field : outputFields) field->setText(text);
}

}
