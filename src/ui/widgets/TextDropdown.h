#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Texts to choose from, in a card over the screen. The next tap takes it away, wherever it goes.
class TextDropdownList : public Component {
public:
    Event<int> onChosen;  // the place of the text that was tapped

    // Below its opener, or above it where there is more room. It scrolls when there is too little.
    void show(const std::vector<std::string>& texts, int chosen, const Element& opener);
    void close();  // bound by the blueprint

    static void describe(Fields<TextDropdownList>& f);

private:
    Ref<Element> card;
    Ref<ScrollView> scroll;
    Ref<Node> rows;
    BlueprintRef row;  // a button with a label, and a tick for the one that is chosen
};

// Holds texts, of which one is chosen; a tap shows them all. Code gives it the texts, in the player's language. It stands
// on any button; the kit's TextDropdown is the usual one.
class TextDropdown : public Component {
public:
    Event<int> onValueChanged;  // the player has chosen another one
    bool tellsAgain = false;    // also of a tap on the one that was chosen already

    void setOptions(std::vector<std::string> newTexts, int newChosen);
    const std::vector<std::string>& options() const { return texts; }
    int value() const { return chosen; }
    void setValueSilently(int index);

    void created() override;
    void disabled() override;
    static void describe(Fields<TextDropdown>& f);

private:
    void open();

    Ref<Label> label;  // shows the chosen one
    Ref<TextDropdownList> opened;
    std::vector<std::string> texts;
    int chosen = 0;
};

}
