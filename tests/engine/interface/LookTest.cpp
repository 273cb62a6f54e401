/*
 * Checks that looks change a Face with the state of a button or a text field and give back what it
 * had before. Also follows the writing as Enter takes it from field to field. The looks are told
 * which Face and Label to change, and the states are set through the Button and the TextField
 * themselves, never through the look.
 */
#include "engine/interface/Look.h"

#include "engine/interface/InterfaceFixture.h"

using namespace engine;

namespace {
using LookTest = InterfaceFixture;
constexpr Color cream = Palette::cream, sand = Palette::sand, stone = Palette::stone, dew = Palette::dew;
}

TEST_F(LookTest, AButtonGetsItsOwnColoursBackAlsoThoseGivenMeanwhile) {
    Element& place = box(root, {0, 0}, {400, 100});
    Button& button = place.node().add<Button>();
    Face& face = place.node().add<Face>();
    auto& look = place.node().add<ButtonLook>();
    look.face = &face, look.pressedColor = sand, look.disabledColor = stone;
    face.setColor(cream), face.shadow = FaceShadow::card;
    world.frame();
    // Each state starts from the button at rest, so the colour given back must be the cream one
    // and not that of the state before.
    for (auto [state, color] : {std::pair(ButtonState::pressed, sand), {ButtonState::disabled, stone}}) {
        button.setLook(state);
        EXPECT_EQ(face.color(), color);
        EXPECT_EQ(face.shadow, FaceShadow::none);
        button.setLook({});
        EXPECT_EQ(face.color(), cream);
        EXPECT_EQ(face.shadow, FaceShadow::card);
    }
    button.setInteractable(false);
    // Set while the button is disabled, the colour has to become the one that the button returns
    // to, in place of the cream remembered from before.
    face.setColor(dew);  // a row of a list that shows another player now
    button.setInteractable(true);
    EXPECT_EQ(face.color(), dew);
}

TEST_F(LookTest, AFieldSaysWhatIsWrongUntilThePlayerWritesOn) {
    Element& place = box(root, {0, 0}, {400, 100});
    auto& field = place.node().add<TextField>();
    Face& face = place.node().add<Face>();
    Label& sentence = element(place.node()).node().add<Label>();
    auto& look = place.node().add<FieldLook>();
    // This outline is what the field has to get back when the writing ends.
    face.setOutline(4, stone);
    look.face = &face, look.sentence = &sentence, look.writingOutline = dew, look.errorOutline = sand;
    world.frame();
    field.focus();
    EXPECT_EQ(face.outlineColor, dew);
    field.setError("Too short");
    EXPECT_EQ(face.outlineColor, sand);
    EXPECT_EQ(sentence.text(), "Too short");
    // The first letter takes the error away, but the field is still being written in, so its
    // outline is dew and not yet stone.
    world.part<Input>().push({.kind = InputKind::Text, .text = "a"});
    world.frame();
    EXPECT_EQ(face.outlineColor, dew);
    field.leave();
    EXPECT_EQ(face.outlineColor, stone);
    EXPECT_EQ(face.outline, 4);
}

TEST_F(LookTest, EnterGoesOnToTheNextFieldOrEndsTheWriting) {
    auto& first = box(root, {0, 0}, {400, 100}).node().add<TextField>();
    auto& second = box(root, {0, 200}, {400, 100}).node().add<TextField>();
    first.next = &second;
    world.frame();
    first.focus();
    auto enter = [&] {
        world.part<Input>().push({.kind = InputKind::KeyDown, .key = Key::Enter});
        // Two frames for one Enter: if the key still counted in the second, it would end the
        // writing in the next field as well.
        world.frame(), world.frame();
    };
    enter();
    EXPECT_TRUE(second.isWriting() && !first.isWriting());
    // The second field has no next one, so here Enter ends the writing.
    enter();
    EXPECT_FALSE(second.isWriting());
}
