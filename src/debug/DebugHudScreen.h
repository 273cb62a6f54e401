#pragma once
#include "debug/DebugButtons.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/TextField.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// A row with a button, and its answer below the text.
class DebugRow final : public Component {
public:
    Ref<Label> title, answer;

    void say(const std::string& text, bool isError = false);
    static void describe(Fields<DebugRow>& f);
};

// The testers' menu, which covers everything else. It shows the buttons of DebugButtons under the chosen heading, and
// closes as soon as a button leads to a screen. The heading and the text in the field are remembered until the game
// ends.
class DebugHudScreen final : public UIScreen {
public:
    static void open();  // does nothing if it is open

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<DebugHudScreen>& f);

private:
    struct Heading {
        Ref<Node> tab, rows;
    };
    Node& rowsOf(const std::string& heading);
    void addSwitches();
    void addButton(const DebugButtons::Entry& entry);
    void press(const Ref<DebugRow>& row, const DebugButtonData& button);
    void choose(const std::string& heading);
    void goElsewhere();

    Ref<TextField> textForButtons;
    Ref<Node> headings, cards;
    BlueprintRef headingTab, rowsCard, buttonRow, switchRow;
    std::map<std::string, Heading> all;  // sorted by their names
};

inline constexpr Window<> debugHudScreen{"Blueprints/Screens/DebugHudScreen", LayerType::Debug};

}
