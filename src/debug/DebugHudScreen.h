#pragma once
#include "debug/DebugButtons.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/TextField.h"
#include "ui/views/UIScreen.h"

namespace Game {

// One heading of the menu. A tap on it shows its buttons, and hides those of the one that was open.
class DebugHeading final : public Component {
public:
    Ref<Label> heading;
    Ref<Node> rows, isClosed, isOpen;

    void open(bool isNowOpen);
    static void describe(Fields<DebugHeading>& f);
};

// A button, and below its text what it has answered.
class DebugRow final : public Component {
public:
    Ref<Label> title, answer;

    void say(const std::string& text, bool isError = false);
    static void describe(Fields<DebugRow>& f);
};

// The testers' menu, over everything else. It shows what DebugButtons holds and closes as soon as a button leads
// elsewhere. What stands in its field, and which heading is open, lasts until the game ends.
class DebugHudScreen final : public UIScreen {
public:
    static void open();  // unless it is

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<DebugHudScreen>& f);

private:
    DebugHeading& headingOf(const std::string& name);
    void addSwitches();
    void addButton(const DebugButtons::Entry& entry);
    void press(const Ref<DebugRow>& row, const DebugButtonData& button);
    void turn(const std::string& heading);
    void goElsewhere();

    Ref<TextField> textForButtons;
    Ref<Node> headings;
    BlueprintRef headingCard, buttonRow, switchRow;
    std::map<std::string, Ref<DebugHeading>> all;  // by their names, which is also their order
};

}
