#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// A list of texts to choose from, in a card over the screen. The next tap closes it, wherever it is.
class TextDropdownList : public Component {
public:
    Event<int> onChosen;  // with the index of the tapped text

    // Shows the list below its opener, or above it if there is more room. The list scrolls if there is too little.
    void show(const std::vector<std::string>& texts, int chosen, const Element& opener);
    void close();  // called by the blueprint

    static void describe(Fields<TextDropdownList>& f);

private:
    Ref<Element> card;
    Ref<ScrollView> scroll;
    Ref<Node> rows;
    BlueprintRef row;  // a button with a label, and a tick for the one that is chosen
};

// Holds several texts, of which one is chosen. A tap shows them all. Code sets the texts, in the player's language. It
// can stand on any button; the usual one is the kit's TextDropdown.
class TextDropdown : public Component {
public:
    Event<int> onValueChanged;  // when the player has chosen another text
    bool tellsAgain = false;    // also fires for a tap on the chosen text

    void setOptions(std::vector<std::string> newTexts, int newChosen);
    const std::vector<std::string>& options() const { return texts; }
    int value() const { return chosen; }
    void setValueSilently(int index);

    void created() override;
    void disabled() override;
    static void describe(Fields<TextDropdown>& f);

private:
    void open();

    Ref<Label> label;  // shows the chosen text
    Ref<TextDropdownList> opened;
    std::vector<std::string> texts;
    int chosen = 0;
};

}
