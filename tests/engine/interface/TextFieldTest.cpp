#include "engine/interface/TextField.h"

#include "engine/interface/InterfaceFixture.h"

using namespace engine;

namespace {

// A field of 400 units with a caret of 4.
struct TextFieldTest : InterfaceFixture {
    Element& place = box(root, {0, 0}, {400, 100});
    TextField& field = place.node().add<TextField>();
    Element& chosen = box(place.node(), {0, 0}, {4, 60}, "chosen");
    Label& label = element(place.node(), "label").node().add<Label>();
    Element& caret = box(place.node(), {0, 0}, {4, 60}, "caret");

    void SetUp() override {
        label.element().setAt(Place::fill);
        label.setFont("regular");
        label.setting.overflows = true;  // as a field sets a label that it knows from the start
        field.label = &label, field.caret = &caret, field.chosen = &chosen;
        world.frame();
    }
    void press(Key key) {
        world.part<Input>().push({.kind = InputKind::KeyDown, .key = key});
        world.frame();
    }
    float caretPlace() { return topLeft(caret).x; }
};

}

TEST_F(TextFieldTest, BackspaceTakesAwayWhatAReaderCallsALetter) {
    field.focus();
    for (auto [text, left] : {std::pair("a👩‍👩‍👧", "a"),
                              {"👍👍🏽", "👍"},
                              {"🇩🇪🇫🇷", "🇩🇪"},
                              {"xe\u0301", "x"},
                              {"❤️", ""},
                              {"", ""}}) {
        field.setText(text);
        press(Key::Backspace);
        EXPECT_EQ(field.text(), left) << text;
    }
}

TEST_F(TextFieldTest, WideDigitsOfAJapaneseKeyboardAreDigits) {
    const struct {
        TextKind kind;
        const char *typed, *written;
    } cases[] = {{TextKind::number, "０９０－1234", "0901234"},
                 {TextKind::email, "ａｄａ＠ｇｏｌｆ．ｊｐ", "ada@golf.jp"},
                 {TextKind::oneLine, "ゴルフ１", "ゴルフ１"}};
    for (auto& [kind, typed, written] : cases) {
        field.kind = kind;
        field.setText("");
        field.focus();
        world.part<Input>().push({.kind = InputKind::Text, .text = typed});
        world.frame();
        EXPECT_EQ(field.text(), written);
    }
}

TEST_F(TextFieldTest, TheCaretStandsWhereTheNextLetterComes) {
    field.focus();
    field.setText("Griffin");  // where one glyph shows three letters
    std::vector<float> places;
    for (int i = 0; i < 7; ++i) press(Key::Left), places.push_back(caretPlace());
    EXPECT_TRUE(std::ranges::is_sorted(places, std::greater())) << testing::PrintToString(places);
    EXPECT_EQ(std::ranges::adjacent_find(places), places.end()) << testing::PrintToString(places);

    press(Key::End);
    const float end = caretPlace();
    world.part<Input>().push({.kind = InputKind::Text, .text = " "});
    world.frame();
    EXPECT_GT(caretPlace(), end + 5) << "a space is seen as soon as it is written";

    field.setText("שלום");
    EXPECT_NEAR(caretPlace(), 400 - label.preferredWidth(), 1);
    press(Key::Home);
    EXPECT_NEAR(caretPlace(), 396, 1);

    field.setText("a name that is much too long for the field in which it stands");
    EXPECT_LE(caretPlace(), 396);
}

TEST_F(TextFieldTest, WhatIsChosenIsSeen) {
    field.focus();
    field.setText("Golf");
    EXPECT_FALSE(chosen.node().isActive());
    press(Key::SelectAll);
    EXPECT_TRUE(chosen.node().isActive());
    EXPECT_NEAR(chosen.width(), label.preferredWidth(), 1);
    press(Key::Backspace);
    EXPECT_EQ(field.text(), "");
    EXPECT_FALSE(chosen.node().isActive());
}

TEST_F(TextFieldTest, SeveralLinesAreWrittenOneBelowTheOther) {
    field.kind = TextKind::any;
    label.setting.wraps = true, label.textPlace = Place::top, label.restyle();
    field.focus();
    field.setText("Heron\nLake");
    const Vec2 end = topLeft(caret);
    press(Key::Up);
    EXPECT_LT(topLeft(caret).y, end.y - 30);
    EXPECT_NEAR(topLeft(caret).x, end.x, 25);
    press(Key::Home), press(Key::Enter);
    EXPECT_EQ(field.text(), "\nHeron\nLake");
    press(Key::SelectAll);
    EXPECT_EQ(std::ranges::count(place.node().children(), "chosen", &Node::name), 2)
        << "one for each line with letters";
    for (int i = 0; i < 9; ++i) press(Key::Enter);
    EXPECT_GE(topLeft(caret).y, 0) << "the text scrolls under it";
    EXPECT_LE(topLeft(caret).y, 100);
}

TEST_F(TextFieldTest, WhatIsBeingComposedIsSeen) {
    auto& input = world.part<Input>();
    field.focus();
    field.setText("ab");
    press(Key::Left);
    input.push({.kind = InputKind::Composing, .text = "にほ"}), world.frame();
    EXPECT_EQ(label.text(), "a<u>にほ</u>b");
    EXPECT_EQ(field.text(), "ab");
    press(Key::Backspace);  // the input method's
    for (InputKind click : {InputKind::PointerDown, InputKind::PointerUp}) touch(click, {390, 50});  // behind all
    world.frame();
    input.push({.kind = InputKind::Text, .text = "日本"}), world.frame();
    EXPECT_EQ(label.text(), "a日本b");
    input.push({.kind = InputKind::Composing, .text = "ご"}), world.frame();
    field.leave();
    EXPECT_EQ(field.text(), "a日本ごb");
    field.focus();  // chooses it
    input.push({.kind = InputKind::Composing, .text = "は"}), world.frame();
    EXPECT_EQ(label.text(), "<u>は</u>");
}
